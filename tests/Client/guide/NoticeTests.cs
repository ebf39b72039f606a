/*
 * Plays the guide in a running client and checks where a notice points, when it hides and when it
 * counts as finished. Most tests call startNotice with a key, let the client's clock run with
 * Advance or Until, and then read the bubble on screen and the player's flag, which is named after
 * the key plus "Finished". The clock has to run after a change, because notices react in later
 * frames and not inside the call. For the test of the targets, Open brings up the right screen,
 * OpenMap does so for the battle map, PlaceOf picks the location there, and Thing names the object
 * that should be framed.
 */
using System.Numerics;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Where the guide's notices point, and when they are finished.</summary>
public sealed class NoticeTests : PlayedGame
{
    /// <summary>
    /// Looked up anew at each use, so no test holds on to a controller from before LoadCity.
    /// </summary>
    private CtlNoticeUI notices => client.UI.ctlNoticeUI;

    /// <summary>
    /// The notice is started during the battle and must wait, not get lost. The two clicks hit the
    /// same spot: the first only confirms the notice, and the second reaches the building shop
    /// underneath.
    /// </summary>
    [Fact]
    public void A_press_anywhere_confirms_the_guides_farewell_which_never_interrupts_a_battle()
    {
        // Server time is in milliseconds, so the battle lasts five more seconds and the check
        // after one second falls inside it.
        db["battles"].Set(("matchBattling", true), ("matchBattlingUntil", game.d.serverTime + 5000));
        notices.startNotice("n24");
        client.Advance(1);
        Assert.False(client.Shows("noticeUI/n24/bubble"));
        client.Until(() => client.Shows("noticeUI/n24/bubble"), 20);
        client.Click(new Vector2(700, 260));
        client.Advance(0.3);
        // The shop must still be closed here, which proves that the confirming click wasn't also
        // passed on to what lies below.
        Assert.Equal((true, false), (player.Flag("notice", "n24Finished"), client.Shows("shopBuildingUI")));
        client.Click(new Vector2(700, 260));
        Assert.True(client.Shows("shopBuildingUI"));
    }

    /// <summary>
    /// Being hidden and being finished are different states. The palace's buttons only hide n23, so
    /// it returns when they close, while opening the daily tasks, which it points at, sets its
    /// flag.
    /// </summary>
    [Fact]
    public void A_notice_about_the_main_display_never_covers_a_buildings_buttons_and_is_finished_when_the_player_follows_it()
    {
        // With the guide's tasks assigned and done, none of them is left open to compete with n23.
        foreach (var key in Quorvel.Client.Task.Guide) db["tasks"][key].Set(("assigned", 1), ("done", 1));
        notices.startNotice("n23");
        client.Advance(0.5);
        Assert.True(client.Shows("noticeUI/n23/bubble"));
        client.UI.setPopupButtons(client.UI.palaceObj.Get<Building>().buildingID);
        client.Advance(0.3);
        Assert.False(client.Shows("noticeUI/n23/bubble"));
        client.UI.unsetPopupButtons(true);
        client.Advance(0.3);
        Assert.True(client.Shows("noticeUI/n23/bubble"));
        client.Click("mainUI/dailyButton");
        client.Advance(0.3);
        Assert.True(client.Shows("dailyTaskUI") && player.Flag("notice", "n23Finished"));
    }

    /// <summary>Many players never press "Got it".</summary>
    [Fact]
    public void A_notice_that_only_explains_something_is_finished_once_there_has_been_time_to_read_it()
    {
        // Two activations follow below, so the player gets three copies of the scroll and nine of
        // each part. With fewer, the second press could fail for lack of stock.
        client.LoadCity();
        game.addScroll(new XSONObject("""["scroll18","scroll18","scroll18"]"""));
        foreach (var part in db["items"].keys) db["items"][part].SetField("count", 9);
        client.UI.setPopupUI(client.UI.inventoryUI, "");
        client.Until(() => !client.UI.ctlMoment.Object.Active, 10);

        // A notice that was hardly seen comes back. As soon as the scroll is activated, the notice is no longer needed.
        ChooseFirst();
        // This click takes the bubble away soon after it appeared. The next call of ChooseFirst
        // proves that n33 wasn't finished by that, since it has to show again.
        client.Click(new Vector2(700, 638));
        client.Advance(0.3);
        Assert.False(notices.activeUI.bubble.ActiveInScene);
        ChooseFirst();
        client.Click("inventoryUI/activateButton");
        client.Advance(0.3);
        Assert.Equal((true, true), (notices.shows("n33b"), player.Flag("notice", "n33Finished")));
        // The scroll can't be activated again while its activation runs, so the second press has
        // to wait for the end. That press is what finishes n33b.
        client.Until(() => !game.isScrollActivating("scroll", "scroll18"), 20);
        client.Click("inventoryUI/activateButton");
        client.Advance(0.3);
        Assert.Equal((false, true), (notices.shows("n33b"), player.Flag("notice", "n33bFinished")));

        // A notice that was shown for long enough counts as read.
        client.UI.setPopupUI(client.UI.kingUI, "");
        notices.startNotice("n35");
        // Closing the window before isRead is set would test the opposite case, a notice that was
        // hardly seen.
        client.Until(() => notices.activeUI.isRead, 20);
        client.UI.unsetPopupUI();
        client.Advance(0.3);
        Assert.True(player.Flag("notice", "n35Finished"));

        // Chooses the scroll and requires n33 with a visible bubble, so each call is also a check
        // that the notice isn't finished yet.
        void ChooseFirst()
        {
            client.ChooseScroll("scroll18");
            client.Advance(0.3);
            Assert.True(notices.shows("n33") && notices.activeUI.bubble.ActiveInScene);
        }
    }

    /// <summary>
    /// Covers two rules with two notices: n40a picks the chest with the smallest openTime, and n12
    /// goes away when a window opens over its target.
    /// </summary>
    [Fact]
    public void The_guide_points_at_the_chest_that_opens_soonest_and_never_at_anything_behind_a_window()
    {
        // The sooner chest is in the second slot, 300 against 10800, so a notice that simply took
        // the first slot would fail.
        player["king"]["chest"].Set(("unlockedSlot", 3), ("slotData", new XSONObject("""[{"type":"matchChest","openTime":10800},{"type":"matchChest","openTime":300}]""")));
        client.UI.setPopupUI(client.UI.kingChestUI, "");
        notices.startNotice("n40a");
        client.Advance(0.5);
        Assert.Equal(client.Find("kingChestUI").Get<CtlKingChestUI>().slotItemList[1].Object, notices.activeUI.target);
        // Preparing the other chest, in slot 0, is enough to make n40a go away, although the chest
        // it pointed at is untouched.
        game.prepareChest(0);
        client.Advance(0.1);
        Assert.False(notices.shows("n40a"));

        db["tasks"]["task1"].Set(("assigned", 1), ("done", 1));
        client.UI.setPopupUI(client.UI.missionUI, "");
        // Cleared before the start, so that the result doesn't depend on whether n12 was finished
        // earlier in the game.
        player["notice"].SetField("n12Finished", false);
        notices.startNotice("n12");
        client.Advance(0.5);
        Assert.True(notices.shows("n12"));
        client.Find("missionInfoUI").Active = true;
        client.Advance(0.5);
        Assert.False(notices.shows("n12"));
    }

    /// <summary>
    /// Nothing here calls startNotice: n43 has to appear by itself once a chest is ready. Two equal
    /// chests are needed, so that one is still ready after the first was opened.
    /// </summary>
    [Fact]
    public void The_guide_points_out_the_players_first_ready_chest_but_none_after_it()
    {
        foreach (var key in Quorvel.Client.Task.Guide) db["tasks"][key].Set(("assigned", 1), ("done", 1));
        // Marks the guide's farewell as done, so that it can't appear in place of n43.
        player["notice"].SetField("n24Finished", true);
        var chest = """{"type":"matchChest","openTime":300,"canActivate":true}""";
        player["king"]["chest"].Set(("unlockedSlot", 3), ("slotData", new XSONObject($"[{chest},{chest}]")));
        client.Until(() => notices.shows("n43"), 20);
        client.Click("mainUI/chestButton");
        client.Advance(0.5);
        client.Click("kingChestUI/slotList/(Button)");
        client.Until(() => client.Shows("rewardUI"), 2);
        client.UI.rewardUI.Active = false;
        client.UI.unsetPopupUI();
        client.Advance(15);
        // The first value makes the second meaningful: getReadyChest still finds a chest, so n43
        // stays away although there is something it could point at.
        Assert.Equal((true, false), (game.getReadyChest() >= 0, notices.shows("n43")));
    }

    /// <summary>
    /// The notice must be visible before the war ends, otherwise its absence afterwards would prove
    /// nothing. OpenMap comes first because it opens the arena whose end is changed below.
    /// </summary>
    [Fact]
    public void The_guide_sends_no_soldiers_into_a_war_that_is_over()
    {
        client.LoadCity();
        var notice = notices.noticeUIs.Single(static notice => notice.Object.Name == "n41");
        OpenMap(notice);
        player["notice"].SetField("n41Finished", false);
        notices.startNotice("n41");
        client.Until(() => notice.bubble.ActiveInScene, 20);
        // One millisecond in the past is enough for the war to count as over.
        game.activeArena["ctl"].SetField("until", game.d.serverTime - 1);
        client.Advance(0.3);
        Assert.False(notice.bubble.ActiveInScene);
    }

    /// <summary>The city has everything that a notice may be about. Before each notice, the test opens the screen that the notice points at.</summary>
    [Theory]
    [InlineData(960, 640)]
    [InlineData(1024, 768)]
    [InlineData(2560, 1080)]
    public void Each_notice_points_at_its_target(int width, int height)
    {
        client.Stage.View.Resize(width, height);
        client.LoadCity();
        game.MeetOpponents();
        game.FightBattles();
        player["material"].Set(("curPoints", 9_000_000), ("maxPoints", 9_000_000));
        player.SetField("prestige", 9_000_000);
        player["vip"].SetField("currentPoints", 90_000);
        // The VIP points were just changed directly, so the cached level is reset and can't keep
        // its old value.
        game.cacheVIPLv = -1;
        db["tasks"]["task13"].SetField("assigned", 1);
        db["tasks"]["task1"].Set(("assigned", 1), ("done", 1));
        // Collects the failures, so that one run names every notice that is wrong at this view
        // size.
        var wrong = new List<string>();
        foreach (var notice in notices.noticeUIs)
        {
            var key = notice.Object.Name;
            // The screen has to be open before the notice starts, because a notice isn't shown
            // while its target is out of reach.
            Open(notice);
            player["notice"].SetField(key + "Finished", false);
            notices.startNotice(key);
            // The sample city has a lot to celebrate, and notices wait until that is over.
            client.Until(() => !client.UI.ctlMoment.Object.Active, 10);
            client.Advance(0.3);
            var thing = Thing(notice);
            // The order matters: each check relies on the ones before it, and only the first
            // failure is reported. A notice without a target is done after the check that it is
            // shown. The others need a frame whose centre is within 1 of the target's and which
            // covers it, and a visible hand within 30, except for CtlNotice7B.
            if (!notice.Object.Active) wrong.Add(key + " isn't shown");
            else if (thing is null) continue;
            else if (!notice.frame.ActiveInScene) wrong.Add($"{key} has no frame around {thing.Path}: {thing.OutOfReach}");
            else if (Vector2.Distance(notice.btnArea.ScreenPoint(), thing.ScreenPoint()) > 1) wrong.Add($"{key} points next to {thing.Path}, not at it");
            else if (!notice.frame.Covers(thing.ScreenPoint())) wrong.Add($"{key} frames something other than {thing.Path}");
            else if (notice is not CtlNotice7B && notice.hand.ActiveInScene && Vector2.Distance(notice.hand.ScreenPoint(), thing.ScreenPoint()) > 30) wrong.Add($"{key} has its hand too far from {thing.Path}");
            if (!Within(notice.hand) || !Within(notice.bubble)) wrong.Add(key + " is partly outside the view");
        }
        Assert.True(wrong.Count == 0, string.Join('\n', wrong));

        // A hidden part counts as inside. A visible one may stick out by up to 8 on each side: in
        // a view 960 wide, a right edge at 968 passes and one at 969 fails.
        bool Within(SceneObject part) => !part.ActiveInScene || part.ScreenPoint(0, 0) is { X: >= -8, Y: >= -8 } && part.ScreenPoint(1, 1) is var high && high.X <= client.Stage.View.Width + 8 && high.Y <= client.Stage.View.Height + 8;
    }

    /// <summary>
    /// States the expected target separately from the frame that is being checked. Notices with a
    /// type of their own are matched first; for the rest, the last path in targets counts, and an
    /// empty list gives null.
    /// </summary>
    private SceneObject Thing(NoticePointer notice) => notice switch
    {
        CtlNotice7 => client.UI.barrackObj,
        CtlNotice20 => client.UI.palaceObj,
        CtlNoticeBuildConfim => client.Find("temp/TempYes"),
        CtlNotice7B => client.Find("barrackTrainUI/lightInfantryRow/sliderItem"),
        NoticeOfChest => client.Find("kingChestUI/slotList/(Button)"),
        NoticeOnMap => client.UI.rtsMap.getLocation(PlaceOf(notice)),
        _ => notice.targets.Length == 0 ? null : client.Find(notice.targets[^1]),
    };

    /// <summary>The place on the battle map that a notice is about: a rally point, or a city that nobody holds.</summary>
    private string PlaceOf(NoticePointer notice) => notice.Object.Name.StartsWith("n41") ? "rallywest"
        : game.activeArena["cities"].keys.First(id => !UIEngine.isRallyPoint(id) && client.UI.rtsMap.getCity(id).Text("ownerInfo", "uuid") == "");

    /// <summary>
    /// Entering the map is slow and happens only if it isn't in the scene yet; later calls just
    /// move to another place. PlaceOf throws if no city is free.
    /// </summary>
    private void OpenMap(NoticePointer notice)
    {
        var map = client.UI.rtsMap;
        if (!map.Object.ActiveInScene)
        {
            game.OpenArena();
            client.UI.Run(client.UI.enterRTSUI(SampleArena.Id));
            client.Until(() => client.UI.RTSUI.ActiveInScene && !client.UI.waiting, 5);
        }
        // openCityMenuUI takes no argument, so the location must be set before the menu opens.
        map.activeLocationID = PlaceOf(notice);
        var place = map.getLocation(map.activeLocationID).LocalPosition;
        map.zoom.lookAt(new Vector2(place.X, place.Y), 500);
        // A NoticeOnMap points at the place itself, which the menu could cover. Other notices that
        // come here have their target inside the menu.
        if (notice is NoticeOnMap) map.cityMenusUI.Active = false;
        else map.openCityMenuUI();
        client.Advance(0.3);
    }

    /// <summary>
    /// Starts by closing whatever the previous notice left open, so the order of the notices
    /// doesn't matter.
    /// </summary>
    private void Open(NoticePointer notice)
    {
        client.UI.cancelPlacing();
        client.UI.unsetPopupUI();
        client.UI.unsetPopupButtons(true);
        // The first part of the last path is the screen: "inventoryUI/activateButton" gives
        // "inventoryUI". An empty result, like "mainUI", means that nothing has to be opened.
        var screen = notice is CtlNotice7B ? "barrackTrainUI" : notice is NoticeOfChest ? "kingChestUI" : notice.targets.Length == 0 ? "" : notice.targets[^1].Split('/')[0];
        if (notice is NoticeOnMap || screen == "cityMenusUI")
        {
            OpenMap(notice);
            return;
        }
        if (notice is CtlNoticeBuildConfim)
        {
            // Stands in for a long press on the palace, which brings up the confirmation that
            // Thing looks for at temp/TempYes.
            client.UI.palaceObj.Get<CtlBuildingAnimation>().keptdowntime = 99;
            client.UI.palaceObj.Get<CtlBuildingAnimation>().checkMove();
        }
        else if (screen == "buildingPopupButtons")
        {
            client.UI.activeBuildingObj = notice.targets[0].EndsWith("Train") ? client.UI.barrackObj : client.UI.palaceObj;
            client.UI.setPopupButtons(client.UI.activeBuildingObj.Get<Building>().buildingID);
        }
        else if (screen == "attackReportUI") client.UI.openAttackReport(game.getAttackReportByIndex(0).Text("urid"));
        else if (screen is not ("" or "mainUI")) client.UI.setPopupUI(client.Find(screen), screen == "buildingUpgradeUI" ? "1" : "");
        if (screen == "messageUI") client.Find("messageUI/attackTab").Get<CtlMutexElement>().OnPointerDown(null);
        if (screen == "inventoryUI" && notice.Object.Name.StartsWith("n33"))
        {
            game.FindScrolls();
            // n33 needs a scroll that can still be activated, n33b one whose activation runs, here
            // for ten more minutes. Both values are written each time, so neither notice inherits
            // the other's state.
            db["scrolls"]["scroll18"].Set(("activating", notice.Object.Name == "n33b"), ("activatingUntil", game.d.serverTime + 600_000));
            game.Choose("lightInfantry", "scroll18");
        }
        client.Advance(0.3);
    }
}
