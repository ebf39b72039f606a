/*
 * Drives the policy and equipment screens by clicks on a running client and compares what is
 * shown, what the client's database holds and what the server has stored. The client, the game,
 * the player's record and the server are inherited from PlayedGame, as is KillAndStart, which
 * restarts the game later or on another device. Each test first raises the palace to level 2,
 * changes the database if it needs to, and only then opens the screen with btnMajesty. Press and
 * Choose do the clicking. King reads the client's record and Stored the server's, which follows
 * after a delay, so tests wait for it with client.Until.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Uses the king's screens with the mouse, as a player does. In the first test, the game is also killed several times.</summary>
public sealed class KingPlayedTests : PlayedGame
{
    private XSONObject King => player["king"];
    /// <summary>
    /// Read inside World.Do, in the server's own world, and converted to an XSONObject so that it
    /// can be queried like King. It lags behind King, so it should be polled and not compared at
    /// once.
    /// </summary>
    private XSONObject Stored => server.World.Do(() => server.World.Players.Find(game.d.uuid)["playerInfo"]["king"].ToXSONObject());

    private CtlKingAdvantageUI Policies => client.UI.ctlKingAdvantageUI2.ctlPolicyUI;
    private CtlKingAdvantageUI Equipment => client.UI.ctlKingAdvantageUI2.ctlEquipmentUI;
    private CtlKingAdvantageItem Policy(string id) => Policies.advantageItemList.Find(row => row.itemID == id);

    /// <summary>
    /// Clicks as a player must: the item is first scrolled into view if it lies in a ScrollView,
    /// and half a second passes so that the list can come to rest. Only then is the screen point
    /// read, because an earlier one could belong to another row. OutOfReach must be null, or the
    /// test stops here instead of clicking on something else.
    /// </summary>
    private void Press(SceneObject item)
    {
        item.Parent.GetInParents<ScrollView>()?.ScrollTo(item);
        client.Advance(0.5);
        Assert.Null(item.OutOfReach);
        client.Click(item.ScreenPoint());
    }

    private void Choose(int slot, string id) => Choose(Policies, slot, id);

    /// <summary>
    /// Selects the slot first and then the item for it, since the button in the item's row acts on
    /// the selected slot. The second click on the slot must not undo the selection.
    /// </summary>
    private void Choose(CtlKingAdvantageUI panel, int slot, string id)
    {
        Press(panel.slotItemList[slot].Object);
        // Some players double-click by habit.
        client.Click(panel.slotItemList[slot].Object.ScreenPoint());
        Press(panel.advantageItemList.Find(row => row.itemID == id).chooseCoverButton);
    }

    [Fact]
    public void A_policy_reaches_its_next_level_and_nothing_is_paid_twice_or_lost_even_if_the_game_is_killed()
    {
        game.directUpgardePalaceToLv(2);
        client.Advance(0.3);

        // A policy has an effect as soon as it is in a slot, and the server hears of it within two seconds.
        client.Click("mainUI/btnMajesty");
        // Read while no policy has been chosen yet, so that the later sums can be given as
        // differences from it.
        var income = game.bm.getMoneyProductBuff();
        Choose(0, "cnCiv");
        // usCiv takes the place of cnCiv in the same slot. The income may then be higher by 0.01
        // only, so nothing of cnCiv's effect may remain.
        Choose(0, "usCiv");
        Assert.Equal(income + 0.01f, game.bm.getMoneyProductBuff(), 4);
        client.Until(() => Stored["policy"]["slotData"][0].str == "usCiv", 2);

        // Gives the player what one chest may hold, and a few gems to buy the materials that are still missing.
        game.claimRewardInXSONArray(new XSONObject("""
            [{"slotQuality":"White","slotCount":1,"slotID":"cotton","type":"policyItem"},{"slotQuality":"White","slotCount":1,"slotID":"sceptre","type":"sceptre"}]
            """), false);
        player.SetField("gem", 50);
        Press(Policy("usCiv").upgradeButton);
        client.Click("kingAdvantageUpgradeUI/mainBuyPanel");
        client.Advance(0.1);
        client.Click("gemUsageUI/buttonUseGem");
        client.Advance(0.1);
        // The purchase costs 2 of the 50 gems. The tuple below then shows that the upgrade has
        // used up the scepters and all materials, those from the chest as well as the bought ones.
        Assert.Equal(48, game.d.db.Int("playerInfo", "gem"));
        client.Click("kingAdvantageUpgradeUI/mainUpgradeButton");
        Assert.Equal((true, 0, 0), (King["policy"].Flag("upgrading"), King.Int("sceptreWhite"), King["policyItems"].list.Sum(stock => (int)stock.GetNumber())));

        // The first restart falls into the running upgrade, which must go on without a second
        // payment. The second comes after its end, so the level has to be reached at the start of
        // the game, without a click. The third must not grant it again: the level stays 2 and
        // doesn't become 3.
        KillAndStart(after: 60_000);
        Assert.Equal((true, "usCiv", 48, 0), (King["policy"].Flag("upgrading"), King["policy"].Text("harvestID"), game.d.db.Int("playerInfo", "gem"), King.Int("sceptreWhite")));
        KillAndStart(after: 3_600_000);
        client.Until(() => King.Int("policy", "usCiv", "mainLv") == 2, 3);
        Assert.Equal(income + 0.02f, game.bm.getMoneyProductBuff(), 4);
        KillAndStart(after: 1000);
        client.Advance(3);
        Assert.Equal((2, false), (King.Int("policy", "usCiv", "mainLv"), King["policy"].Flag("upgrading")));

        // On another device, the king's record is the same.
        client.Until(() => Stored["policy"]["usCiv"].Int("mainLv") == 2, 10);
        // Taken only after the server has the new level. If the other device started earlier, it
        // could load an older record and the comparison would fail for no good reason.
        var king = King.ToString();
        KillAndStart(device: 1);
        Assert.Equal(king, King.ToString());
        Assert.Equal(income + 0.02f, game.bm.getMoneyProductBuff(), 4);
    }

    [Theory]
    [InlineData("policy", "usCiv", "cnCiv")]
    [InlineData("equipment", "marsBelt", "holySword")]
    public void An_item_can_be_moved_to_another_slot_and_works_once_on_every_device(string type, string moved, string replaced)
    {
        game.directUpgardePalaceToLv(2);
        player.SetField("gem", 10_000);
        // The slot is paid for with the gems set above, so they have to be there first. Slot 1 is
        // needed below for the move.
        Assert.True(game.buyKingSlot(type));
        client.Advance(0.3);
        client.Click("mainUI/btnMajesty");
        client.Click($"kingUI/{type}Tab");
        var panel = type == "policy" ? Policies : Equipment;
        Choose(panel, 0, moved);
        // The bonuses with only the moved item in a slot. After the move they must be the same
        // again: the item doesn't count twice, and the item it replaced no longer counts.
        var alone = Bonuses();
        Choose(panel, 1, replaced);
        Choose(panel, 1, moved);
        Assert.Equal((" " + moved, alone), (Slots(King), Bonuses()));
        client.Until(() => Slots(Stored) == " " + moved, 3);

        KillAndStart(device: 1);
        Assert.Equal((" " + moved, alone), (Slots(King), Bonuses()));

        // Empty slots at the end are trimmed, so the number of open slots doesn't matter. An empty
        // slot 0 leaves a leading space, which is why the expected text is a space and the item's
        // name.
        string Slots(XSONObject king) => string.Join(' ', king[type]["slotData"].list.Select(static slot => slot.str)).TrimEnd();
        string Bonuses() => game.getKingAdvantageFullBuff(type).ToString();
    }

    [Fact]
    public void A_random_bonus_is_announced_even_if_it_is_the_same_as_before()
    {
        game.directUpgardePalaceToLv(2);
        // With a single type in the table, the draw can only give moneyBuff again, which the
        // policy already has. An announcement that relied on a change of type would therefore
        // never come.
        game.d.db["gameSettings"]["policyConfig"].SetField("buffTypes", new XSONObject("""["moneyBuff"]"""));
        King["policy"]["usCiv"].Set(("mainLv", 6), ("attachBuffType", "moneyBuff"));
        player.SetField("gem", 100);
        client.Advance(0.3);
        client.Click("mainUI/btnMajesty");
        Press(Policy("usCiv").upgradeButton);
        // The random bonus is a percentage of the main bonus. As long as the main bonus is this small, the next level of the random bonus adds nothing.
        client.Advance(0.3);
        Assert.True(client.Shows("kingAdvantageUpgradeUI/attachLater"));
        // The level is written straight into the database, so updateUI is called to make the
        // window look at it again.
        King["policy"]["usCiv"].SetField("mainLv", 20);
        client.Find("kingAdvantageUpgradeUI").Get<CtlKingAdvantageUpgradeUI>().updateUI();
        Assert.False(client.Shows("kingAdvantageUpgradeUI/attachLater"));
        client.Click("kingAdvantageUpgradeUI/attachRandomButton");
        client.Advance(0.1);
        client.Click("gemUsageUI/buttonUseGem");
        client.Until(() => client.UI.toastMsg.currentToast.Contains(game.lng.getText("moneyBuffName")), 10);
        // The price is taken exactly once, even though the drawn bonus is the old one.
        Assert.Equal(100 - game.getKingAdvantageAttachAttrRandomPrice("policy"), player.Int("gem"));
    }

    [Fact]
    public void Items_that_can_be_upgraded_come_first_and_no_item_moves_while_the_screen_is_open()
    {
        game.directUpgardePalaceToLv(2);
        client.Advance(0.3);
        // The last item of the table is given plenty of everything, so it can only get to the top
        // by being sorted there.
        var last = game.kingItemNames("policy")[^1];
        King.SetField("sceptreWhite", 9);
        foreach (var place in new[] { "1", "2", "3" }) King["policyItems"].SetField(game.getKingAdvantageMainAttrNeedItemID("policy", last, place) + "White", 9);
        client.Click("mainUI/btnMajesty");
        var order = Policies.advantageItemList.ConvertAll(row => row.itemID);
        var ready = Policies.advantageItemList.Count(IsGold);
        // There must be rows of both kinds, or the check of their order would prove nothing. If 3
        // rows are gold in all and the first 3 are gold, no gold row can stand further down.
        Assert.InRange(ready, 1, order.Count - 1);
        Assert.All(Policies.advantageItemList.Take(ready), row => Assert.True(IsGold(row)));
        Assert.InRange(order.IndexOf(last), 0, ready - 1);

        // Without scepters no row is gold any more, so sorting again would change the order.
        // needUpdate asks for a refresh, which may change the look of the rows but not their
        // places.
        King.SetField("sceptreWhite", 0);
        client.UI.ctlKingAdvantageUI2.needUpdate = true;
        client.Advance(0.2);
        Assert.Equal(order, Policies.advantageItemList.ConvertAll(row => row.itemID));
        Assert.DoesNotContain(Policies.advantageItemList, IsGold);
        Assert.True(Policy(last).lacking[0].Object.Active);

        static bool IsGold(CtlKingAdvantageItem row) => row.Get<Panel>().Style == "rowReady";
    }

    /// <summary>An experienced player may have ten items that can be upgraded, and five in slots. He is usually looking for one of the five.</summary>
    [Fact]
    public void Items_in_slots_come_before_items_that_can_be_upgraded()
    {
        game.directUpgardePalaceToLv(2);
        client.Advance(0.3);
        var (first, last) = (game.kingItemNames("policy")[0], game.kingItemNames("policy")[^1]);
        King.SetField("sceptreWhite", 9);
        foreach (var place in new[] { "1", "2", "3" }) King["policyItems"].SetField(game.getKingAdvantageMainAttrNeedItemID("policy", first, place) + "White", 9);
        // The slot is filled before the screen opens, because rows keep their places while it is
        // open.
        game.changeSlotData("policy", 0, last);
        client.Click("mainUI/btnMajesty");
        Assert.Equal([last, first], Policies.advantageItemList.Take(2).Select(row => row.itemID));
    }

    [Fact]
    public void A_material_that_the_games_tables_dont_list_is_shown_last()
    {
        game.directUpgardePalaceToLv(2);
        // Silk is the material that has to come last, even after the pearl, whose key has no
        // quality.
        King["policyItems"].SetField("silkBlue", 3);
        King["policyItems"].SetField("pearl", 1);
        client.Advance(0.3);
        client.Click("mainUI/btnMajesty");
        client.Click("kingUI/itemTab");
        client.Advance(0.1);
        // Cells that are not active are left out, as the player doesn't see them.
        var shown = client.UI.ctlKingAdvantageUI2.ctlItemUI.itemTransList.Where(cell => cell.Object.Active).TakeLast(2);
        Assert.Equal(["pearl  1", "silk Blue 3"], shown.Select(cell => $"{cell.itemPrefix} {cell.itemQuality} {cell.count}"));
    }

    [Fact]
    public void A_screen_on_which_nothing_changes_allocates_no_memory()
    {
        game.directUpgardePalaceToLv(2);
        client.Advance(0.3);
        client.Click("mainUI/btnMajesty");
        // One second lets the screen finish its first updates, which may allocate. After that,
        // OnFrame is called directly on the screen, the policy panel and each row, so that only
        // their own work is measured.
        client.Advance(1);
        var screen = client.UI.ctlKingAdvantageUI2;
        Assert.Equal(0, Garbage.Of(() =>
        {
            screen.OnFrame();
            screen.ctlPolicyUI.OnFrame();
            foreach (var row in screen.ctlPolicyUI.advantageItemList) row.OnFrame();
        }));
    }
}
