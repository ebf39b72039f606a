/*
 * Takes one player's account through uploads, returns on another device, restarts and a new login,
 * and checks what the main screen then knows. A test first changes the player's data or opens a
 * screen, then lets the client's time run so that notices and display catch up, and only then
 * uploads, returns or kills the game. That order matters, because a state that has not been
 * reached before the upload can't be expected after it. The last test moves the server's clock
 * instead and stays in one session.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>The main screen is up to date even after the player has played on another device, or after the game was killed.</summary>
public class EveryDeviceTests : PlayedGame
{
    private bool hasNewThings => client.Shows("mainUI/inventoryNoticeObj");

    [Fact]
    public void What_the_player_spent_and_saw_on_one_device_is_known_on_the_next()
    {
        player.SetField("tutorialFinished", true);
        player["notice"].SetField("n33bFinished", true);
        client.UI.ctlNoticeSystem.newInventoryAdded = client.UI.ctlNoticeSystem.newDefenseReport = true;
        client.Advance(0.5);
        Assert.True(hasNewThings);
        Upload();

        Return(device: 1);
        client.Advance(0.5);
        Assert.Equal((true, true, true), (client.UI.ENUpgradeNotice.Active, hasNewThings, client.UI.ctlNoticeSystem.newDefenseReport));
        // The upgrade notice is ended by hand, the inventory notice by showing the inventory for
        // half a second. Both must still be gone after the second return.
        client.UI.ENUpgradeNotice.Active = false;
        client.UI.setPopupUI(client.UI.inventoryUI, "");
        client.Advance(0.5);
        client.UI.unsetPopupUI();
        game.incGem(-7);
        // The balance is read after the seven gems are spent, so the check holds for whatever
        // amount the player began with.
        var gems = player.Long("gem");
        Upload();

        Return();
        client.Advance(0.5);
        Assert.Equal((false, false), (client.UI.ENUpgradeNotice.Active, hasNewThings));
        Assert.Equal((gems, gems.ToString()), (player.Long("gem"), client.Text("mainUI/gemNumber")));
    }

    [Theory, InlineData(0), InlineData(1)]
    public void What_the_player_saw_and_chose_just_before_the_game_was_killed_is_known_at_the_next_start(int device)
    {
        player.SetField("tutorialFinished", true);
        client.UI.ctlNoticeSystem.newInventoryAdded = true;
        client.Advance(0.5);
        Upload();
        // No upload follows these three changes. One second of play is all they get before the
        // game is killed.
        client.UI.setPopupUI(client.UI.inventoryUI, "");
        client.UI.ctlNoticeUI.finishNotice("n31");
        player.SetField("preferLng", "DE");
        client.Advance(1);

        KillAndStart(device: device);
        Assert.Equal((0, true, "DE"), (player.Int("notice", "unseenNews"), player.Flag("notice", "n31Finished"), player.Text("preferLng")));
    }

    /// <summary>The start screen has buttons at the same place, so the mouse is often there when the city opens.</summary>
    [Fact]
    public void When_the_city_opens_all_main_buttons_are_there_although_the_mouse_is_over_them()
    {
        Grow(palace: 2, barrack: 1, soldiers: 0);
        client.ExpectOpen("casino", "kingship");
        // The button's place is measured while the city is still open, because the pointer must be
        // there before the city opens again.
        var place = client.Find("mainUI/btnRank").ScreenPoint();
        client.Click("mainUI/btnGuide/(Button)");
        client.Click("guideUI/logoutBtn");
        client.Until(() => client.Shows("startUI/accountRow0"), 60);
        client.Click("startUI/accountRow0");
        lock (client.Stage.Gate) client.Stage.Pointer.Move(place);
        client.Until(() => client.UI.initFinished, 60);
        client.Advance(0.5);
        Assert.Equal((true, true), (client.Shows("mainUI/btnCasino"), client.Shows("mainUI/btnMajesty")));
    }

    [Fact]
    public void The_election_countdown_restarts_even_while_the_screen_of_the_world_war_is_open()
    {
        Grow(palace: 3, barrack: 3, soldiers: 100);
        client.UI.setPopupUI(client.UI.worldWarUI, "");
        client.Advance(1);
        // The clock jumps 1000 past the end of the countdown: with 5000 left, it moves by 6000.
        // The election therefore falls into the time when the war screen is open.
        server.Now += game.getCouncilElectionCountdown() + 1000;
        client.Until(() => game.getCouncilElectionCountdown() > 0, 120);
        client.UI.unsetPopupUI();
        client.Advance(0.5);
        Assert.Equal(client.UI.getCouncilElectionCountdown(), client.Text("mainUI/councilElectionCountdown"));
    }
}
