using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// Plays the main parts of the game from the first start on, with the mouse and a few keys. The tests decide how fast time passes. They skip what
/// would take too long to play, and write its results into the player's records.
/// </summary>
public sealed class PlayedThroughTests : PlayedGame
{
    private const string Yes = "temp/TempYes", No = "temp/TempNo";
    private const long Day = 86_400_000;

    private static readonly Vector2 Ground = new(260, 380);

    private void Drag(SceneObject item, Vector2 by)
    {
        var (pointer, from) = (client.Stage.Pointer, item.ScreenPoint(0.5f, 0.4f));
        pointer.Move(from);
        pointer.Press(from);
        client.Advance(0.05);
        pointer.Move(from + by);
        client.Advance(0.05);
        pointer.Release(from + by);
        client.Advance(0.05);
    }

    [Fact]
    public void A_newcomer_builds_a_city_and_finds_it_unchanged_when_he_comes_back()
    {
        // A press on the ground opens the shop, where the player buys a bank. The "No" button cancels the purchase and returns the price. He
        // buys another bank and drags it onto a building, where it can't be built, and then to a free place.
        client.Click(Ground);
        client.Click("shopBuildingUI/Bank/btnBuild");
        Assert.True(Stock("material") < 20_000);
        client.Click(No);
        Assert.Equal((20_000, false), (Stock("material"), client.UI.moveLock));
        client.Click(Ground);
        client.Click("shopBuildingUI/Bank/btnBuild");
        var bank = client.Find("BuildingUICanvas/Bank");
        Drag(bank, new Vector2(220, -60));
        client.Click(Yes);
        Assert.True(client.UI.moveLock);
        Drag(bank, new Vector2(-200, 80));
        client.Click(Yes);
        Assert.False(client.UI.moveLock);

        // The player watches the bank being built, and it earns its first money.
        client.Advance(0.1);
        var shown = bank.Get<CtlBuildingAnimation>();
        Assert.True(shown.upgradePanel.ActiveInScene && shown.buildingAnimation is not null && shown.countdownText.Value != "");
        client.Until(() => db.Int("buildings", "2", "lv") == 1, 10);
        client.Until(() => Stock("money") > 20_000, 10);
        client.Click("BuildingUICanvas/2");
        client.Click("buildingPopupButtons/buttonAlchemy");
        var printed = db.Long("buildings", "2", "harvestMoney");
        db["buildings"]["2"].SetField("harvestTime", game.d.serverTime + 1000);
        client.Until(() => Stock("money") > 20_000 + printed, 10);
        client.Press(Key.Escape);

        // The player builds what the guide asks for next, and then upgrades the palace.
        foreach (var type in new[] { "Camp", "Factory", "Warehouse", "Treasury" }) Build(type);
        client.Advance(0.1);
        client.Click("BuildingUICanvas/1");
        client.Click("buildingPopupButtons/buttonUpgrade");
        client.Click("buildingUpgradeUI/upgradeButton");
        client.Until(() => db.Int("buildings", "palaceLv") == 2, 30);

        var places = client.UI.buildingUIRoot.Children.Select(item => (item.Name, item.Position)).ToArray();
        var (money, material) = (Stock("money"), Stock("material"));
        Return();
        Assert.Equal(places, client.UI.buildingUIRoot.Children.Select(item => (item.Name, item.Position)));
        Assert.Equal(2, db.Int("buildings", "palaceLv"));
        Assert.InRange(Stock("money"), money, money + 500);
        Assert.InRange(Stock("material"), material, material + 500);
    }

    [Fact]
    public void A_newcomer_wins_his_first_battles_and_is_attacked_while_he_is_away()
    {
        Build("Barrack");
        Build("Camp");
        client.Click("BuildingUICanvas/2");
        client.Click("buildingPopupButtons/buttonTrain");
        client.Find("barrackTrainUI/lightInfantryRow/sliderItem").Get<Slider>().Value = 1;
        client.Advance(0.1);
        client.Click("barrackTrainUI/btnTrain");
        Assert.Equal(100, db.Int("units", "lightInfantry", "own"));

        for (var battle = 1; battle <= 2; battle++)
        {
            var money = Stock("money");
            client.Until(() => game.getAvaiableGuideTask() == (battle == 1 ? "task3" : "task4"), 5);
            client.Click("mainUI/battleButtonInner");
            client.Click("battleEntranceUI/matchTile");
            client.Until(() => client.Shows("battleUI/tsAttackButton"), 30);
            if (battle == 2)
            {
                // The first attack has filled the day's first chest. After the player has opened the chest, the screen still shows the same
                // opponent.
                var opponent = client.UI.ctlBattleUI.oppID;
                client.Click("battleUI/staminaReward");
                Assert.True(client.Shows("rewardUI"));
                client.Press(Key.Escape);
                Assert.Equal((opponent, true), (client.UI.ctlBattleUI.oppID, client.Shows("battleUI/matchedUI")));
            }
            client.Click("battleUI/tsAttackButton");
            client.Until(() => game.getAllAttackReports().Count == battle && game.getAttackReportByIndex(battle - 1).Flag("handled"), 30);
            Assert.True(game.getAttackReportByIndex(battle - 1).Int("stars") > 0 && Stock("money") > money);
            client.Until(() => game.getPlayerHonor() == game.getAllAttackReports().list.Sum(report => report.Int("attackerHonorInc")), 60);
            client.Until(() => !client.UI.isMatchBattling(), 30);
        }
        client.Click("mainUI/battleButtonInner");
        client.Click("battleEntranceUI/campaignTile");
        client.Click("battleUI/closeButton");
        Assert.True(client.Shows("battleEntranceUI"));
        client.Advance(0.5);
        client.Click("battleEntranceUI/campaignTile");
        var history = client.Text("battleUI/campaignName");
        client.Click("battleUI/normalAttackButton");
        client.Until(() => game.getAllAttackReports().Count == 3 && game.getAttackReportByIndex(2).Flag("handled"), 30);

        client.Click("mainUI/btnMsg/(Button)");
        Assert.Contains(history, client.Text("messageUI/attackReportList/msgContent"));
        client.Click("messageUI/attackReportList/infoButton");
        Assert.True(client.Shows("attackReportUI"));
        client.Click("attackReportUI/closeButton");
        client.Click("messageUI/closeButton");

        // Computer players only attack cities whose palace has reached level 2, so the test raises it. While the player is away for a day, he is
        // attacked, and he reads about it when he comes back.
        db["buildings"].SetField("palaceLv", 2);
        player.SetField("palaceLv", 2);
        game.sync.setBuilding();
        Return(after: Day);
        client.Until(() => game.getAllDefenseReports().Count == 1, 60);
        Assert.Equal(3, game.getAllAttackReports().Count);
        client.Until(() => client.Shows("mainUI/msgButtonNoticeObj"), 5);
    }

    [Fact]
    public void Daily_rewards_can_be_claimed_only_once_a_day_even_after_a_restart_or_a_new_log_in()
    {
        // The first daily reward is already waiting. A daily task gives scrolls, but only once, whatever happens afterwards.
        client.Click("mainUI/dailyButton");
        var (gems, vip) = (player.Long("gem"), game.getVIPPoints());
        client.Click("dailyTaskUI/claimReward");
        Assert.Equal((gems + 3, vip + 1, false), (player.Long("gem"), game.getVIPPoints(), client.Shows("dailyTaskUI/claimReward")));
        game.setDailyTaskNumber("task18", 1);
        client.Advance(0.3);
        var chest = client.UI.dailyTaskUI.Get<CtlDailyTaskUI>().dailyTaskList.Single(task => task.taskID == "task18").Object.GetInChildren<CtlDailyTaskContent>();
        client.Click(chest.claimButton.ScreenPoint());
        Assert.True(client.Shows("rewardUI"));
        client.Click("rewardUI/okButton");
        chest.claimRewards();
        var found = Found();
        // This includes the three items that the player had from the start.
        Assert.Equal(13, found);

        client.Press(Key.Escape);

        // After a restart and after a new log-in, the player has the same rewards and can't claim them again.
        Return();
        Check();
        LogInAgain();
        Check();

        Return(after: 23 * 3_600_000);
        Assert.True(game.isDailyRewardReady());
        Assert.Equal((0, false, vip + 2), (db.Int("playerInfo", "dailyTask", "task18", "current"), db.Flag("playerInfo", "dailyTask", "task18", "rewarded"), game.getVIPPoints()));
        Assert.Equal(found, Found());

        void Check()
        {
            Assert.False(game.isDailyRewardReady());
            Assert.True(db.Flag("playerInfo", "dailyTask", "task18", "rewarded"));
            Assert.Equal((found, gems + 3, vip + 1), (Found(), player.Long("gem"), game.getVIPPoints()));
        }

        long Found() => db["scrolls"].list.Sum(scroll => scroll.Long("lv1Count")) + db["items"].list.Sum(item => item.Long("count"));
    }

    [Fact]
    public void A_player_finds_activates_combines_and_sells_his_first_scrolls()
    {
        Build("Barrack");
        Build("Camp");
        client.Click("BuildingUICanvas/2");
        client.Click("buildingPopupButtons/buttonTrain");
        client.Find("barrackTrainUI/lightInfantryRow/sliderItem").Get<Slider>().Value = 1;
        client.Advance(0.1);
        client.Click("barrackTrainUI/btnTrain");
        client.Click("mainUI/battleButtonInner");
        client.Click("battleEntranceUI/matchTile");
        client.Until(() => client.Shows("battleUI/tsAttackButton"), 30);
        client.Click("battleUI/tsAttackButton");
        client.Until(() => game.getAllAttackReports().Count == 1 && game.getAttackReportByIndex(0).Flag("handled"), 30);
        client.Until(() => !client.UI.isMatchBattling(), 60);
        client.Click("mainUI/btnMsg/(Button)");
        client.Click("messageUI/attackReportList/infoButton");
        client.Click("attackReportUI/toInventory");

        var (archers, screen) = (db["units"]["lightInfantry"], client.UI.ctlInventoryUI);
        string[] lessons = [.. db["Scrolls"].keys.Where(id => db["Scrolls"][id].Text("unlockUnit") == "Archer")];
        // Whichever scroll the player has found, he also has the items that he needs to activate it.
        Assert.All(lessons.Where(id => db.Int("scrolls", id, "lv1Count") > 0), id => Assert.True(game.canActivateScroll("scroll", id)));
        var found = lessons.First(id => db.Int("scrolls", id, "lv1Count") > 0);
        var (stat, gain) = Names.Stats.Select(stat => (stat, db.Long("Scrolls", found, stat))).Single(gain => gain.Item2 > 0);
        var strength = archers.Long(stat);
        client.ChooseScroll(found);
        client.Click("inventoryUI/activateButton");
        client.Until(() => archers.Long(stat) == strength + gain, 12);

        // After a few more scrolls, the archers earn their second star.
        foreach (var id in lessons) db["scrolls"][id].SetField("power", 10);
        db["scrolls"]["scroll18"].Set(("power", 8), ("lv1Count", 2));
        foreach (var part in new[] { "item1", "item2" }) db["items"][part].SetField("count", 5);
        client.ChooseScroll("scroll18");
        client.Advance(1.1);
        client.Click("inventoryUI/activateButton");
        client.Until(() => archers.Int("star") == 2, 12);

        // The player now has spearmen. He combines two of their scrolls and sells the resulting scroll.
        db["units"]["heavyInfantry"].SetField("unitPhase", 2);
        foreach (var scroll in new[] { "scroll24", "scroll25" }) db["scrolls"][scroll].SetField("lv1Count", 1);
        client.Click("inventoryUI/craftTab");
        client.Click(screen.categories[1].Object.ScreenPoint());
        client.ChooseScroll("compoundScroll1");
        client.Click("inventoryUI/craftButton");
        client.Click("inventoryUI/scrollTab");
        client.Click(screen.categories[1].Object.ScreenPoint());
        client.ChooseScroll("compoundScroll1");
        client.Click("inventoryUI/sellTab");
        client.Find("inventoryUI/sellSlider").Get<Slider>().Value = 1;
        client.Advance(0.1);
        var money = Stock("money");
        client.Click("inventoryUI/sellButton");
        Assert.InRange(Stock("money"), money + 1, money + 3900);
        Assert.Equal((0, 0), (db.Int("compoundScrolls", "compoundScroll1", "lv1Count"), db.Int("scrolls", "scroll24", "lv1Count")));

        // The player quits while a scroll is being activated. The activation is finished when he looks at his scrolls again.
        client.Click("inventoryUI/scrollTab");
        client.Click(screen.categories[0].Object.ScreenPoint());
        client.ChooseScroll("scroll18");
        client.Click("inventoryUI/activateButton");
        client.Press(Key.Escape);
        var left = Owned();
        Return(after: 60_000);
        Assert.Equal(left, Owned());
        // A player who has used scrolls isn't new to the game, so he is first told what is new in this version.
        client.Click("upgradeNotice/okButton");
        client.Click("mainUI/btnInventory/(Button)");
        client.Click(client.UI.ctlInventoryUI.categories[0].Object.ScreenPoint());
        Assert.Equal(13, game.getScrollPower("scroll", "scroll18"));
        client.Press(Key.Escape);
        left = Owned();

        // The player logs in on another device, which has none of his files.
        Return(device: 1);
        Assert.Equal(left, Owned());

        string Owned() => string.Join('\n', new[] { "scrolls", "compoundScrolls", "items", "units" }.SelectMany(part => db[part].keys.Where(key => db[part][key].IsObject).Select(key => Told(part, key))));

        string Told(string part, string key) =>
            key + " " + string.Join(' ', new[] { "lv1Count", "count", "power", "star", "atkAccuracy", "activatingUntil" }.Select(field => db.Long(part, key, field)));
    }
}
