/*
 * Checks where the client puts its messages in relation to the top bar, open windows, the start
 * screen, the guide and the chat, and how messages, great moments and the guide take turns. xUnit
 * makes a new instance for each test case, so each one has a client of its own and disposes of it
 * at the end. A test brings the client into some state, posts a message, often through Tell, and
 * compares screen points. Y grows upwards: ScreenPoint(0, 1) lies on an object's upper edge and
 * ScreenPoint(0, 0) on its lower edge.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// Tests of one xUnit collection don't run in parallel with each other, and ToastTests belongs to
/// the same one.
/// </summary>
[Collection(ClientTrees.Name)]
public sealed class ToastPlaceTests : IDisposable
{
    private readonly TestClient client = TestClient.InCity();

    public void Dispose() => client.Dispose();

    [Fact]
    public void A_message_is_below_the_top_bar_or_at_the_lower_edge_of_an_open_window()
    {
        var place = client.Find("toaster/toastPlace");
        Tell("one");
        // Y is counted from the bottom, so the difference is the gap between the top of the view
        // and the message's upper edge.
        Assert.InRange(client.Stage.View.Height - place.ScreenPoint(0, 1).Y, 50, 60);

        client.UI.setPopupUI(client.UI.missionUI, "");
        Tell("two");
        // The lower edge of each part must be above the message's upper edge. It isn't enough that
        // the two differ in height, because they could still overlap.
        foreach (var part in new[] { "title", "tabs", "questList/jumpButton" })
            Assert.True(client.Find("missionUI/" + part).ScreenPoint(0, 0).Y > place.ScreenPoint(0, 1).Y, part + " is hidden");
    }

    [Fact]
    public void A_message_covers_none_of_the_start_screens_choices()
    {
        // All three panels are open together, so that one message can be checked against the
        // choices of each.
        client.UI.startUI.Active = client.Game.startInitUI.Active = client.Game.startAccountsUI.Active = true;
        Tell("one");
        foreach (var choice in new[] { "trialChoice", "loginChoice", "registerChoice", "accountRow5", "newGuest", "otherAccount", "newAccount" })
            Assert.True(client.Find("startUI/" + choice).ScreenPoint(0, 0).Y > client.Find("toaster/toastPlace").ScreenPoint(0, 1).Y, choice + " is hidden");
    }

    /// <summary>What happened while the player was away is often announced while the start screen still covers the city.</summary>
    [Fact]
    public void A_message_that_appears_during_the_log_in_doesnt_cover_the_citys_buttons()
    {
        client.UI.startUI.Active = true;
        Tell("While you were away");
        client.UI.startUI.Active = false;
        client.Advance(0.2);
        // The message must still be the one that began under the start screen. Otherwise the next
        // line would measure a place that no message uses.
        Assert.True(client.UI.toastMsg.isToasting);
        Assert.InRange(client.Stage.View.Height - client.Find("toaster/toastPlace").ScreenPoint(0, 1).Y, 50, 60);
    }

    [Fact]
    public void A_great_moment_is_celebrated_at_the_lower_edge_of_an_open_window()
    {
        client.UI.setPopupUI(client.UI.inventoryUI, "");
        client.UI.celebrate("A great moment", "won3", "success");
        client.Until(() => client.UI.ctlMoment.Object.Active, 20);
        Assert.True(client.Find("moment").ScreenPoint(0, 1).Y < 60);
    }

    /// <summary>The guide may begin to speak while a message is on the screen.</summary>
    [Fact]
    public void No_message_covers_the_guides_words()
    {
        client.Game.d.db["playerInfo"].Set(("tutorialFinished", true), ("createTime", client.Game.d.serverTime), ("notice", XSONObject.obj));
        client.UI.finishTutorial();
        // Waits until no message or sign is left, so that the test's own message is the next one
        // to appear.
        client.Until(() => !client.UI.toastMsg.isToasting && !client.UI.ctlMoment.Object.Active, 20);
        var notice = client.UI.ctlNoticeUI.noticeMap["n24"];
        Tell("one");
        // Puts the bubble at the height of the message, so that the two would collide if neither
        // gave way. The lift is counted from the middle of the view: in a view 600 high, a message
        // at 540 gives 240.
        notice.lift = client.Find("toaster/toastPlace").ScreenPoint().Y - client.Stage.View.Height / 2;
        client.UI.ctlNoticeUI.startNotice("n24");
        client.Advance(0.2);
        Assert.True(notice.bubble.ActiveInScene);
        Assert.False(notice.hides(client.Find("toaster/toastPlace")));
    }

    /// <summary>
    /// Messages usually appear at the lower edge of an open window. In this test the guide speaks there, so the message moves up to the
    /// window's title. It must then hide the whole title, not half of it.
    /// </summary>
    [Fact]
    public void A_message_that_moves_up_to_a_windows_title_covers_all_of_it()
    {
        client.Game.d.db["playerInfo"].Set(("tutorialFinished", true), ("createTime", client.Game.d.serverTime), ("notice", XSONObject.obj));
        client.UI.finishTutorial();
        client.Until(() => client.Game.itemCacheBuilt, 10);
        client.LoadCity();
        client.Game.addScroll(new XSONObject("""["scroll18"]"""));
        client.UI.setPopupUI(client.UI.inventoryUI, "");
        client.Advance(0.3);
        foreach (var part in client.Game.d.db["items"].keys) client.Game.d.db["items"][part].SetField("count", 9);
        client.ChooseScroll("scroll18");
        // Messages from the steps above must be gone first. Otherwise the wait after the click
        // could end with one of them instead of the message that the click causes.
        client.Until(() => !client.UI.toastMsg.isToasting, 20);
        client.Click("inventoryUI/activateButton");
        client.Until(() => client.UI.ctlNoticeUI.shows("n33b") && client.UI.toastMsg.isToasting, 3);
        client.Advance(0.1);
        var (place, title) = (client.Find("toaster/toastPlace"), client.UI.inventoryUI.GetInChildren<Text>());
        // The word "Inventory" proves that the text found is really the title. The heights must be
        // equal, since a message that was only near the title would leave half of it visible.
        Assert.Equal(("Inventory", place.ScreenPoint().Y), (title.Value, title.Object.ScreenPoint().Y));
    }

    /// <summary>A fast player opens the next window while his last success is still being celebrated.</summary>
    [Fact]
    public void A_window_that_opens_under_a_message_can_be_read_at_once()
    {
        var place = client.Find("toaster/toastPlace");
        client.UI.celebrate("A great moment", "btnKing", "success");
        client.Until(() => client.UI.ctlMoment.Object.Active, 20);
        client.UI.setPopupUI(client.UI.missionUI, "");
        client.Advance(0.1);
        // The window removes only the sign of the great moment. Its words stay, and the next line
        // checks that they have moved below the title.
        Assert.Equal(("A great moment", false), (client.UI.toastMsg.currentToast, client.UI.ctlMoment.Object.Active));
        Assert.True(client.Find("missionUI/title").ScreenPoint(0, 0).Y > place.ScreenPoint(0, 1).Y);

        client.UI.unsetPopupUI();
        client.Advance(0.1);
        // With the window closed, the place goes back to the one below the top bar.
        Assert.InRange(client.Stage.View.Height - place.ScreenPoint(0, 1).Y, 50, 60);
    }

    /// <summary>New lines of the chat appear in the same place as messages, so they are hidden until the message has gone.</summary>
    [Fact]
    public void A_message_keeps_its_place_while_somebody_writes_in_the_chat()
    {
        foreach (var key in Client.Task.Guide) client.Game.d.db["tasks"][key].Set(("assigned", 1), ("done", 1));
        client.Until(() => client.UI.canShowButtons && !client.UI.toastMsg.isToasting, 20);
        client.Game.bcm.pushPreview(new BSONObject("""{"SenderNation":"none","SenderName":"anna","Content":"hi"}"""));
        client.Until(() => client.Shows("chatToaster"), 20);
        Tell("one");
        Assert.InRange(client.Stage.View.Height - client.Find("toaster/toastPlace").ScreenPoint(0, 1).Y, 50, 60);
        Assert.False(client.Shows("chatToaster"));
        // The chat's line is only put off by the message, not lost, so it must come back by
        // itself.
        client.Until(() => client.Shows("chatToaster"), 5);
    }

    /// <summary>
    /// Tell returns 0.1 seconds after the message has appeared, so the countdown is read at about
    /// 2.1 seconds. By then one line must have 1 or less left, and two lines more than 1.
    /// </summary>
    [Theory]
    [InlineData("one", false)]
    [InlineData("one\ntwo", true)]
    public void A_message_with_two_lines_is_shown_longer(string message, bool stays)
    {
        Tell(message);
        client.Advance(2);
        Assert.Equal(stays, client.UI.toastMsg.toastCountdown > 1);
    }

    [Fact]
    public void The_guide_waits_until_a_great_moment_is_over()
    {
        client.Game.d.db["playerInfo"].Set(("tutorialFinished", true), ("createTime", client.Game.d.serverTime), ("notice", XSONObject.obj));
        client.UI.finishTutorial();
        client.Until(() => !client.UI.toastMsg.isToasting && !client.UI.ctlMoment.Object.Active, 20);
        client.UI.ctlNoticeUI.startNotice("n24");
        client.Advance(0.1);
        // The bubble must be visible before the celebration. Otherwise its absence afterwards
        // would prove nothing.
        Assert.True(client.UI.ctlNoticeUI.activeUI.bubble.ActiveInScene);
        client.UI.celebrate("A great moment", "btnKing", "success");
        client.Advance(0.3);
        Assert.False(client.UI.ctlNoticeUI.activeUI.bubble.ActiveInScene);
        client.Until(() => client.UI.ctlNoticeUI.activeUI.bubble.ActiveInScene, 4);

        // A victory's sign disappears before its message does, and then another great moment follows. The guide must not speak between the two.
        client.UI.toastMsg.celebrate("A victory", "green", "won3", "victory", "report");
        client.UI.celebrate("Its honor", "btnRank", "success");
        // Gives the victory time to hide the bubble, which is still visible from the step before.
        // Without this pause the next wait would end at once.
        client.Advance(0.3);
        client.Until(() => client.UI.ctlNoticeUI.activeUI.bubble.ActiveInScene, 8);
        // If the guide spoke as soon as the victory's sign had gone, "A victory" would still be
        // the current message here.
        Assert.NotEqual("A victory", client.UI.toastMsg.currentToast);
    }

    [Fact]
    public void A_window_with_news_interrupts_a_great_moment_which_is_celebrated_again_afterwards()
    {
        client.UI.celebrate("A great moment", "btnKing", "success");
        client.Until(() => client.UI.ctlMoment.Object.Active, 20);
        client.UI.vipLvUpUI.Active = true;
        client.Advance(0.1);
        // This window takes away both the sign and the words, unlike the mission window, under
        // which the words stay.
        Assert.Equal((false, false), (client.UI.ctlMoment.Object.Active, client.UI.toastMsg.isToasting));
        client.Advance(3);
        client.UI.vipLvUpUI.Active = false;
        client.Until(() => client.UI.ctlMoment.Object.Active && client.UI.toastMsg.currentToast == "A great moment", 1);
    }

    /// <summary>
    /// Posts a message and returns when it is on the screen. Earlier messages may have to go first,
    /// hence the long wait, and the last 0.1 seconds let the place adapt to what is open.
    /// </summary>
    private void Tell(string message)
    {
        client.UI.toast(message, "normal");
        client.Until(() => client.UI.toastMsg.currentToast == message, 20);
        client.Advance(0.1);
    }
}
