/*
 * Fills in the log-in and registration forms as a player would, and checks the request that they
 * make or the hint that they show instead. The constructor gives both forms' buttons a Session,
 * which writes the request down as text and sends nothing. Since no answer arrives, a test that
 * goes on after a request must end the waiting itself. Tests that register successfully call
 * LoadWorld first, because a registration needs a nation.
 */
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class AccountFormTests : IDisposable
{
    private readonly TestClient client;
    private readonly Session session = new();

    private sealed class Session : DataEngine
    {
        /// <summary>
        /// Null until a form has passed its checks, so a null here proves that nothing was
        /// requested.
        /// </summary>
        public string Asked;

        public override void login(string username, string password) => Asked = $"login {username} {password}";

        public override void register(string username, string password, string invitationCode, string nation, int longitude, int latitude) =>
            Asked = $"register {username} {password} {invitationCode} {nation} {longitude} {latitude}";
    }

    public AccountFormTests()
    {
        // Accounts from an earlier test would be listed in place of the start screen's choices.
        Preferences.Remove("localAccounts");
        client = new TestClient("en-gb");
        // The session needs the client's texts, since the buttons now work with it instead of the
        // client's game.
        session.lng = client.Game.lng;
        foreach (var button in new GameBehaviour[] { client.Find("loginUI/loginBtn").Get<BtnDoLogin>(), client.Find("registerUI/registerBtn").Get<BtnDoRegister>() })
            button.i = session;
    }

    public void Dispose() => client.Dispose();

    /// <summary>
    /// Typing goes to the field that has the focus, so the click must come first. The field filled
    /// before loses its focus by this, which is when a long name is cut.
    /// </summary>
    private void Fill(string field, string text)
    {
        client.Click(field);
        client.Type(text);
    }

    /// <summary>
    /// Null while no toast is visible, so that a test can compare the text and its absence in the
    /// same way.
    /// </summary>
    private string Toast => client.Shows("toaster") ? client.Text("toaster/toasterText") : null;

    [Fact]
    public void The_log_in_form_needs_a_user_name_and_closes_with_Escape()
    {
        client.Click("startUI/loginChoice");
        Assert.False(client.Shows("startUI/initUI"));
        client.Click("loginUI/loginBtn");
        Assert.Equal((client.Game.lng.getText("RegNameNeed"), null), (Toast, session.Asked));

        client.Press(Key.Escape);
        client.Click("startUI/loginChoice");
        // No field is clicked here: the form opens with the focus on the user name.
        client.Type("anna");
        Fill("loginUI/passwordObj", "secret");
        client.Click("loginUI/loginBtn");
        Assert.Equal("login anna secret", session.Asked);

        // Ends the wait for the answer that the session doesn't give, so that Escape can close the
        // form.
        client.UI.waiting = false;
        client.Advance(0.1);
        client.Press(Key.Escape);
        Assert.Equal((false, true), (client.Shows("loginUI"), client.Shows("startUI/initUI")));
    }

    [Fact]
    public void A_registration_places_the_player_at_the_nations_capital()
    {
        client.LoadWorld();
        client.Click("startUI/registerChoice");
        Assert.Equal("United Kingdom", client.Text("registerUI/nationName"));

        var japan = client.Find("registerUI").Get<CtlRegisterUI>().nationItemList.Single(item => item.nation == "JP");
        client.Click("registerUI/" + japan.Object.Name);
        Fill("registerUI/userNameObj", "a name that is much too long");
        Fill("registerUI/passwordObj", "secret");
        Fill("registerUI/invitationCode", "friend");
        // The name was cut to 18 characters when the password field took the focus. The player has
        // been told by now, so the first press on the button counts.
        Assert.Equal(client.Game.lng.getText("MaxUsername"), Toast);
        client.Click("registerUI/registerBtn");
        var tokyo = GeographyTables.Capital("JP");
        Assert.Equal($"register a name that is muc secret friend JP {tokyo["lo"].n} {tokyo["la"].n}", session.Asked);
    }

    /// <summary>Accounts already have passwords with parts of emoji, so these parts must stay.</summary>
    [Theory]
    [InlineData("Max 🤷\u200D♂\uFE0F🎉", "Max ")]
    [InlineData("Anna\u200B", "Anna")]
    [InlineData("\u202EAn\u00ADna", "Anna")]
    [InlineData("<co\u200Blor=red>Max", "=red>Max")]
    [InlineData("علی\u200Cرضا", "علی\u200Cرضا")]
    [InlineData("می\u200Cخواهم", "می\u200Cخواهم")]
    [InlineData("❤\uFE0F Oak", "❤\uFE0F Oak")]
    [InlineData("\u200Ba name of 18 chars\u200B", "a name of 18 chars")]
    public void Names_lose_only_what_the_server_refuses_and_passwords_stay_as_they_were(string typed, string name)
    {
        client.LoadWorld();
        client.Click("startUI/registerChoice");
        Fill("registerUI/userNameObj", typed);
        Fill("registerUI/passwordObj", "se🤷\u200D♂cret");
        client.Click("registerUI/registerBtn");
        // The comparison is ordinal because one that follows a culture can ignore invisible
        // characters and would miss any that were left in the name.
        Assert.StartsWith($"register {name} se♂cret ", session.Asked, StringComparison.Ordinal);

        client.UI.waiting = false;
        client.Advance(0.1);
        client.Press(Key.Escape);
        client.Click("startUI/loginChoice");
        Fill("loginUI/userNameObj", typed);
        Fill("loginUI/passwordObj", "se🤷\u200D♂cret");
        client.Click("loginUI/loginBtn");
        // Both forms must clean the same input in the same way. Otherwise, a player couldn't log
        // in with what he typed when he registered.
        Assert.Equal($"login {name} se♂cret", session.Asked);
    }

    /// <summary>The invisible joiner would be the eighteenth character. At the end of a name, the server refuses it.</summary>
    [Fact]
    public void A_name_isnt_cut_after_an_invisible_character()
    {
        client.Click("startUI/registerChoice");
        Fill("registerUI/userNameObj", "ابجد هوز حطی کلمن\u200Cس");
        // Leaving the field triggers the cut. The limit of 18 would leave the joiner at the end,
        // so 17 characters remain.
        client.Press(Key.Tab);
        Assert.Equal("ابجد هوز حطی کلمن", client.Find("registerUI").Get<CtlRegisterUI>().username);
    }

    /// <summary>Nobody can change his name later. So a press on the button doesn't count if it also cuts the name.</summary>
    [Fact]
    public void A_player_sees_what_is_left_of_his_long_name_before_he_registers_with_it()
    {
        client.LoadWorld();
        client.Click("startUI/registerChoice");
        // The password comes first, so that the name still has the focus when the button is
        // pressed. That press cuts the name and only shows the hint; the second one registers.
        Fill("registerUI/passwordObj", "secret");
        Fill("registerUI/userNameObj", "Max the Great Emperor");
        client.Click("registerUI/registerBtn");
        Assert.Equal((client.Game.lng.getText("MaxUsername"), null), (Toast, session.Asked));
        client.Click("registerUI/registerBtn");
        Assert.StartsWith("register Max the Great Empe secret ", session.Asked);
    }

    /// <summary>
    /// The emoji takes two UTF-16 units, so the second text is 19 long and is cut too, although it
    /// shows only 18 characters.
    /// </summary>
    [Theory, InlineData("a password of 20 let"), InlineData("a password of 20 😀")]
    public void A_player_whose_long_password_was_cut_must_edit_it_before_he_can_register(string typed)
    {
        client.LoadWorld();
        client.Click("startUI/registerChoice");
        Fill("registerUI/userNameObj", "anna");
        Fill("registerUI/passwordObj", typed);
        // Unlike with a name, pressing again doesn't help: a password can't be read on the screen,
        // so the player wouldn't know what was left of it.
        for (var press = 0; press < 2; press++)
        {
            client.Click("registerUI/registerBtn");
            Assert.Equal((client.Game.lng.getText("MaxPwd"), null), (Toast, session.Asked));
            // The first toast must be gone, or the second press could pass by its leftover.
            client.Until(() => Toast is null, 10);
        }
        client.Click("registerUI/passwordObj");
        // One edit is enough to accept the shortened password.
        client.Press(Key.Backspace);
        client.Click("registerUI/registerBtn");
        Assert.StartsWith("register anna a password of 20 ", session.Asked);
    }

    /// <summary>
    /// The name is checked before the password, so "ab" without a password gives the hint about the
    /// name. "a b" is refused like "ab", while the four letters of "anna" are enough. The last row
    /// passes both checks and fails only for want of a nation, because this test doesn't load the
    /// world.
    /// </summary>
    [Theory]
    [InlineData("ab", "", "RegNameLeast")]
    [InlineData("anna", "", "RegPwdNeed")]
    [InlineData("a b", "secret", "RegNameLeast")]
    [InlineData("anna", "123", "RegPwdLeast")]
    [InlineData("anna", "se\"cret", "RegNationNeed")]
    public void A_registration_says_what_is_missing(string name, string password, string hint)
    {
        client.Click("startUI/registerChoice");
        Fill("registerUI/userNameObj", name);
        Fill("registerUI/passwordObj", password);
        client.Click("registerUI/registerBtn");
        Assert.Equal((client.Game.lng.getText(hint), null), (Toast, session.Asked));
    }
}
