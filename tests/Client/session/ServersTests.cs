/*
 * Takes one player, whose data stays in a single folder, from server to server and checks which
 * account opens on each and what a server gets to hear. Start connects as if the game ran the
 * server itself, Visit as if the player had given an address. Typically a test creates an account
 * with one client, disposes that client, starts the next on the same folder and compares Account
 * snapshots. An Eavesdropper gathers in Told what reaches it, which AssertUntold searches for ids
 * and passwords.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>When a player uses several servers, each of them learns only of his accounts there, and he finds each of his cities again.</summary>
[Collection(ClientTrees.Name)]
public sealed class ServersTests : IDisposable
{
    private const double Patience = 60;

    private readonly TemporaryFolder folder = new();
    private readonly TestServer own = new(), friends = new();

    /// <summary>
    /// The client tells servers apart by their key, so friends gets a key of its own. xUnit builds
    /// a new instance of the class for each test, so this and Dispose run around every one of them.
    /// </summary>
    public ServersTests() => friends.TakeNewKey();

    public void Dispose()
    {
        own.Dispose();
        friends.Dispose();
        folder.Dispose();
    }

    /// <summary>
    /// The account made at home can't open on friends, so lockedUI appears above the choices. Enter
    /// must leave the game as it is: the choice still shows and nothing is waiting for a reply.
    /// </summary>
    [Fact]
    public void Below_the_name_of_a_city_on_another_server_a_new_city_is_called_so_and_Enter_doesnt_begin_it()
    {
        PlayAtHome();
        using var client = Visit();
        client.Until(() => client.Shows("lockedUI"), Patience);
        Assert.Equal("New city", client.Find("startUI/tryBtn").Get<Text>().Instead);
        client.Press(Key.Enter);
        client.Advance(0.5);
        Assert.Equal((true, false), (client.Shows("startUI/trialChoice"), client.UI.waiting));
    }

    /// <summary>
    /// Runs through three situations with the same two accounts: a foreign server that may know the
    /// guest but not the home account, the same address with a new key, and finally the home server
    /// with a listener on the line. In each, both what is told and what is not told are checked.
    /// </summary>
    [Fact]
    public void An_accounts_password_is_sent_only_to_its_own_server_and_only_encrypted()
    {
        var home = PlayAtHome();
        using var stranger = new Eavesdropper(friends);
        Account guest;
        using (var client = Visit())
        {
            client.Until(() => client.Shows("startUI/trialChoice"), Patience);
            Assert.Equal((home.Name, client.Game.lng.getText("AccountAtHome")), (client.Text("lockedUI/accountName"), client.Text("lockedUI/whatHelps")));
            // Nothing is expected to happen here; the time gives the client a chance to send
            // something it shouldn't.
            client.Advance(5);
            // Proves that the listener does hear this client. Without it, the later check for
            // missing secrets would also pass on an empty record.
            Assert.Contains("ServiceTunnelTest", stranger.Told);
            client.PlayAsGuest();
            guest = new Account(client);
            client.Until(() => client.Game.a.isConnected && client.Game.rtsX.isConnected, Patience);
            Assert.NotEqual(home.Id, guest.Id);
            AssertUntold(stranger, home);
        }
        // The guest's account is on the stranger's server, so that server does get the password.
        using (var client = Visit()) Assert.Equal(guest, Enter(client));
        Assert.Contains(guest.Password, stranger.Told);

        // From now on, somebody else answers at the server's address.
        stranger.TakeNewKey();
        using (var client = Visit())
        {
            client.Until(() => client.Shows("otherKeyUI"), Patience);
            client.Advance(5);
            // After the extra time the question must still be open, so the client neither goes on
            // by itself nor waits for the server. Enter then picks quitting, not going on.
            Assert.True(client.Shows("otherKeyUI") && !client.UI.waiting);
            client.Press(Key.Enter);
            Assert.True(client.Platform.QuitAsked);
        }
        // The guest's password was in Told just before TakeNewKey, so this can hold only because
        // Told starts afresh with the new key.
        AssertUntold(stranger, home, guest);

        using var line = new Eavesdropper(own, reads: false);
        using (var client = Start())
        {
            Assert.Equal(home, Enter(client));
            client.Until(() => client.Game.a.isConnected && client.Game.rtsX.isConnected, Patience);
            client.Advance(1);
        }
        // The id does appear on the line, so the password's absence below isn't due to a listener
        // that heard nothing.
        Assert.Contains(home.Id, line.Told);
        Assert.DoesNotContain(home.Password, line.Told);
    }

    /// <summary>
    /// Accepting must replace the remembered key for good. The second visit answers the question
    /// and finds the same account; the third calls Enter directly, which clicks nothing, so a
    /// repeated question would let its wait run out.
    /// </summary>
    [Fact]
    public void A_player_who_accepts_a_servers_new_key_enters_his_city_and_isnt_asked_again()
    {
        using var line = new Eavesdropper(friends);
        Account guest;
        using (var client = Visit())
        {
            client.PlayAsGuest();
            guest = new Account(client);
        }
        line.TakeNewKey();
        using (var client = Visit())
        {
            client.Until(() => client.Shows("otherKeyUI"), Patience);
            client.Click("otherKeyUI/goOnButton");
            Assert.Equal(guest, Enter(client));
        }
        using (var client = Visit()) Assert.Equal(guest, Enter(client));
    }

    /// <summary>
    /// The account disappears along with the server's files. So there are two steps for the player:
    /// he first accepts the new key, and only then learns that the server refuses his account.
    /// </summary>
    [Fact]
    public void A_player_whose_server_is_set_up_again_while_he_plays_is_told_of_its_new_key()
    {
        using var client = Visit();
        client.PlayAsGuest();
        SetUpAgain();
        client.Until(() => client.Shows("otherKeyUI"), Patience);
        client.Click("otherKeyUI/goOnButton");
        client.Until(() => client.Shows("lockedUI"), Patience);
        Assert.Equal(client.Game.lng.getText("AccountRefused"), client.Text("lockedUI/whatHelps"));
    }

    [Fact]
    public void A_newcomer_whose_server_is_set_up_again_before_he_has_a_city_can_still_get_one()
    {
        using var client = Visit();
        client.Until(() => client.Shows("startUI/trialChoice"), Patience);
        SetUpAgain();
        // Client.Game is read anew on each use, so the old game is kept here to notice when the
        // click has led to another one. Only in that new game can PlayAsGuest go ahead.
        var game = client.Game;
        client.Click("startUI/trialChoice");
        client.Until(() => client.Game != game, Patience);
        client.PlayAsGuest();
    }

    /// <summary>
    /// The account is created on friends if liesThere is true, otherwise on own, and then loses its
    /// server entry. Visiting friends must raise the question in both cases, since the client can't
    /// know which it is. Declining sends nothing and offers the choices; what confirming leads to
    /// depends on the case.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_account_that_names_no_server_is_used_on_a_friends_server_only_after_the_player_confirms(bool liesThere)
    {
        Account old;
        using (var client = liesThere ? Visit() : Start())
        {
            client.PlayAsGuest();
            old = new Account(client);
        }
        ForgetServers();
        using var line = new Eavesdropper(friends);
        using (var client = Visit())
        {
            client.Until(() => client.Shows("confirmUI"), Patience);
            Assert.Contains(old.Name, client.Text("confirmUI/infoLable"));
            // Leaves the question unanswered for a while, so that an id or password sent too early
            // would show up in Told.
            client.Advance(5);
            AssertUntold(line, old);
            client.Click("confirmUI/noButton");
            Assert.True(client.Shows("startUI/trialChoice"));
            AssertUntold(line, old);
        }
        if (liesThere)
            for (var start = 0; start < 2; start++)
            {
                using var client = Visit();
                // Only the first start confirms. On the second the answer must have been stored,
                // because Enter would wait in vain behind another question.
                if (start == 0) Confirm(client);
                Assert.Equal(old, Enter(client));
            }
        else
        {
            using (var client = Visit())
            {
                Confirm(client);
                client.Until(() => client.Shows("lockedUI"), Patience);
                Assert.Equal(client.Game.lng.getText("AccountRefused"), client.Text("lockedUI/whatHelps"));
            }
            // A wrong confirmation costs nothing: after the refusal by friends, the account still
            // opens on the server it came from.
            using (var client = Start()) Assert.Equal(old, Enter(client));
        }

        static void Confirm(TestClient client)
        {
            client.Until(() => client.Shows("confirmUI"), Patience);
            client.Click("confirmUI/okButton");
        }
    }

    /// <summary>
    /// Two accounts, one from each server, lose their server entries, so the client lists them
    /// instead of asking about a single one. Picking a row still needs the confirmation.
    /// </summary>
    [Fact]
    public void Several_accounts_that_name_no_server_are_listed_and_the_player_confirms_the_one_he_picks()
    {
        var home = PlayAtHome();
        using (var client = Visit()) client.PlayAsGuest();
        ForgetServers();
        using (var client = Visit())
        {
            client.Until(() => client.Shows("startUI/accountRow1"), Patience);
            client.Click("startUI/accountRow1");
            client.Click("confirmUI/okButton");
            // Shows that row 1 stood for the account made on friends, not the one made at home.
            Assert.NotEqual(home, Enter(client));
        }
        using (var client = Start())
        {
            // Home opens without any question, although its entry names no server either: on the
            // game's own server no confirmation is needed.
            Assert.Equal(home, Enter(client));
        }
    }

    [Fact]
    public void Each_server_has_its_own_accounts_even_after_this_computers_world_was_lost_and_restored()
    {
        var home = PlayAtHome();
        Account visitor, anew;
        using (var client = Visit())
        {
            client.PlayAsGuest();
            visitor = new Account(client);
        }
        using (var client = Start()) Assert.Equal(home, Enter(client));
        // Restarted with its files in place, the server must be recognised as the same one, in
        // contrast to SetUpAgain.
        friends.Restart();
        using (var client = Visit()) Assert.Equal(visitor, Enter(client));

        using (var other = new TestServer())
        {
            // Stands in for a lost world: started as the player's own server but with a different
            // key, it makes the client report AccountInOldWorld. Going back to own afterwards must
            // bring the first account back.
            other.TakeNewKey();
            using (var client = Start(other))
            {
                client.Until(() => client.Shows("startUI/trialChoice"), Patience);
                Assert.Equal((home.Name, client.Game.lng.getText("AccountInOldWorld")), (client.Text("lockedUI/accountName"), client.Text("lockedUI/whatHelps")));
                client.PlayAsGuest();
                anew = new Account(client);
            }
            using (var client = Start(other)) Assert.Equal(anew, Enter(client));
        }
        using (var client = Start()) Assert.Equal(home, Enter(client));
    }

    /// <summary>
    /// The account is first given a name and password, so that it can be logged in to from a client
    /// that treats the server as foreign. The log in must end in a toast and not in the city.
    /// </summary>
    [Fact]
    public void A_strangers_server_cant_overwrite_an_account_of_another_server()
    {
        Account home;
        using (var client = Start())
        {
            client.PlayAsGuest();
            client.Game.bindAccount("anna", "secret", "", "DE", 1, 2);
            // The new name arrives only some time after bindAccount returns, so the snapshot has
            // to wait for it.
            client.Until(() => client.Game.d.username == "anna", Patience);
            home = new Account(client);
        }
        // With a new key, this server looks like a stranger's server, on which there is an account with the same id.
        own.TakeNewKey();
        using (var client = Visit(own))
        {
            client.LogIn("anna", "secret");
            client.Until(() => client.Shows("toaster"), Patience);
            Assert.False(client.UI.initFinished);
        }
    }

    /// <summary>
    /// The first visit creates the account, the second reaches the same server at another address.
    /// Started at home, the game must name the address of the second visit.
    /// </summary>
    [Fact]
    public void A_player_whose_server_has_moved_is_told_its_latest_address()
    {
        using (var client = Visit()) client.PlayAsGuest();
        string latest;
        using (new Eavesdropper(friends, reads: false))
        using (var client = Visit())
        {
            Enter(client);
            // Read while the eavesdropper is in place, since this is the address that the second
            // visit used and the message has to quote.
            latest = "127.0.0.1:" + friends.Port;
        }
        using (var client = Start())
        {
            client.Until(() => client.Shows("startUI/trialChoice"), Patience);
            Assert.Equal(client.Game.lng.getText("AccountElsewhere").Replace("[1]", latest), client.Text("lockedUI/whatHelps"));
        }
    }

    /// <summary>
    /// A copy of the three values that outlives its client. As a record it compares by content, so
    /// Assert.Equal between two starts means the same id, name and password.
    /// </summary>
    private sealed record Account(string Id, string Name, string Password)
    {
        public Account(TestClient client) : this(client.Game.d.uuid, client.Game.d.username, client.Game.d.password)
        {
        }
    }

    /// <summary>
    /// Looks for the id as well as the password, since the id alone would already tell a server of
    /// the account. Pair it with a check that the listener heard something, or it may pass for
    /// nothing.
    /// </summary>
    private static void AssertUntold(Eavesdropper listener, params Account[] accounts)
    {
        foreach (var account in accounts)
        {
            Assert.DoesNotContain(account.Password, listener.Told);
            Assert.DoesNotContain(account.Id, listener.Told);
        }
    }

    /// <summary>Makes the stored accounts look like those of a client that doesn't store an account's server.</summary>
    private static void ForgetServers()
    {
        var accounts = new BSONObject(Preferences.GetText("localAccounts"));
        foreach (var account in accounts.list) account.RemoveField("server");
        Preferences.Set("localAccounts", accounts.ToString());
        // The list of known servers has to go too, or the client could still link an account to a
        // server. Callers have disposed their client by now, and Save makes the change last until
        // the next one starts.
        Preferences.Remove("servers");
        Preferences.Save();
    }

    /// <summary>
    /// The deletion is handed to Restart instead of being done beforehand. GetFiles returns just
    /// the files directly in the folder, so subfolders stay.
    /// </summary>
    private void SetUpAgain() => friends.Restart(() => Array.ForEach(Directory.GetFiles(friends.Folder), File.Delete));

    /// <summary>
    /// The snapshot is taken before the using statement disposes the client, so the caller gets
    /// complete values and can start the next client at once.
    /// </summary>
    private Account PlayAtHome()
    {
        using var client = Start();
        client.PlayAsGuest();
        return new Account(client);
    }

    /// <summary>
    /// The fixed name "player" is what makes successive clients the same player; another path would
    /// give each test step a newcomer. Without an argument the server is own.
    /// </summary>
    private TestClient Start(TestServer server = null) => new(server: server ?? own, data: Path.Combine(folder.Path, "player"));

    /// <summary>
    /// Starts the game on a server whose address the player has given. With <see cref="Start"/>, the game believes that it has started the server itself.
    /// </summary>
    private TestClient Visit(TestServer server = null) => new(server: server ?? friends, data: Path.Combine(folder.Path, "player"), byAddress: true);

    /// <summary>
    /// Only waits, without a click or key press. It therefore also proves that no question or
    /// choice stood between the start and the city.
    /// </summary>
    private static Account Enter(TestClient client)
    {
        client.Until(() => client.UI.initFinished, Patience);
        return new Account(client);
    }
}
