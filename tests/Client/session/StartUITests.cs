/*
 * Operates the start screen and its dialogs through a TestClient, by clicks, keys and passing
 * time, and reads back what is visible. Two tests reach into the controls instead: one swaps in a
 * Session that counts guest requests, the other sets the flags of CtlStartUI directly. Those flags
 * are requests that a later frame handles, so time must advance before the result is checked.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class StartUITests
{
    private sealed class Session : DataEngine
    {
        public int Guests;

        /// <summary>
        /// Replaces the real registration, so the click is counted and no account is requested.
        /// </summary>
        public override void autoRegister() => Guests++;
    }

    [Fact]
    public void A_first_start_offers_the_three_choices_in_the_players_language()
    {
        using var client = new TestClient("de");
        Assert.True(client.Shows("startUI/initUI"));
        Assert.Equal(("Quorvel", "Sofort spielen", "Anmelden", "Registrieren"),
            (client.Text("startUI/gameTitle"), client.Text("startUI/tryBtn"), client.Text("startUI/loginBtn"), client.Text("startUI/regBtn")));
    }

    [Fact]
    public void The_Play_now_button_requests_one_guest_account_and_waits()
    {
        using var client = new TestClient();
        var session = new Session();
        client.Find("startUI").Get<CtlStartUI>().i = session;
        client.Click("startUI/trialChoice");
        Assert.Equal(1, session.Guests);
        Assert.True(client.UI.waiting);
    }

    [Fact]
    public void A_form_stays_open_until_the_player_chooses_to_play_as_a_guest()
    {
        using var client = new TestClient();
        var start = client.Find("startUI").Get<CtlStartUI>();
        // An empty object replaces the real form, so its visibility depends on CtlStartUI alone.
        start.registerUI = new SceneObject(client.Stage, "form", client.Find("startUI")) { Active = false };
        start.activeRegister = true;
        client.Advance(0.1);
        Assert.Equal((true, false), (start.registerUI.Active, start.initUI.Active));
        start.activeLogin = true;
        client.Advance(0.1);
        // The request for the log in form is used up although the open form stays, so it can't
        // take effect later.
        Assert.Equal((true, false), (start.registerUI.Active, start.activeLogin));

        // Both requests are set for the same frame; the guest's choice wins and closes the form.
        start.activeRegister = start.activeTrial = true;
        client.Advance(0.1);
        Assert.Equal((false, true), (start.registerUI.Active, start.initUI.Active));
    }

    [Fact]
    public void The_register_form_is_for_a_new_account_even_if_it_was_last_used_to_name_a_guests_account()
    {
        using var client = new TestClient();
        var form = client.Find("registerUI").Get<CtlRegisterUI>();
        // Left over from naming a guest's account; the click has to reset it before the form
        // shows.
        form.isBind = true;
        client.Click("startUI/registerChoice");
        Assert.Equal((false, true), (form.isBind, client.Shows("registerUI")));
    }

    [Fact]
    public void Escape_asks_before_the_game_quits_and_Enter_confirms()
    {
        using var client = new TestClient();
        client.Press(Key.Escape);
        Assert.True(client.Shows("quitUI"));
        // The same key closes the open question again, without quitting.
        client.Press(Key.Escape);
        Assert.False(client.Shows("quitUI"));
        Assert.False(client.Platform.QuitAsked);

        client.Press(Key.Escape);
        client.Press(Key.Enter);
        Assert.True(client.Platform.QuitAsked);
        Assert.False(client.Find("quitUI/okButton").Get<Button>().Interactable);
    }

    [Fact]
    public void The_start_screen_allocates_no_memory_while_the_player_does_nothing()
    {
        using var client = new TestClient();
        // Lets the screen settle first, so that one-time allocations of the start aren't counted.
        client.Advance(1);
        var before = GC.GetAllocatedBytesForCurrentThread();
        // Advances the stage itself, so that whatever client.Advance may allocate stays out of the
        // count. The counter covers this thread only.
        for (var i = 0; i < 60; i++) client.Stage.Advance(Clock.FrameLength);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    [Fact]
    public void Buttons_behind_a_dialog_cant_be_clicked()
    {
        using var client = new TestClient();
        client.Click("startUI/quitChoice");
        // Click refuses for two different reasons: here the button is visible but lies under the
        // dialog, while below the dialog's own button has vanished with it.
        Assert.Contains("covered by", Assert.Throws<InvalidOperationException>(() => client.Click("startUI/trialChoice")).Message);
        client.Click("quitUI/noButton");
        Assert.Contains("hidden", Assert.Throws<InvalidOperationException>(() => client.Click("quitUI/noButton")).Message);
    }
}
