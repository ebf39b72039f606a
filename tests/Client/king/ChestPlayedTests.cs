/*
 * Plays the chest and item features through clicks on the client's windows and checks the player's
 * record afterwards. Tests put chests straight into the record or win them with Attack, let time
 * pass with client.Advance, and then call KillAndStart to see what survives a restart, on the same
 * device or on another one. Owned and Waiting turn the goods and the chest list into strings, so
 * that the states before and after a step can be compared as a whole.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Opens chests and uses items with the mouse, while the game is killed again and again.</summary>
public sealed class ChestPlayedTests : PlayedGame
{
    /// <summary>
    /// Both are in milliseconds. Day is 24 hours and thus longer than the 23 hours after which the
    /// chests are renewed, so adding it to the server's time is certain to pass the reset.
    /// </summary>
    private const long Minute = 60_000, Day = 86_400_000;

    public ChestPlayedTests()
    {
        player.SetField("maxPopulation", 50);
        Grow(palace: 1, barrack: 1, soldiers: 50);
    }

    /// <summary>
    /// Looked up at each use and not kept, because the tests go on reading it after KillAndStart.
    /// </summary>
    private XSONObject chests => player["king"]["chest"];
    private string Waiting => string.Join(' ', chests["slotData"].list.Select(chest => chest["type"].str));

    /// <summary>
    /// Fights one match battle to its end. A battle earns a chest only if today's match chest
    /// hasn't come yet, so callers check Waiting afterwards.
    /// </summary>
    private void Attack()
    {
        client.Click("mainUI/battleButtonInner");
        client.Click("battleEntranceUI/matchTile");
        client.Until(() => client.Shows("battleUI/tsAttackButton"), 60);
        client.Click("battleUI/tsAttackButton");
        var battles = game.getAllAttackReports().Count;
        // A higher count alone isn't enough: the new report must also be flagged as handled before
        // the test looks at its results.
        client.Until(() => game.getAllAttackReports().Count > battles && game.getAllAttackReports().list.All(report => report.Flag("handled")), 60);
        client.Until(() => !client.UI.isMatchBattling(), 60);
    }

    /// <summary>
    /// The place counts from 0. What the press does depends on the chest there: a locked one starts
    /// to open, one that is opening brings up the gem window, and a ready one is emptied.
    /// </summary>
    private void PressChest(int place)
    {
        client.Click("mainUI/chestButton");
        client.Click(client.Find("kingChestUI").Get<CtlKingChestUI>().slotItemList[place].Object.ScreenPoint());
    }

    /// <summary>How many materials, scrolls, items and scepters the player has.</summary>
    private string Owned() => string.Join(' ', new[] { player["king"]["policyItems"], player["king"]["equipmentItems"] }.SelectMany(stock => stock.list.Select(item => item.Long()))
        .Concat(db["scrolls"].list.Concat(db["items"].list).Select(thing => thing.Long("lv1Count") + thing.Long("count"))).Concat(Names.Qualities.Select(quality => player["king"].Long("sceptre" + quality))));

    /// <summary>
    /// Opening takes 300 seconds. One second passes before the kill and 180 while the game is off,
    /// so about 119 remain, which is just inside the expected one to two minutes. The next 125
    /// seconds finish the chest.
    /// </summary>
    [Fact]
    public void The_first_chest_is_opened_within_a_quarter_of_an_hour()
    {
        Attack();
        client.Until(() => client.Find("mainUI/chestIcon").Get<Animator>().IsPlaying("info"), 5);
        Assert.Equal("matchChest", Waiting);
        PressChest(0);
        // Clicks the same point again at once, like a double click. The second click must not be
        // taken as a press on an opening chest, which would offer to open it for gems.
        client.Click(client.Stage.Pointer.Event.PressPosition);
        Assert.Equal((true, false), (chests.Flag("openingChest"), client.Shows("gemUsageUI")));
        client.Advance(1);

        KillAndStart(after: 3 * Minute);
        Assert.InRange(game.getChestOpenCountdown(), Minute, 2 * Minute);
        client.Advance(125);
        Assert.True(game.isChestReadyToActivate(0));

        KillAndStart();
        client.Until(() => client.Find("mainUI/chestIcon").Get<Animator>().IsPlaying("info"), 5);
        // A fixed seed makes the loot the same in each run. It is set after the restart and right
        // before the chest is emptied, so that earlier draws can't shift it.
        game.random = new Random(3);
        var before = Owned();
        PressChest(0);
        Assert.True(client.Shows("rewardUI"));
        var (opened, waiting) = (Owned(), Waiting);
        Assert.NotEqual(before, opened);
        Assert.Equal("", waiting);
        client.Advance(1);

        // The player has received the rewards exactly once. A second device, which knows only what the server has, shows the same.
        KillAndStart();
        Assert.Equal((opened, ""), (Owned(), Waiting));
        // Lets time pass before the other device starts, because that device depends on what has
        // reached the server.
        client.Advance(70);
        KillAndStart(device: 1);
        Assert.Equal((opened, ""), (Owned(), Waiting));

        // Today's chest has already come. The next day, another one can come, even if the game has been running all night.
        Attack();
        Assert.Equal("", Waiting);
        server.Now += Day;
        // The running client has to notice the new day by itself. Without this wait, the next
        // battle could end before the reset and earn nothing, like the one above.
        client.Until(() => !chests.Flag("matchChestGot"), 90);
        Attack();
        Assert.Equal("matchChest", Waiting);
    }

    [Fact]
    public void After_a_chest_is_emptied_the_next_one_moves_up_and_can_be_unlocked()
    {
        // The first chest is ready and the second still locked. With two dollar signs, single
        // braces belong to the JSON text and only the doubled ones around open are filled in.
        foreach (var open in new[] { "true", "false" }) chests["slotData"].Add(new XSONObject($$"""{"openTime":300,"type":"matchChest","canActivate":{{open}}}"""));
        client.Advance(0.1);
        PressChest(0);
        client.Advance(1);
        client.Click("rewardUI/okButton");
        client.Advance(1);
        // The chest window is still open below the closed reward window, so the place is clicked
        // directly. Place 0 now holds the second chest, and the click starts to open it.
        client.Click(client.Find("kingChestUI").Get<CtlKingChestUI>().slotItemList[0].Object.ScreenPoint());
        Assert.Equal(("matchChest", true), (Waiting, chests.Flag("openingChest")));
    }

    [Fact]
    public void A_chest_that_is_ready_can_be_emptied_right_after_one_that_was_opened_for_gems()
    {
        player.SetField("gem", 500);
        foreach (var open in new[] { "true", "false" }) chests["slotData"].Add(new XSONObject($$"""{"openTime":300,"type":"matchChest","canActivate":{{open}}}"""));
        // The chest must already be opening, because the press below would otherwise just start it
        // and show no gem window.
        game.prepareChest(1);
        client.Advance(0.1);
        PressChest(1);
        client.Click("gemUsageUI/buttonUseGem");
        client.Advance(1);
        // Paying empties place 1, and the next button then empties the ready chest at place 0.
        // With no chest left, the rewards stay on screen but the button is gone.
        client.Click("rewardUI/nextButton");
        Assert.Equal(("", true, false), (Waiting, client.Shows("rewardUI"), client.Shows("rewardUI/nextButton")));
    }

    /// <summary>
    /// For a few seconds, each tap on a special chest gives one reward. If the stores are full, all rewards are of kinds that need no space there.
    /// If the game is killed, the player can go on later with the rewards and the seconds that were left.
    /// </summary>
    [Fact]
    public void The_player_can_go_on_with_a_special_chest_after_the_game_was_killed()
    {
        Upload();
        foreach (var store in new[] { "money", "material", "civilizationRes", "timeSand" }) player[store].SetField("curPoints", player.Long(store, "maxPoints"));
        chests["slotData"].Add(new XSONObject("""{"openTime":1,"type":"specialChest","canActivate":true}"""));
        client.Advance(0.1);
        PressChest(0);
        // Taps count only after a preparation time, which 3.5 seconds are enough to pass. The same
        // wait is needed after each restart below.
        client.Advance(3.5);
        Tap(25);
        // The 25 quick taps leave just 8 reward things on screen, so their number doesn't grow
        // with the taps.
        Assert.Equal(8, client.UI.toastMsgFast.obj.Children.Count(thing => thing.Get<CtlChestThing>() is not null));
        client.Advance(2);
        var (owned, seconds) = (Owned(), claim.countdown);
        // The chest holds 150 rewards, and 25 taps leave 125. Its place is already free, because
        // the chest leaves the list when the tapping starts and not when it ends.
        Assert.Equal((125, ""), (game.specialChestRewards.Count, Waiting));

        // The player continues on this device, and then on another one.
        for (var device = 0; device < 2; device++)
        {
            KillAndStart(device: device);
            Assert.Equal((owned, true), (Owned(), client.Shows("specialChestClaimUI")));
            // The restart may give back up to one second, but it must neither take time away nor
            // start the countdown afresh.
            Assert.InRange(claim.clickCountdownB, seconds, seconds + 1);
            client.Advance(3.5);
            Tap(5);
            // Five taps on each device: 125 becomes 120 on the first and 115 on the second.
            Assert.Equal(120 - 5 * device, game.specialChestRewards.Count);
            client.Advance(2);
            (owned, seconds) = (Owned(), claim.countdown);
        }

        // Rewards for which the player doesn't tap in time are lost.
        client.Until(() => !client.Shows("specialChestClaimUI"), 15);
        client.Advance(1);
        KillAndStart(device: 1);
        // The specialRound field must be gone as well, so that a later start finds nothing to go
        // on with.
        Assert.Equal((owned, false, false), (Owned(), client.Shows("specialChestClaimUI"), chests.HasField("specialRound")));
    }

    /// <summary>
    /// The player has only a few seconds to tap a special chest for its rewards. During this time, the windows about a new VIP level and
    /// about a new version must wait.
    /// </summary>
    [Fact]
    public void No_window_opens_over_a_special_chest()
    {
        Upload();
        // Makes the window about a new version due: its flag, whose name begins with the client's
        // version, says that the player hasn't seen it.
        player["notice"].Set(("n33bFinished", true), (game.clientVersion + "UpgradeNoticed", false));
        chests["slotData"].Add(new XSONObject("""{"openTime":1,"type":"specialChest","canActivate":true}"""));
        client.Advance(0.1);
        PressChest(0);
        client.Advance(1);
        KillAndStart();
        // Set after the restart, because the signal belongs to the running UI and not to the
        // player's record.
        client.UI.vipLvUpSignal = true;
        client.Advance(3.5);
        Assert.Equal((true, false, false), (client.Shows("specialChestClaimUI"), client.Shows("upgradeNotice"), client.Shows("vipLvUpUI")));
        // The windows are put off and not dropped: the VIP window comes once the chest is over,
        // and the one about the version is there after the next start.
        client.Until(() => client.Shows("vipLvUpUI"), 40);
        KillAndStart();
        Assert.True(client.Shows("upgradeNotice"));
    }

    private CtlSpecialChestClaim claim => game.On<CtlSpecialChestClaim>("specialChestClaimUI");

    /// <summary>
    /// Checks after each click that the goods have changed, so a tap without a reward fails at
    /// once. This needs full stores, as Owned doesn't count money or other stored resources, and a
    /// reward of such a kind would look like none.
    /// </summary>
    private void Tap(int times)
    {
        for (; times > 0; times--)
        {
            var before = Owned();
            client.Click(claim.Object.ScreenPoint());
            Assert.NotEqual(before, Owned());
        }
    }

    [Fact]
    public void An_item_bought_for_later_use_can_be_used_only_once()
    {
        string[] bought = ["lightInfantryAtk1Day", "box2"];
        player.SetField("gem", 500);
        client.Click("mainUI/gemCounter");
        client.Click("shopEntranceUI/item");
        foreach (var item in bought)
        {
            client.Advance(0.1);
            var row = client.UI.ctlShopItemUI.shopItemList.Find(row => row.pkgName == item).Object;
            // The row may lie outside the visible part of the list, where a click wouldn't reach
            // it. The short Advance afterwards lets the new scroll position take effect before the
            // screen point is read.
            row.GetInParents<ScrollView>().ScrollTo(row);
            client.Advance(0.1);
            client.Click(row.ScreenPoint());
            client.Click("confirmUI/okButton");
        }
        Assert.Equal(500 - bought.Sum(item => game.d.db.Long("gameSettings", "itemControl", item, "gemPrice")), player.Long("gem"));
        client.Press(Key.Escape);

        client.Click("mainUI/btnInventory/(Button)");
        client.Click("inventoryUI/shopInventoryTab");
        var things = client.Find("inventoryUI/playerItemUI").Get<CtlPlayerItemUI>().playerItemItemList;
        Assert.Equal(["box2", "lightInfantryAtk1Day"], things.Where(thing => thing.Object.Active).Select(thing => thing.itemID).Order());
        client.Click(things.Find(thing => thing.itemID == "lightInfantryAtk1Day").itemActivateButton.ScreenPoint());
        Assert.Equal(20, game.getUnitItemAtkBuff("lightInfantry"));
        var before = Owned();
        client.Click(things.Find(thing => thing.itemID == "box2").itemActivateButton.ScreenPoint());
        Assert.True(client.Shows("rewardUI"));
        // Several equal rewards share one row, which shows how many there are.
        var given = client.UI.ctlRewardUI.rewardItemList.Where(item => item.Object.Active).ToList();
        Assert.Distinct(given.Select(item => (item.rewardNameText.Value, item.rewardBGImage.SpriteName)));
        // Merging equal rewards into rows must not lose any: the numbers shown in the rows add up
        // to the slotCount values of all rewards.
        Assert.Equal(Enumerable.Range(0, game.boxRewards.Count).Sum(at => game.boxRewards[at].Int("slotCount")), given.Sum(item => int.Parse(item.rewardNrText.Value)));
        client.Click("rewardUI/okButton");
        var owned = Owned();
        Assert.NotEqual(before, owned);
        // The box is already used up, so a second click on its button must change neither the
        // goods nor the count of 0.
        client.Click(things.Find(thing => thing.itemID == "box2").itemActivateButton.ScreenPoint());
        Assert.Equal((owned, 0, 0), (Owned(), player.Int("items", "box2"), player.Int("items", "lightInfantryAtk1Day")));

        // The server knows about the booster before the next battle.
        var uuid = game.d.uuid;
        client.Until(() => server.World.Do(() => server.World.Players.Find(uuid)["buff"]["lightInfantryAtk1Day"].n) > game.d.serverTime, 5);
        client.Advance(1);
        for (var device = 0; device < 2; device++)
        {
            KillAndStart(device: device);
            Assert.Equal((owned, 20, 0), (Owned(), game.getUnitItemAtkBuff("lightInfantry"), player.Int("items", "box2")));
        }
    }
}
