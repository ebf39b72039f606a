/*
 * Plays as a guest with a German client against a test server and checks the settings and help
 * pages in the guide, the invitation codes and the screen that asks for translations. The
 * constructor logs the guest in before each test. Some tests click and type as a player would;
 * others call the game or edit its database directly to reach a state quickly. What depends on the
 * server's answer is awaited with Until.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class SettingsTests : IDisposable
{
    private readonly TestServer server = new();
    private readonly TestClient client;

    public SettingsTests()
    {
        client = new TestClient("de", server: server);
        client.PlayAsGuest();
    }

    public void Dispose()
    {
        client.Dispose();
        server.Dispose();
    }

    [Fact]
    public void Each_step_of_the_slider_sets_a_picture_quality_that_is_kept_when_the_screen_opens_again()
    {
        Open();
        Assert.Equal((5, "Bildqualität 5"), (Preferences.GetNumber("QualityLevel"), client.Text("guideUI/qualityTitle")));
        var slider = client.Find("guideUI/sliderObj").Get<Slider>();
        for (var level = 0; level <= 6; level++)
        {
            // The middle of each step is used, and the level is rounded up from it: 2.5 / 6 gives
            // level 3. Only a value of 0 gives level 0.
            slider.Value = level == 0 ? 0 : (level - 0.5f) / 6;
            Assert.Equal((level, level), (Preferences.GetNumber("QualityLevel"), client.Platform.Quality));
            client.UI.unsetPopupUI();
            Open();
            // Read before the touch below, so it is the position that opening the screen has set.
            // For level 3 that is 3 / 6, not the 2.5 / 6 from before.
            var shown = slider.Value;
            // A touch that doesn't move the slider.
            client.Find("guideUI").Get<CtlGuideUI>().OnSliderChange();
            Assert.Equal((level, $"Bildqualität {level}", level / 6f), (Preferences.GetNumber("QualityLevel"), client.Text("guideUI/qualityTitle"), shown));
        }
    }

    [Fact]
    public void The_settings_open_at_the_settings_even_after_a_window_has_opened_the_rules()
    {
        // Help and settings share one window. The page that the help button chose must not be the
        // one that the settings open with.
        client.UI.setPopupUI(client.UI.rankUI, "");
        client.Click("rankUI/helpButton");
        Assert.Equal((true, false), (client.Shows("guideUI/honorPage"), client.Shows("guideUI/otherPage")));
        client.Press(Key.Escape);
        Open();
        Assert.Equal((false, true), (client.Shows("guideUI/honorPage"), client.Shows("guideUI/otherPage")));
    }

    [Fact]
    public void The_music_can_be_switched_off_without_the_other_sounds_and_stays_off_after_a_restart()
    {
        Open();
        client.Click("guideUI/musicSwitch");
        Assert.Equal((true, false), (client.UI.ctlAudio.musicAudioSource.Muted, client.Stage.Sound.Muted));
        // The second client never logs in, so it can know the choice only from the data folder
        // that it shares with the first.
        using (var next = new TestClient(server: server, data: client.Platform.DataFolder)) Assert.True(next.UI.ctlAudio.musicAudioSource.Muted);
        client.Click("guideUI/musicSwitch");
        Assert.False(client.UI.ctlAudio.musicAudioSource.Muted);
    }

    [Fact]
    public void The_password_is_never_shown()
    {
        Open();
        Assert.Equal("Passwort : ********", client.Text("guideUI/yourPwd"));
    }

    [Fact]
    public void A_screens_help_button_opens_its_page_in_the_guide_and_Escape_leads_back()
    {
        client.UI.setPopupUI(client.UI.battleEntranceUI, "");
        client.Click("battleEntranceUI/helpButton");
        // The guide takes the place of the window that asked for it, which comes back when the
        // guide is closed.
        Assert.Equal((true, false, false), (client.Shows("popups/guideUI/battlesPage"), client.Shows("popups/guideUI/otherPage"), client.Shows("battleEntranceUI")));
        client.Press(Key.Escape);
        Assert.Equal((false, true), (client.Shows("guideUI"), client.Shows("battleEntranceUI")));
    }

    [Fact]
    public void A_friends_name_is_accepted_as_an_invitation_code_and_a_wrong_code_can_be_corrected()
    {
        var friend = server.Guest();
        Open();
        client.Click("guideUI/invitationTab");
        // A player's own code is his name, which is why the friend's name works as a code below.
        Assert.Equal(client.Game.d.username, client.Text("guideUI/ownCode"));
        Send("nobody");
        client.Until(() => client.Shows("toaster"), 10);
        // The form must stay after a wrong code, or the player couldn't enter the right one.
        Assert.True(client.Shows("guideUI/invitationForm"));
        Send(friend.Name);
        client.Until(() => !client.Shows("guideUI/invitationForm"), 10);
        Assert.Contains(friend.Name, client.Text("guideUI/acceptedInvitation"));

        void Send(string code)
        {
            // Typing adds to what the field contains, so the wrong code has to be cleared before
            // the next one is typed.
            client.Find("guideUI/invitationInput").Get<InputField>().Value = "";
            client.Click("guideUI/invitationInput");
            client.Type(code);
            client.Click("guideUI/setInvitationBtn");
        }
    }

    [Fact]
    public void A_guest_who_registers_with_a_wrong_invitation_code_still_gets_the_name_he_chose_and_is_told_that_the_code_was_wrong()
    {
        client.Game.bindAccount("anna", "secret", "nobody", "DE", 1, 2);
        client.Until(() => client.Game.d.username == "anna", 20);
        client.Until(() => client.Text("toaster/toasterText") == client.Game.lng.getText("InvitationIgnored"), 20);
    }

    /// <summary>An invited player usually enters his friend's code when he registers. Later, he can still enter it in the settings.</summary>
    [Fact]
    public void A_guest_is_asked_for_a_code_only_in_his_first_days()
    {
        var (game, form) = (client.Game, client.Find("registerUI").Get<CtlRegisterUI>());
        form.isBind = true;
        client.UI.startUI.Active = true;
        // After one day without a code, the guest is asked. After three days it is too late, and
        // with a code already accepted there is nothing to ask.
        foreach (var (days, code, isAsked) in new[] { (1, "", true), (3, "", false), (1, "friend", false) })
        {
            game.d.db["playerInfo"].SetField("createTime", game.d.serverTime - days * 86_400_000L);
            game.d.db["interact"].SetField("invitationCode", code);
            // The form decides what to show when it becomes active, so it is switched off and on
            // after each change of the data.
            form.Object.Active = false;
            form.Object.Active = true;
            Assert.Equal(isAsked, client.Shows("registerUI/invitationCode"));
        }
    }

    [Theory]
    [InlineData("rewardButton")]
    [InlineData("closeButton")]
    public void A_player_who_helps_to_translate_is_paid_once_no_matter_how_he_closes_the_screen_and_later_sees_his_own_words(string button)
    {
        var game = client.Game;
        game.d.db["playerInfo"]["notice"].SetField("n31Finished", true);
        game.d.db["playerInfo"]["timeSand"].SetField("curPoints", 0);
        // Gives ReadReport a report to open. Closing it is what brings up the request to
        // translate.
        game.d.db["battles"]["attackReports"].Add(new XSONObject("""{"urid":"r1","mode":"match","stars":3,"attackerName":"A","defenderName":"B"}"""));
        ReadReport();
        client.Until(() => client.Shows("translationUI"), 10);
        // The reward can't be taken before all the words are translated.
        Assert.False(client.Shows("translationUI/rewardButton"));

        // An empty answer is refused and doesn't lead to the next word, so all five keys are still
        // to be answered afterwards.
        client.Click("translationUI/nextButton");
        client.Until(() => client.Text("toaster/toasterText") == game.lng.getText("FeedbackEmpty"), 10);
        var keys = client.UI.ctlTranslationUI.translationList.list.Select(key => key.str).ToArray();
        Assert.Equal(5, keys.Length);
        foreach (var key in keys)
        {
            client.Click("translationUI/translationInput");
            client.Type("Mein " + key);
            client.Click("translationUI/nextButton");
        }
        // Read just before the screen closes, because the check compares the gains and not the
        // totals.
        var (gems, experience) = (game.d.db.Long("playerInfo", "gem"), game.d.db.Long("playerInfo", "prestige"));
        client.Click("translationUI/" + button);
        // Asks for the reward again after the button has already brought it. A second payment
        // would give 20 gems and 200 experience instead of 10 and 100.
        client.UI.ctlTranslationUI.getReward();
        Assert.Equal((10, 100, false), (game.d.db.Long("playerInfo", "gem") - gems, game.d.db.Long("playerInfo", "prestige") - experience, client.Shows("translationUI")));

        game.d.timer = 9999;
        // The player's own words don't replace the text of the game at once, so the test waits for
        // the last of them.
        client.Until(() => game.lng.getText(keys[4]) == "Mein " + keys[4], 60);
        ReadReport();
        // Reading the same report again must not bring the request back.
        Assert.False(game.isTranslationReady() || client.Shows("translationUI"));

        void ReadReport()
        {
            client.UI.openAttackReport("r1");
            client.Advance(1);
            client.Click("attackReportUI/closeButton");
        }
    }

    /// <param name="window">What the player has opened since he closed the report. He still has to wait until the server has told him what to show there.</param>
    [Theory]
    [InlineData("", """{"request":"success","keyList":["Quote1"]}""", true, true)]
    [InlineData("battleEntranceUI", """{"request":"success","keyList":["Quote1"]}""", false, false)]
    [InlineData("", """{"request":"success","keyList":[]}""", false, true)]
    [InlineData("", """{"request":"failed"}""", false, false)]
    public void A_player_is_asked_to_translate_once_and_never_while_he_does_something_else(string window, string reply, bool opens, bool isAsked)
    {
        // Only a reply with keys opens the screen, and only if the player is free. The flag
        // decides whether he can be asked again: it is set when the screen opens and also when the
        // list is empty, as there is nothing to translate. It stays unset if the player is busy or
        // the request has failed, so another attempt remains possible.
        if (window != "") client.UI.setPopupUI(client.Find(window), "");
        client.UI.waiting = window != "";
        client.Advance(0.1);
        client.Game.getTranslationListSucceeded(new BSONObject(reply));
        Assert.Equal((opens, isAsked), (client.Shows("translationUI"), client.Game.d.db["playerInfo"].Flag("translationHelped")));
        // If the player is waiting for something else, the reply must not end that wait.
        Assert.Equal(window != "", client.UI.waiting);
    }

    private void Open()
    {
        client.UI.setPopupUI(client.UI.guideUI, "");
        // Gives the window a moment to set itself up before a test reads or clicks anything in it.
        client.Advance(0.1);
    }
}
