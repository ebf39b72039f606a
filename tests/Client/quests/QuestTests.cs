/*
 * Checks quests, the guide and the tasks of the day in a running client: when they open and end,
 * what they pay, what is suggested, and which screen a press leads to. The definitions of quests
 * are in db["Tasks"], and the player's progress, with assigned, done and rewarded, is in
 * db["tasks"], so the two differ only in their first letter. Most tests write to the database, run
 * checkTasks or open a screen, advance the client's time so that the screen catches up, and then
 * read the database or look at what is shown. Each test has its own client and disposes of it.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// xUnit doesn't run the tests of one collection at the same time. They need that, because they
/// change static state such as xDebug.allowLog.
/// </summary>
[Collection(ClientTrees.Name)]
public sealed class QuestTests : IDisposable
{
    private const string Key = "task1200";

    private readonly TestClient client = TestClient.InCity();

    private DataEngine game => client.Game;
    private XSONObject db => game.d.db;

    public void Dispose() => client.Dispose();

    [Fact]
    public void Each_kind_of_quest_opens_and_ends_at_the_right_numbers()
    {
        // Each line has a quest and four changes: one that doesn't open it, one that opens it, one that doesn't complete it, and one that completes it.
        // Null means no change. The regular check opens quests about buildings, battles and strategies only while the number is exactly the required one.
        Follows("buildings palaceLv 5 bankLv 8", "buildings.palaceLv=6", "buildings.palaceLv=5", "buildings.bankLv=7", "buildings.bankLv=8");
        // The exact number is needed only for opening. Six battles complete a quest that asks for
        // five.
        Follows("battles matchBattleCount 3 matchBattleCount 5", "playerInfo.matchBattleCount=4", "playerInfo.matchBattleCount=3", "playerInfo.matchBattleCount=4", "playerInfo.matchBattleCount=6");
        Follows("strategy intelligenceLv 2 WindMiss 20", "buildings.intelligenceLv=3", "buildings.intelligenceLv=2", "strategies.WindMiss.strength=19", "strategies.WindMiss.strength=20");
        // Medals open a quest at the required number or above it: 120 is enough for 100.
        Follows("gloryMedals gloryMedals 100 gloryMedals 150", "battles.gloryMedals=99", "battles.gloryMedals=120", "battles.gloryMedals=149", "battles.gloryMedals=150");
        Follows("civilizations civUnlocked 3 7 1", "civilizations.civilization4.unlocked=1", "civilizations.civilization3.unlocked=1", "civilizations.civilization3.curStat=1", "civilizations.civilization7.curStat=1");
        // The quest opens in phase 2, not in phase 1 that its row names. A scroll's level follows
        // from its power: 25 isn't yet level 3, 26 is.
        Follows("scrolls Spearman 1 24 3", "units.heavyInfantry.unitPhase=1", "units.heavyInfantry.unitPhase=2", "scrolls.scroll24.power=25", "scrolls.scroll24.power=26");
        Follows("compoundScrolls any 1 1 2", null, "compoundScrolls.compoundScroll1.power=0", "compoundScrolls.compoundScroll1.power=10", "compoundScrolls.compoundScroll1.power=11");
        // This quest opens above the required level, too. No level of the ministry completes it,
        // so the last change is left out.
        Follows("council foreignMinistryLv 2 ubid 1", "buildings.foreignMinistryLv=1", "buildings.foreignMinistryLv=4", "buildings.foreignMinistryLv=5", null);
    }

    /// <summary>
    /// The changes of a row build on each other, and the database isn't reset between rows. Only
    /// the quest itself starts anew, since its definition and its progress are both replaced.
    /// </summary>
    private void Follows(string row, string tooEarly, string opens, string notYet, string ends)
    {
        var cells = row.Split(' ');
        // The row "buildings palaceLv 5 bankLv 8" reads: a quest in the category buildings that
        // opens at palaceLv 5 and wants bankLv 8. It pays nothing.
        db["Tasks"].SetField(Key, XSONObject.obj.With(("category", cells[0]), ("unlockObj", cells[1]), ("unlockLv", int.Parse(cells[2])), ("targetObj", cells[3]), ("targetLv", int.Parse(cells[4])),
            ("expGained", 0), ("gem", 0), ("timeSand", 0)));
        db["tasks"].SetField(Key, new XSONObject("""{"assigned":0,"done":0,"rewarded":0}"""));
        foreach (var (change, state) in new[] { (tooEarly, "0 0"), (opens, "1 0"), (notYet, "1 0"), (ends, "1 1") })
        {
            if (change is null) continue;
            var (path, number) = (change.Split('=')[0].Split('.'), int.Parse(change.Split('=')[1]));
            // Walks to the node above the last name and sets the number there. For
            // civilizations.civilization3.curStat=1, that is the field curStat of civilization3.
            path[..^1].Aggregate(db, (node, name) => node[name]).SetField(path[^1], number);
            // The state must hold after a second check, too. A quest that opens in the first and
            // wrongly ends in the second would be noticed.
            game.tk.checkTasks();
            game.tk.checkTasks();
            Assert.True(state == $"{db.Int("tasks", Key, "assigned")} {db.Int("tasks", Key, "done")}", $"{row}: {change} gives {db["tasks"][Key].ToBSONObject()}");
        }
    }

    /// <summary>
    /// Here, the palace rises by several levels before the next regular check of the quests: either a package raises it, or gems finish one level after
    /// another.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Levels_that_the_palace_skips_still_open_their_quests(bool byPackage)
    {
        client.LoadCity();
        // The palace's level is stored twice, as palaceLv and as the level of building 1, so both
        // are set. The check that follows brings the quests up to date with level 2 before the
        // palace rises.
        db["buildings"].SetField("palaceLv", 2);
        db["buildings"]["1"].SetField("lv", 2);
        game.tk.checkTasks();
        if (byPackage) game.directUpgardePalaceToLv(5);
        else
            for (var lv = 3; lv <= 5; lv++) client.UI.palaceObj.Get<Building>().doUpgrade();
        // This check sees only level 5. The quests for levels 3 and 4 have to open nevertheless.
        game.tk.checkTasks();
        string[] open = [.. db["Tasks"].keys.Where(key => db["Tasks"][key].Text("category") == "buildings" && db["Tasks"][key].Int("unlockLv") is >= 2 and <= 5)];
        // Makes sure that the table has a quest for each of these levels. Otherwise the next line
        // could pass without having looked at them.
        Assert.Equal([2, 3, 4, 5], open.Select(key => db.Int("Tasks", key, "unlockLv")).Distinct().Order());
        Assert.All(open, key => Assert.Equal(1, db.Int("tasks", key, "assigned")));
    }

    [Fact]
    public void All_names_in_the_table_of_quests_are_known()
    {
        using var log = new LogLines();
        xDebug.allowLog = true;
        game.tk.validTask();
        // This has to come before the wrong names are entered, because the log keeps the errors of
        // both runs. The character searched for also occurs in the error message expected below.
        Assert.DoesNotContain(log.Errors, line => line.Contains("task") && line.Contains("不"));
        db["Tasks"]["task100"].SetField("targetObj", "castleLv");
        // Here, a quest about a scroll for archers names the wrong soldiers. The error message has to say that "Archer" would be right.
        db["Tasks"]["task701"].SetField("unlockObj", "Swordsman");
        game.tk.validTask();
        Assert.Contains(log.Errors, line => line.Contains("task100 建筑key不存在 castleLv"));
        Assert.Contains(log.Errors, line => line.Contains("task701") && line.Contains("Archer"));
    }

    [Fact]
    public void A_player_reaches_the_end_of_the_guide_even_if_an_update_changes_its_tasks()
    {
        // What the guide asked for before the update, in order. An empty text stands for a task that isn't about a building.
        string[] before = ["camp", "", "", "bank", "factory", "warehouse", "treasury", "palace", "evolutionLab", "camp", "bank", "palace"];
        // Plays the guide to its end for a player who had done none of the old tasks, one of them,
        // and so on up to all twelve.
        for (var done = 0; done <= before.Length; done++)
        {
            // The counts match what the player would have built by then. After four old tasks, for
            // example, he has one camp and one bank. Each palace in the list raises palaceLv by
            // one instead, starting from 1.
            foreach (var type in before.Where(type => type != "")) db["buildings"].SetField(type + "Nr", before.Take(done).Count(built => built == type));
            db["buildings"].SetField("palaceLv", 1 + before.Take(done).Count(built => built == "palace"));
            // With three tasks done, tasks 1 to 3 are done and tasks 1 to 4 are assigned.
            for (var at = 1; at <= 12; at++) db["tasks"]["task" + at].Set(("assigned", at <= done + 1 ? 1 : 0), ("done", at <= done ? 1 : 0));
            // The guide ends when it offers task13. Twelve tasks need at most twelve steps, so a
            // guide that repeats a task fails here instead of looping forever.
            for (var step = 0; ; step++)
            {
                game.tk.refreshGuideInfo();
                var next = game.getAvaiableGuideTask();
                if (next == "task13") break;
                Assert.True(step < 12, $"after {done} old tasks the guide stays at {next}");
                var target = game.getQuestInfo(next).Text("targetObj");
                // Does what the task asks for: raises the palace, finishes a task that isn't about
                // a building directly, or builds one more of the building.
                if (target == "palaceLv") db["buildings"]["palaceLv"].IncNumber(1);
                else if (!target.EndsWith("Lv")) game.finishTask(next);
                else
                {
                    // The target campLv becomes camp, and the count campNr grows, since the guide
                    // asks for a number of buildings.
                    var type = target[..^2];
                    db["buildings"][type + "Nr"].IncNumber(1);
                    // For a camp and a palace of level 2, this reads Buildings.Palace.lv2.maxCamp.
                    var room = db.Int("Buildings", "Palace", "lv" + db.Int("buildings", "palaceLv"), "max" + char.ToUpperInvariant(type[0]) + type[1..]);
                    Assert.True(db.Int("buildings", type + "Nr") <= room, $"after {done} old tasks, {next} asks for a building that the palace doesn't allow");
                }
            }
            Assert.True(game.isQuestFinished("task12"));
        }
    }

    [Fact]
    public void A_finished_quest_is_paid_once_and_is_at_the_top_of_the_list()
    {
        db["tasks"]["task1"].Set(("assigned", 1), ("done", 1));
        foreach (var key in new[] { "task100", "task101", "task102" }) db["tasks"][key].SetField("assigned", 1);
        // Although task102 is assigned as well, the list leaves it out. The finished task1 comes
        // first.
        Assert.Equal(["task1", "task100", "task101"], game.getAvaiableQuests().Where(key => key is "task1" || key.StartsWith("task10")));

        client.Click("mainUI/btnMission/(Button)");
        Assert.Equal(game.lng.getText("task1Name"), client.Text("missionUI/questList/questTitle"));
        var (gems, prestige) = (db.Long("playerInfo", "gem"), db.Long("playerInfo", "prestige"));
        // The point is kept because the first click may remove or move the button. The second
        // click must not be paid, and neither must the direct call after it.
        var press = client.Find("missionUI/questList/claimButton").ScreenPoint();
        client.Click(press);
        client.Click(press);
        game.tk.getReward("task1");
        Assert.Equal((gems + 2, prestige + 20, 1), (db.Long("playerInfo", "gem"), db.Long("playerInfo", "prestige"), db.Int("tasks", "task1", "rewarded")));

        foreach (var key in new[] { "task100", "task101" }) db["tasks"][key].SetField("done", 1);
        // The screen opens with the finished quests, whatever tab was open last.
        client.Click("missionUI/rankTab");
        client.UI.unsetPopupUI();
        client.UI.setPopupUI(client.UI.missionUI, "");
        client.Click("missionUI/claimAllButton");
        // Of the 8 gems, 2 came from task1. The other two quests add 6, and the toast has to name
        // that sum. Other toasts may come first, so the test waits for it.
        Assert.Equal((gems + 8, false), (db.Long("playerInfo", "gem"), client.Shows("missionUI/claimAllButton")));
        client.Until(() => client.UI.toastMsg.currentToast.Contains("+6 " + game.lng.getText("Gem")), 10);
    }

    [Fact]
    public void A_quest_that_a_release_has_removed_doesnt_keep_others_from_being_paid()
    {
        // The player's progress still has task1 as finished after its definition is gone. The loop
        // over the rewards has to pass over it and go on to task100.
        foreach (var key in new[] { "task1", "task100" }) db["tasks"][key].Set(("assigned", 1), ("done", 1));
        db["Tasks"].RemoveField("task1");
        Assert.DoesNotContain("task1", game.getAvaiableQuests());
        game.tk.getAllRewards();
        Assert.Equal((0, 1), (db.Int("tasks", "task1", "rewarded"), db.Int("tasks", "task100", "rewarded")));
    }

    [Fact]
    public void A_quest_completed_by_opening_a_screen_puts_a_mark_on_the_quest_button()
    {
        client.UI.ctlNoticeSystem.taskChecked();
        game.finishTask("task3");
        client.Advance(0.1);
        Assert.True(client.Shows("mainUI/taskNoticeObj"));

        // A quest that is completed while the player looks at the list is added to it, and needs no mark.
        client.UI.setPopupUI(client.UI.missionUI, "");
        client.Advance(0.1);
        game.finishTask("task5");
        // The order matters: the quest ends while the screen is open, the list is filled again
        // with it, and only then does the screen close.
        client.UI.ctlMissionUI.fillQuestList();
        client.UI.unsetPopupUI();
        client.Advance(0.1);
        Assert.False(client.Shows("mainUI/taskNoticeObj"));
    }

    [Fact]
    public void The_guides_task_to_build_a_second_camp_counts_camps_and_not_their_levels()
    {
        // If the level were counted, the task would already be complete.
        db["buildings"].Set(("campNr", 1), ("campLv", 2));
        game.tk.checkTasks();
        Assert.Equal((1, 2), (new QuestTerms(game, "task12").reached, new QuestTerms(game, "task12").wanted));
    }

    [Fact]
    public void A_quest_of_the_brotherhood_or_the_council_isnt_listed_if_the_game_lacks_its_screen()
    {
        string[] waiting = ["task602", "task901"];
        foreach (var key in waiting) db["tasks"][key].SetField("assigned", 1);
        (client.UI.donationUI, client.UI.councilUI) = (null, null);
        // Whether a quest is listed depends on the field of its screen: null hides it, and any
        // object there shows it again.
        Assert.DoesNotContain(game.getAvaiableQuests(), waiting.Contains);
        (client.UI.donationUI, client.UI.councilUI) = (client.UI.infoPopup, client.UI.infoPopup);
        Assert.Equal(waiting, game.getAvaiableQuests().Where(waiting.Contains));
    }

    [Fact]
    public void Only_quests_that_can_be_done_now_are_suggested_and_each_leads_to_the_right_place()
    {
        // Clears the whole table so that only the four quests assigned below can be suggested. An
        // empty text means that there is no suggestion.
        foreach (var task in db["tasks"].list) task.Set(("assigned", 0), ("done", 0));
        // The player has been to battle before.
        db["tasks"]["task3"].SetField("done", 1);
        foreach (var key in new[] { "task106", "task201", "task310", "task701" }) db["tasks"][key].SetField("assigned", 1);
        Assert.Equal("", game.getAvaiableQuestsNotice());

        // Prestige and material were all that the palace's next level lacked, so its quest is now
        // suggested.
        db["playerInfo"].SetField("prestigeLv", 99);
        db["playerInfo"]["material"].Set(("curPoints", 90_000), ("maxPoints", 90_000));
        Assert.Equal("task106", game.getAvaiableQuestsNotice());
        client.UI.leadTo("task106");
        client.Advance(0.1);
        Assert.Equal((true, "Palace"), (client.Shows("buildingUpgradeUI"), client.UI.getActiveBuildingType()));
        client.UI.unsetPopupUI();
        // The time is in milliseconds, so the palace is under construction for a minute. That
        // keeps task106 out of the suggestions for the rest of the test.
        game.bestBuilding("Palace").Set(("upgrading", true), ("upgradeUntil", game.d.serverTime + 60_000));
        Assert.Equal("", game.getAvaiableQuestsNotice());
        // A level that is already being built isn't offered again.
        client.UI.leadTo("task106");
        client.Advance(0.1);
        Assert.Equal((false, true), (client.Shows("buildingUpgradeUI"), client.Shows("buildingPopupButtons/buttonFinishNow")));
        client.UI.unsetPopupButtons(true);

        // A battle needs both soldiers and stamina. Taking away the stamina withdraws the
        // suggestion.
        db["units"]["lightInfantry"].Set(("own", 5), ("unitPhase", 1));
        Assert.Equal("task310", game.getAvaiableQuestsNotice());
        db["playerInfo"]["pvpData"].SetField("currentStamina", 0);
        Assert.Equal("", game.getAvaiableQuestsNotice());
        db["units"]["lightInfantry"].SetField("own", 0);

        game.FindScrolls();
        foreach (var resource in new[] { "money", "timeSand" }) db["playerInfo"][resource].Set(("curPoints", 50_000), ("maxPoints", 90_000));
        db["scrolls"]["scroll18"].SetField("lv1Count", 50);
        Assert.Equal("task701", game.getAvaiableQuestsNotice());
        client.UI.leadTo("task701");
        client.Advance(0.1);
        // The quest leads not just to the inventory but to the right soldiers, with the scroll
        // already selected and ready to use.
        Assert.Equal(("lightInfantry", "scroll18", true), (client.UI.ctlInventoryUI.unitType, client.UI.ctlInventoryUI.activeItemIndex, client.Shows("inventoryUI/activateButton")));
    }

    /// <summary>A newcomer would lose it, and wouldn't know why.</summary>
    [Fact]
    public void A_historic_battle_isnt_suggested_while_the_camps_are_less_than_half_full()
    {
        foreach (var task in db["tasks"].list) task.Set(("assigned", 0), ("done", 0));
        // The player has been to battle before.
        db["tasks"]["task3"].SetField("done", 1);
        db["tasks"]["task300"].SetField("assigned", 1);
        db["units"]["lightInfantry"].Set(("own", 80), ("unitPhase", 1));
        db["playerInfo"].Set(("maxPopulation", 310), ("currentPopulation", 80));
        Assert.Equal("", game.getAvaiableQuestsNotice());
        // 80 of 310 is about a quarter. 80 of 160 is exactly half, which is enough.
        db["playerInfo"].SetField("maxPopulation", 160);
        Assert.Equal("task300", game.getAvaiableQuestsNotice());
    }

    [Fact]
    public void The_list_of_the_days_tasks_opens_at_a_reward_that_can_be_claimed()
    {
        // The first palace that allows a spy house.
        db["buildings"].SetField("palaceLv", 3);
        game.setDailyTaskNumber("task14", 99);
        client.UI.setPopupUI(client.UI.dailyTaskUI, "");
        client.Advance(0.3);
        var last = client.UI.dailyTaskUI.Get<CtlDailyTaskUI>().dailyTaskList.Find(task => task.taskID == "task14");
        // The click goes to the button's place on the screen without any scrolling before it, so
        // it works only if the list has opened there.
        client.Click(last.Object.GetInChildren<CtlDailyTaskContent>().claimButton.ScreenPoint());
        Assert.True(db["playerInfo"]["dailyTask"]["task14"].Flag("rewarded"));
    }

    [Fact]
    public void If_a_task_of_the_day_cant_be_done_the_player_reads_why()
    {
        // An obstacle is the key of a text that gives the reason, and null means that the task can
        // be done. One attack that can be avenged is enough to remove this one.
        Assert.Equal("NobodyToAvenge", obstacle("task19"));
        db["battles"]["defenseReports"].Add(new XSONObject("""{"urid":"a","mode":"normal","canRevenge":true}"""));
        Assert.Null(obstacle("task19"));

        game.arenaMatchData = new XSONObject("""{"arenaRank":2}""");
        Assert.Null(obstacle("task5"));
        // The first in the arena has nobody above him to fight, while the second has one.
        game.arenaMatchData.SetField("arenaRank", 1);
        Assert.Equal("NobodyAbove", obstacle("task5"));

        // Brings each scroll that has a power to 100, where nothing is left to improve. A single
        // scroll at 94 makes the task possible again.
        foreach (var scroll in db["scrolls"].list.Concat(db["compoundScrolls"].list).Where(static scroll => scroll.HasField("power"))) scroll.SetField("power", 100);
        Assert.Equal("ScrollsMastered", obstacle("task2"));
        db["scrolls"]["scroll18"].SetField("power", 94);
        Assert.Null(obstacle("task2"));
        db["scrolls"]["scroll18"].SetField("power", 100);
        // No scroll can be improved now, but with a progress of 3 the task no longer needs one, so
        // there is no obstacle.
        game.setDailyTaskNumber("task2", 3);
        Assert.Null(obstacle("task2"));

        string obstacle(string taskID) => new DailyTaskTerms(game, taskID).obstacle;
    }

    [Fact]
    public void The_days_chests_open_together_and_everything_in_them_is_shown()
    {
        // Nineteen tasks without five leave fourteen. One claim has to pay all of them.
        string[] done = [.. Enumerable.Range(1, 19).Select(static number => "task" + number).Except(["task8", "task9", "task10", "task11", "task15"])];
        db["buildings"].SetField("palaceLv", 9);
        game.random = new Random(1);
        foreach (var task in done) game.setDailyTaskNumber(task, 100);
        client.UI.setPopupUI(client.UI.dailyTaskUI, "");
        client.Advance(0.3);
        client.UI.dailyTaskUI.Get<CtlDailyTaskUI>().claimableTask.claimRewards();
        client.Advance(1);
        Assert.All(done, task => Assert.True(db["playerInfo"]["dailyTask"][task].Flag("rewarded")));
        Assert.False(client.Shows("rewardUI/nextButton"));
        var seen = client.UI.ctlRewardUI.rewardItemList.Where(static item => item.Object.Active).ToList();
        // Rewards with the same index, slot and quality count as one kind and share a card, so
        // there must be as many visible cards as kinds.
        var kinds = game.dailyRewards.list.Select(static reward => reward.Text("index") + reward.Text("slotID") + reward.Text("slotQuality")).Distinct().Count();
        // The lower bound keeps the test meaningful: the window has to cope with at least 50 cards
        // at once.
        Assert.InRange(kinds, 50, 100);
        Assert.Equal(kinds, seen.Count);
        Assert.All(seen, static item => Assert.NotEqual("", item.rewardNrText.Value));
    }

    [Theory]
    [InlineData("task2", "inventoryUI")]
    [InlineData("task9", "donationUI")]
    [InlineData("task10", "broBarrackUI")]
    [InlineData("task11", "broInfoUI/broChatUI")]
    [InlineData("task12", "chatUI")]
    [InlineData("task13", "councilUI")]
    [InlineData("task14", "buildingPopupButtons/buttonTrainSpy")]
    [InlineData("task15", "shopEntranceUI/shieldShopUI")]
    [InlineData("task19", "messageUI/defensePage")]
    public void Pressing_a_task_of_the_day_opens_the_screen_for_it(string task, string place)
    {
        // Heartbeats are off: the server doesn't know the player's brotherhood, so its reply would remove him from it.
        game.heartbeatInterval = float.MaxValue;
        client.LoadCity();
        db["brotherhood"].SetField("wantedList", XSONObject.arr);
        db["playerInfo"]["vip"].SetField("currentPoints", 100_000);
        client.UI.setPopupUI(client.UI.dailyTaskUI, "");
        client.Advance(0.3);
        // Calls the row's press directly, so the row doesn't have to be in view.
        client.UI.dailyTaskUI.Get<CtlDailyTaskUI>().dailyTaskList.Find(row => row.taskID == task).Object.GetInChildren<CtlDailyTaskContent>().press();
        client.Advance(0.1);
        Assert.True(client.Shows(place));
    }

    /// <summary>A player needs barracks to attack others, and a foreign ministry to join a brotherhood.</summary>
    [Theory, InlineData("task3", "Barrack"), InlineData("task8", "ForeignMinistry")]
    public void Pressing_a_task_of_the_day_shows_the_building_that_the_player_still_needs_for_it(string id, string building)
    {
        db["buildings"].SetField("barrackLv", 0);
        client.UI.setPopupUI(client.UI.dailyTaskUI, "");
        client.Advance(0.3);
        var task = client.UI.dailyTaskUI.Get<CtlDailyTaskUI>().dailyTaskList.Find(row => row.taskID == id);
        // A click needs a point on the screen, so the list is scrolled to the row first, and the
        // time after it lets the row arrive there.
        task.Object.GetInParents<ScrollView>().ScrollTo(task.Object);
        client.Advance(0.1);
        client.Click(task.lockCover.ScreenPoint());
        client.Advance(0.1);
        Assert.Equal("info", client.Find($"shopBuildingUI/{building}/btnBuild").Get<Animator>().State);
    }

    [Fact]
    public void A_quest_for_members_leads_a_player_who_has_left_his_brotherhood_to_the_others()
    {
        client.UI.leadTo("task602");
        client.Advance(0.1);
        Assert.True(client.Shows("broInitUI"));
    }

    [Fact]
    public void A_player_without_soldiers_who_presses_a_quest_for_a_battle_can_train_some_at_once()
    {
        client.LoadCity();
        // The broArmy is emptied along with the other units, since any soldiers left could be sent
        // to battle.
        foreach (var type in Names.Units.Append("broArmy")) db["units"][type].SetField("own", 0);
        client.UI.leadToTask("battle");
        client.Advance(0.1);
        Assert.True(client.Shows("barrackTrainUI"));
    }

    [Fact]
    public void Checking_all_quests_leaves_no_garbage_if_nothing_has_changed()
    {
        var playing = game;
        // These checks settle the quests first, so the measured one finds nothing to open or
        // complete.
        playing.tk.checkTasks();
        playing.tk.checkTasks();
        // Not a single byte is allowed here, neither for the check nor for the question whether a
        // daily gain is ready.
        Assert.Equal(0, Garbage.Of(() =>
        {
            playing.tk.checkTasks();
            playing.isDailyGainReady();
        }));
    }
}
