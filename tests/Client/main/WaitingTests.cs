/*
 * Plays a city through the test client and checks when news is announced, which buttons carry a
 * mark, and which mark is red. The tests that play end the tutorial first, change the database or
 * call the game, and then advance the client, since the interface reacts only as time passes.
 * IsMarked looks for a visible mark on one button, Calling collects the buttons whose visible mark
 * has the red picture, and Visit opens and closes a window as a player would. The last test checks
 * the configured lines themselves. The client, the game and its data come from PlayedGame and are
 * shared by the steps of a test, so their order matters.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public sealed class WaitingTests : PlayedGame
{
    /// <summary>
    /// A button without a mark object gives false, just like one whose mark is hidden.
    /// ActiveInScene also takes the parents into account, so a mark inside a closed window doesn't
    /// count; open the window before expecting one there.
    /// </summary>
    private bool IsMarked(string way) => client.Find(way).Child("waitingMark") is { ActiveInScene: true };

    /// <summary>The marks on the buttons survive a restart.</summary>
    [Fact]
    public void A_newly_unlocked_feature_is_celebrated_and_stays_marked_until_the_player_has_seen_it()
    {
        player.SetField("tutorialFinished", true);
        client.UI.finishTutorial();
        client.Advance(1);
        // Records that neither button is marked beforehand, so the marks found later must come
        // from the new palace level.
        Assert.Equal((false, false), (IsMarked("mainUI/battleButtonInner"), IsMarked("mainUI/btnMajesty/(Button)")));

        // While a window is open, nothing is announced, because nobody would see it.
        client.UI.setPopupUI(client.UI.battleEntranceUI, "");
        client.Advance(0.5);
        Assert.True(client.Shows("battleEntranceUI/arenaTile/lockCover"));
        db["buildings"].SetField("palaceLv", 3);
        client.ExpectOpen("arena", "kingship");
        game.checkKingSlotUnlock();
        client.Advance(1);
        // The cover is gone although the window is open, so the feature itself unlocks at once.
        // Only the mark and the announcement wait.
        Assert.False(client.Shows("battleEntranceUI/arenaTile/lockCover") || IsMarked("mainUI/battleButtonInner"));
        client.UI.unsetPopupUI();
        // The question whether to quit must be answered first, too.
        client.Click("mainUI/quitButton");
        client.Advance(1);
        // The window is closed by now, so it is the open question alone that keeps the queue
        // empty.
        Assert.Empty(client.UI.toastMsg.toastQueue);
        client.Click("quitUI/noButton");
        client.Until(() => client.UI.toastMsg.currentToast.Contains(game.lng.getText("Arena")), 10);
        // Waits for the toasts to run out, so that the marks are checked after the celebration and
        // not during it.
        client.Until(() => !client.UI.toastMsg.isToasting, 20);
        Assert.True(IsMarked("mainUI/battleButtonInner") && IsMarked("mainUI/btnMajesty/(Button)"));

        client.UI.setPopupUI(client.UI.kingUI, "");
        client.Advance(0.5);
        // New slots have opened on two pages, for policies and for equipment. The mark stays until the player has seen both pages.
        client.Click("kingUI/equipmentTab");
        client.Advance(0.5);
        client.UI.unsetPopupUI();
        client.Advance(0.5);
        // Opening kingUI showed one page and the click the other, so this mark is gone. The arena
        // hasn't been visited, so the battle button keeps its mark.
        Assert.Equal((true, false), (IsMarked("mainUI/battleButtonInner"), IsMarked("mainUI/btnMajesty/(Button)")));
        Upload();
        Return();
        client.Advance(1);
        Assert.Equal((true, false), (IsMarked("mainUI/battleButtonInner"), IsMarked("mainUI/btnMajesty/(Button)")));
        // The mark comes back after the restart, but the announcement mustn't be repeated.
        Assert.DoesNotContain(game.lng.getText("Arena"), client.UI.toastMsg.currentToast);
    }

    [Theory, InlineData("vipLvUpUI"), InlineData("warEndUI")]
    public void A_window_with_news_opens_only_after_an_open_question_has_been_answered(string window)
    {
        player.SetField("tutorialFinished", true);
        client.UI.finishTutorial();
        client.Advance(1);
        client.Click("mainUI/quitButton");
        // The two windows have different triggers: VIP points for one, a message together with a
        // signal for the other. Both are set off while the question is already open.
        if (window == "vipLvUpUI") game.incVIPPoints(30);
        else
        {
            // The message goes in before the signal is raised, so the window finds its content
            // when it reacts.
            db["interact"]["messages"].Add(XSONObject.obj.With(("umid", "1"), ("msgType", "RoundEnded"), ("rank", "1"), ("timeStamp", game.d.serverTime)));
            client.UI.warEndSignal = true;
        }
        client.Advance(1);
        Assert.False(client.Shows(window));
        client.Click("quitUI/noButton");
        client.Until(() => client.Shows(window), 10);
    }

    [Fact]
    public void In_a_city_from_a_client_without_marks_nothing_that_is_already_open_counts_as_new()
    {
        player.SetField("tutorialFinished", true);
        client.UI.finishTutorial();
        client.Advance(2);
        db["buildings"].SetField("palaceLv", 9);
        game.checkKingSlotUnlock();
        // Removes the record of what is already open. No frame may run between raising the palace
        // level and this line, or the client could announce the new features in the ordinary way
        // before the record disappears.
        player["notice"].RemoveField("open");
        client.Advance(1);
        Assert.DoesNotContain(client.UI.toastMsg.toastQueue, toast => toast["msg"].str.Contains(game.lng.getText("Arena")));
        // Slots aren't checked, because the VIP level may open more of them during the test.
        Assert.All(new[] { "king", "arena", "expedition" }, name => Assert.Equal(1, player.Int("notice", "open", name)));
    }

    [Fact]
    public void A_missions_reward_is_marked_until_it_is_claimed()
    {
        player.SetField("tutorialFinished", true);
        client.UI.finishTutorial();
        client.Advance(0.5);
        Assert.False(IsMarked("missionUI/missionTab") || IsMarked("mainUI/btnMission/(Button)"));
        // The 4 must match the one passed to claimMissionRewards below, which takes the mark away
        // again.
        game.addMissionPoints(4, 1_000_000);
        client.Advance(0.5);
        Assert.True(IsMarked("mainUI/btnMission/(Button)"));
        client.Click("mainUI/btnMission/(Button)");
        client.Advance(0.5);
        Assert.True(IsMarked("missionUI/missionTab"));
        game.claimMissionRewards(4);
        client.Advance(0.5);
        Assert.False(IsMarked("missionUI/missionTab"));
    }

    [Fact]
    public void A_chest_is_marked_while_there_is_something_to_do_with_it()
    {
        player.SetField("tutorialFinished", true);
        client.UI.finishTutorial();
        player["king"]["chest"].SetField("unlockedSlot", 2);
        game.addChest("matchChest");
        game.addChest("campaignChest");
        client.Advance(0.5);
        Assert.True(IsMarked("mainUI/chestIcon"));
        // One chest is now being opened. The other one still lies there, but can't be started
        // meanwhile, so there is nothing to do and the mark goes.
        game.prepareChest(0);
        client.Advance(0.5);
        Assert.False(IsMarked("mainUI/chestIcon"));
        // A time of 1 is long past, so the chest counts as ready without waiting.
        player["king"]["chest"].SetField("openingChestUntil", 1);
        client.Advance(2);
        Assert.True(IsMarked("mainUI/chestIcon"));
    }

    /// <summary>A red mark calls the player to a button. All other marks are small dots.</summary>
    [Fact]
    public void Only_one_mark_at_a_time_is_red_and_a_newcomer_gets_a_break_after_following_it()
    {
        player.SetField("tutorialFinished", true);
        client.UI.finishTutorial();
        client.Advance(1);
        db["buildings"].SetField("palaceLv", 2);
        client.ExpectOpen("casino", "kingship");
        // Provides more marks than the two unlocked features, so that several compete for the red
        // one.
        client.UI.ctlNoticeSystem.newTaskDone = client.UI.ctlNoticeSystem.newInventoryAdded = true;
        client.Until(() => IsMarked("mainUI/btnMajesty/(Button)") && IsMarked("mainUI/btnCasino/(Button)"), 10);
        client.Advance(1);
        // Marks are visible, but none is red as long as the tasks of the guide are unfinished.
        Assert.Equal([], Calling);

        foreach (var key in Quorvel.Client.Task.Guide) db["tasks"][key].Set(("assigned", 1), ("done", 1), ("rewarded", 1));
        client.Advance(1);
        // Calling reports the parent's name for a way that ends in "(Button)", so
        // "mainUI/btnMajesty/(Button)" appears as "btnMajesty".
        Assert.Equal(["btnMajesty"], Calling);
        Visit(client.UI.kingUI);
        Assert.Equal([], Calling);
        client.Advance(50);
        Assert.Equal([], Calling);
        // Visit has already spent 0.5 s after closing the window. So no mark is red after 50.5 s,
        // but one is after 65.5 s: the break ends somewhere in between.
        client.Advance(15);
        Assert.Equal(["btnMission"], Calling);

        // If the player doesn't follow a red mark, another one turns red after a while.
        client.Advance(125);
        Assert.DoesNotContain("btnMission", Calling);
        Assert.Single(Calling);
        // From this level of the palace on, the next mark turns red as soon as the player has followed one.
        db["buildings"].SetField("palaceLv", 4);
        client.Advance(1);
        var before = Calling;
        // Which mark is red by now isn't fixed, so the window to visit is chosen by its name. Any
        // name but dailyButton is taken for the inventory.
        Visit(before[0] == "dailyButton" ? client.UI.dailyTaskUI : client.UI.inventoryUI);
        Assert.Single(Calling);
    }

    [Fact]
    public void Rewards_that_dont_fit_into_the_store_stay_marked_but_their_mark_isnt_red_until_there_is_space()
    {
        player.SetField("tutorialFinished", true);
        client.UI.finishTutorial();
        foreach (var key in Quorvel.Client.Task.Guide) db["tasks"][key].Set(("assigned", 1), ("done", 1), ("rewarded", 0));
        // Fills the store to its limit, so a reward of time sand finds no room.
        player["timeSand"].SetField("curPoints", player.Long("timeSand", "maxPoints"));
        client.UI.ctlNoticeSystem.newTaskDone = true;
        client.Advance(1);
        Assert.DoesNotContain("btnMission", Calling);
        Visit(client.UI.missionUI);
        Assert.True(client.Shows("mainUI/taskNoticeObj"));

        player["timeSand"].SetField("curPoints", 0);
        player["timeSand"].SetField("maxPoints", 1_000_000);
        // The pattern demands that btnMission is the only red mark. Other marks may have their
        // turn first, hence the long limit.
        client.Until(() => Calling is ["btnMission"], 300);
        Visit(client.UI.missionUI);
        Assert.False(client.Shows("mainUI/taskNoticeObj"));
    }

    /// <summary>The buttons whose marks are red.</summary>
    private string[] Calling => [.. client.Find("mainUI/calls").Children.Select(way => client.Find(way.Get<CallingWay>().way))
        .Where(static way => way.Children.Any(static mark => mark.ActiveInScene && mark.Get<Image>()?.SpriteName == "newsMark")).Select(static way => way.Name == "(Button)" ? way.Parent.Name : way.Name)];

    /// <summary>
    /// Half a second with the window open lets the client notice that its content was seen; half a
    /// second after closing lets the marks of the main screen follow.
    /// </summary>
    private void Visit(SceneObject screen)
    {
        client.UI.setPopupUI(screen, "");
        client.Advance(0.5);
        client.UI.unsetPopupUI();
        client.Advance(0.5);
    }

    /// <summary>Each line must name a text, a picture and buttons that exist.</summary>
    [Fact]
    public void Every_line_of_Waiting_xml_is_valid()
    {
        foreach (var line in client.Find("mainUI/waiting").Children.Select(line => line.Get<MarkedWay>()))
        {
            if (line is Unlock unlock)
            {
                Assert.True(game.lng.mgr.ContainsKey(unlock.title) && client.Stage.Sprites.Get(unlock.sign) is not null, line.Object.Name);
                // If none of its places exists as a screen, the ways of this unlock aren't
                // checked. One existing place is enough to have them checked. An empty list of
                // places also skips the check, because All is true for it.
                if (unlock.place.All(place => client.Stage.Screens.Find(place) is null)) continue;
            }
            Assert.True(line.ways.All(way => client.Stage.Screens.Find(way) is not null), $"{line.Object.Name}: {string.Join(' ', line.ways)}");
        }
    }
}
