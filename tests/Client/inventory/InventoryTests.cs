using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Uses the inventory with the mouse.</summary>
[Collection(ClientTrees.Name)]
public sealed class InventoryTests : IDisposable
{
    private readonly TestClient client = TestClient.InCity();

    private DataEngine game => client.Game;
    private XSONObject db => game.d.db;
    private CtlInventoryUI screen => client.UI.ctlInventoryUI;

    public void Dispose() => client.Dispose();

    private void Open()
    {
        db["units"]["lightInfantry"].SetField("unitPhase", 1);
        client.Click("mainUI/btnInventory/(Button)");
        client.Advance(0.1);
    }

    private List<string> Listed() => [.. screen.scrollElementList.Where(static cell => cell.Object.Active).Select(static cell => cell.itemIndex)];

    /// <summary>The scrolls that are shown as ready to be activated.</summary>
    private IEnumerable<string> Gold() => screen.scrollElementList.Where(cell => cell.Object.ActiveInScene && cell.Object.Get<Button>().Style == "noteReady").Select(cell => cell.itemIndex);

    [Theory, InlineData(94, true), InlineData(100, false)]
    public void Only_a_scroll_that_isnt_mastered_promises_to_make_soldiers_stronger(int power, bool promises)
    {
        game.addScroll(new XSONObject("""["scroll18"]"""));
        db["scrolls"]["scroll18"].SetField("power", power);
        Open();
        client.ChooseScroll("scroll18");
        Assert.Equal((true, promises), (client.Shows("inventoryUI/attrAtkAccuracy/held"), client.Shows("inventoryUI/attrAtkAccuracy/nr")));
    }

    /// <summary>Before there are barracks, scrolls can already be won in the casino.</summary>
    [Fact]
    public void Without_barracks_the_inventory_says_what_the_scrolls_are_waiting_for()
    {
        game.addScroll(new XSONObject("""["scroll18"]"""));
        client.Click("mainUI/btnInventory/(Button)");
        Assert.Equal("Build barracks first.", screen.noScrolls.Value);
    }

    /// <summary>A newcomer has everything that his first scroll needs. The scroll is for his light infantry, so the inventory opens there.</summary>
    [Fact]
    public void A_newcomer_can_activate_his_first_scroll_at_once()
    {
        game.addScroll(new XSONObject("""["scroll18"]"""));
        Open();
        Assert.Equal("lightInfantry", screen.unitType);
        Assert.Equal(["scroll18"], Gold());
        client.ChooseScroll("scroll18");
        var accuracy = db.Long("units", "lightInfantry", "atkAccuracy");
        client.Click("inventoryUI/activateButton");
        Assert.Equal((true, false), (client.Shows("inventoryUI/finishNowButton"), client.Shows("inventoryUI/activateButton")));
        Assert.Equal(0, db.Int("items", "item1", "count"));
        // The button is hidden by now. A press that still reaches it does nothing, because the activation is running.
        client.Find("inventoryUI/activateButton").Get<BtnInventoryDoActivate>().OnPointerDown(null);
        // In its last ten seconds, an activation can't be finished for gems, so a double click can't make anybody pay.
        client.Advance(0.1);
        client.Click("inventoryUI/finishNowButton");
        Assert.False(client.Shows("gemUsageUI"));
        db["scrolls"]["scroll18"].SetField("activatingUntil", game.d.serverTime + 12_000);
        client.Advance(0.1);
        client.Click("inventoryUI/finishNowButton");
        Assert.True(client.Shows("gemUsageUI"));
        // The server runs on real time, so each of its replies would set the game's clock back.
        game.enableHeartbeat = false;
        client.Until(() => game.getScrollPower("scroll", "scroll18") == 2, 13);
        Assert.Equal(accuracy + 1, db.Long("units", "lightInfantry", "atkAccuracy"));
        client.Advance(0.1);
        Assert.False(client.Shows("gemUsageUI"));
        Assert.Equal("2/100", client.Text("inventoryUI/large/powerTitle"));
        Assert.Empty(Gold());
        Assert.True(client.Shows("inventoryUI/buyButton"));
    }

    /// <summary>A player with many scrolls doesn't have to look for each one that is ready.</summary>
    [Fact]
    public void Repeated_presses_activate_everything_that_can_be_activated()
    {
        game.enableHeartbeat = false;
        game.addScroll(new XSONObject("""["scroll18","scroll18","scroll101"]"""));
        foreach (var part in db["items"].keys) db["items"][part].SetField("count", 9);
        Open();
        client.ChooseScroll("scroll18");
        client.Click("inventoryUI/activateButton");
        client.Advance(1.2);
        // The first scroll stays chosen while the guide explains its countdown.
        Assert.Equal("scroll18", client.UI.ctlInventoryActivate.itemIndex);
        client.UI.ctlNoticeUI.finishNotice("n33b");
        client.Advance(1.2);
        Assert.Equal(("scroll101", true), (client.UI.ctlInventoryActivate.itemIndex, client.Shows("inventoryUI/activateButton")));
        Assert.Equal(["scroll101"], screen.scrollElementList.Where(static cell => cell.chosen.ActiveInScene).Select(static cell => cell.itemIndex));
        client.Click("inventoryUI/activateButton");
        client.Advance(0.1);
        Assert.Equal(("scroll101", true), (client.UI.ctlInventoryActivate.itemIndex, client.Shows("inventoryUI/finishNowButton")));
        Assert.True(game.isScrollActivating("scroll", "scroll18") && game.isScrollActivating("scroll", "scroll101"));
        // The next scroll that can be activated is chosen automatically.
        client.Until(() => (client.UI.ctlInventoryActivate.itemIndex, client.Shows("inventoryUI/activateButton")) == ("scroll18", true), 7);
        // A scroll that is found now doesn't move the others in the list.
        var listed = Listed();
        game.addScroll(new XSONObject("""["scroll102"]"""));
        screen.refreshInventory();
        Assert.Equal(listed, Listed());
    }

    /// <summary>Normally the next scroll is chosen after an activation. Here, activating the next one could use up parts that the quest's scroll still needs.</summary>
    [Fact]
    public void A_scroll_that_a_quest_asks_for_stays_chosen()
    {
        game.enableHeartbeat = false;
        var quest = db["Tasks"].keys.First(key => new QuestTerms(game, key).thing == "scroll18");
        db["tasks"][quest].Set(("assigned", 1), ("done", 0), ("rewarded", 0));
        game.addScroll(new XSONObject("""["scroll18","scroll18","scroll101"]"""));
        foreach (var part in db["items"].keys) db["items"][part].SetField("count", 9);
        Open();
        client.ChooseScroll("scroll18");
        client.Click("inventoryUI/activateButton");
        client.UI.ctlNoticeUI.finishNotice("n33b");
        client.Advance(1.2);
        Assert.Equal(("scroll18", true), (client.UI.ctlInventoryActivate.itemIndex, client.Shows("inventoryUI/finishNowButton")));
    }

    /// <summary>The button that opens the inventory is marked when a scroll can be activated. It leads to the soldiers who need this scroll.</summary>
    [Fact]
    public void The_inventory_opens_at_the_soldiers_who_can_learn_something()
    {
        db["units"]["heavyInfantry"].SetField("unitPhase", 1);
        Open();
        Assert.Equal("heavyInfantry", screen.unitType);
        client.Click("inventoryUI/closeButton");
        game.addScroll(new XSONObject("""["scroll18"]"""));
        Open();
        Assert.Equal(("lightInfantry", "scroll18"), (screen.unitType, Gold().Single()));
    }

    [Fact]
    public void A_scroll_can_be_activated_as_soon_as_there_are_enough_resources()
    {
        game.addScroll(new XSONObject("""["scroll18"]"""));
        db["playerInfo"]["money"].SetField("curPoints", 0);
        game.enableFrameUpdate = false;
        Open();
        client.ChooseScroll("scroll18");
        Assert.False(client.Find("inventoryUI/activateButton").Get<Button>().Interactable);
        db["playerInfo"]["money"].SetField("curPoints", 1000);
        game.d.serverTime += 1000;
        client.Advance(0.1);
        Assert.True(client.Find("inventoryUI/activateButton").Get<Button>().Interactable);
        Assert.False(client.Shows("inventoryUI/buyButton"));
    }

    [Fact]
    public void A_sale_that_brings_more_money_than_can_be_stored_must_be_confirmed_and_a_double_click_sells_only_once()
    {
        db["items"]["item1"].SetField("count", 7);
        Open();
        client.Click("inventoryUI/itemTab");
        client.Click(screen.itemElementList[0].Object.ScreenPoint());
        var money = db["playerInfo"]["money"];
        money.Set(("curPoints", 1000), ("maxPoints", 1000));
        client.Find("inventoryUI/sellSlider").Get<Slider>().Value = 0.5f;
        client.Advance(0.1);
        client.Click("inventoryUI/sellButton");
        client.Click("roomUI/noButton");
        Assert.Equal(7, db.Int("items", "item1", "count"));
        money.SetField("curPoints", 0);
        client.Click("inventoryUI/sellButton");
        client.Click(client.Find("inventoryUI/sellButton").ScreenPoint());
        Assert.Equal((4, 3 * db.Long("gameSettings", "itemSellBase")), (db.Int("items", "item1", "count"), money.Long("curPoints")));
    }

    [Fact]
    public void The_brotherhoods_inventory_shows_the_power_of_its_soldiers()
    {
        game.heartbeatInterval = float.MaxValue;
        client.LoadCity();
        game.RankIn("member");
        db["brotherhood"]["units"]["heavyInfantry"].SetField("power", 1234);
        client.Find("buildingPopupButtons/buttonBroInventory").Get<BtnInventoryOpen>().OnPointerDown(null);
        client.Advance(0.3);
        Assert.Equal((true, "1,234", false), (client.Shows("inventoryUI/unitPower"), client.Text("inventoryUI/unitPower"), client.Shows("inventoryUI/currentPowerFill")));
    }

    /// <summary>The stored "currentPowerPercent" is out of date, so the bar must not show it.</summary>
    [Fact]
    public void With_five_stars_the_bar_shows_the_soldiers_current_power()
    {
        db["units"]["lightInfantry"].Set(("unitPhase", 1), ("star", 5), ("power", 300), ("currentPowerPercent", 7));
        foreach (var kind in new[] { "scrolls", "compoundScrolls" })
            foreach (var scroll in db[kind].list.Where(static scroll => scroll.IsObject)) scroll.SetField("power", 90);
        Open();
        Assert.Equal(0.9f, screen.currentPowerFillImage.Fill);
    }

    [Fact]
    public void Closing_the_help_leads_back_to_the_brotherhoods_inventory_but_the_inventory_button_opens_the_players_own()
    {
        game.heartbeatInterval = float.MaxValue;
        client.LoadCity();
        game.RankIn("president");
        client.Find("buildingPopupButtons/buttonBroInventory").Get<BtnInventoryOpen>().OnPointerDown(null);
        client.Advance(0.3);
        client.Click("inventoryUI/itemTab");
        client.Click("inventoryUI/helpButton");
        client.Advance(0.3);
        client.Press(Key.Escape);
        Assert.Equal((true, game.lng.getText("BtnBroInventory")), (client.Shows("inventoryUI/itemPanel"), client.Text("inventoryUI/ownerTitle")));
        client.Press(Key.Escape);
        client.Click("mainUI/btnInventory/(Button)");
        Assert.Equal(game.lng.getText("BtnInventory"), client.Text("inventoryUI/ownerTitle"));
    }

    [Fact]
    public void After_the_gem_shop_the_inventory_still_shows_the_scrolls()
    {
        game.addScroll(new XSONObject("""["scroll18"]"""));
        db["items"]["item1"].SetField("count", 0);
        db["playerInfo"].SetField("gem", 0);
        Open();
        client.ChooseScroll("scroll18");
        client.Click("inventoryUI/buyButton");
        client.Click("gemUsageUI/buttonBuyMore");
        client.Click("shopEntranceUI/closeButton");
        Assert.True(client.Shows("inventoryUI/scrollPanel"));
    }

    [Theory, InlineData(0.05), InlineData(0.6)]
    public void Crafting_uses_up_one_copy_of_each_of_the_two_combined_scrolls(double held)
    {
        game.FindScrolls();
        foreach (var resource in new[] { "money", "timeSand" }) db["playerInfo"][resource].Set(("curPoints", 50_000), ("maxPoints", 90_000));
        foreach (var part in new[] { "scroll24", "scroll25" }) db["scrolls"][part].SetField("lv1Count", 2);
        db["units"]["heavyInfantry"].SetField("unitPhase", 2);
        Open();
        client.Click("inventoryUI/craftTab");
        client.ChooseScroll("compoundScroll1");
        var owned = db.Int("compoundScrolls", "compoundScroll1", "lv1Count");
        // A double click counts as one press, even if the player's hand is slow.
        for (var click = 0; click < 2; click++) client.Click(client.Find("inventoryUI/craftButton").ScreenPoint(), held);
        Assert.Equal((owned + 1, 1, 1), (db.Int("compoundScrolls", "compoundScroll1", "lv1Count"), db.Int("scrolls", "scroll24", "lv1Count"), db.Int("scrolls", "scroll25", "lv1Count")));
        client.Advance(1);
        client.Click("inventoryUI/craftButton");
        client.Advance(0.1);
        Assert.Equal((owned + 2, 0, 0), (db.Int("compoundScrolls", "compoundScroll1", "lv1Count"), db.Int("scrolls", "scroll24", "lv1Count"), db.Int("scrolls", "scroll25", "lv1Count")));
        Assert.False(client.Find("inventoryUI/craftButton").Get<Button>().Interactable);

        // On the tab of the scrolls, the new scroll can be used or sold, but not crafted.
        client.Click("inventoryUI/scrollTab");
        client.Click(screen.categories[1].Object.ScreenPoint());
        client.ChooseScroll("compoundScroll1");
        Assert.True(client.Shows("inventoryUI/sellTab") && !client.Shows("inventoryUI/craftButton"));
    }

    /// <summary>Here, the list has forty scrolls. Each of them, and the panel next to the list, checks in every frame whether it is up to date.</summary>
    [Fact]
    public void An_open_inventory_in_which_nothing_changes_allocates_no_memory()
    {
        Open();
        client.ChooseScroll("scroll18");
        screen.scrollElementList.Show(screen.scrollContainer, "ScrollCell", 40, (cell, at) => cell.Fill(0, "scroll", "scroll" + (18 + at)));
        game.enableFrameUpdate = false;
        client.Advance(1);
        var (stage, panel) = (client.Stage, client.UI.ctlInventoryActivate);
        Assert.Equal(0, Garbage.Of(() =>
        {
            for (var frame = 0; frame < 4; frame++) stage.Advance(Clock.FrameLength);
            panel.updateUI();
        }));
    }
}
