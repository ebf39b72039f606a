using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>A player on several servers: each learns of his own accounts there and of no other, and he finds each of his cities again.</summary>
[Collection(ClientTrees.Name)]
public sealed class ServersTests : IDisposable
{
    private const double Patience = 60;

    private readonly TemporaryFolder folder = new();
    private readonly TestServer own = new(), friends = new();

    public ServersTests() => friends.TakeNewKey();

    public void Dispose()
    {
        own.Dispose();
        friends.Dispose();
        folder.Dispose();
    }

    [Fact]
    public void No_password_is_sent_to_a_strangers_server_to_a_relay_or_in_the_open()
    {
        var home = PlayAtHome();
        using var stranger = new Eavesdropper(friends);
        Account guest;
        using (var client = Visit())
        {
            client.Until(() => client.Shows("startUI/trialChoice"), Patience);
            Assert.Equal((home.Name, client.Game.lng.getText("AccountAtHome")), (client.Text("lockedUI/accountName"), client.Text("lockedUI/whatHelps")));
            client.Advance(5);
            Assert.Contains("ServiceTunnelTest", stranger.Told);
            client.PlayAsGuest();
            guest = new Account(client);
            client.Until(() => client.Game.a.isConnected && client.Game.rtsX.isConnected, Patience);
            Assert.NotEqual(home.Id, guest.Id);
            AssertUntold(stranger, home);
        }
        // Only the stranger's server learns of the player's account there.
        using (var client = Visit()) Assert.Equal(guest, Enter(client));
        Assert.Contains(guest.Password, stranger.Told);

        // Somebody else answers at the server's address now.
        stranger.TakeNewKey();
        using (var client = Visit())
        {
            client.Until(() => client.Shows("otherKeyUI"), Patience);
            client.Advance(5);
            Assert.True(client.Shows("otherKeyUI") && !client.UI.waiting);
            client.Press(Key.Enter);
            Assert.True(client.Platform.QuitAsked);
        }
        AssertUntold(stranger, home, guest);

        using var line = new Eavesdropper(own, reads: false);
        using (var client = Start())
        {
            Assert.Equal(home, Enter(client));
            client.Until(() => client.Game.a.isConnected && client.Game.rtsX.isConnected, Patience);
            client.Advance(1);
        }
        Assert.Contains(home.Id, line.Told);
        Assert.DoesNotContain(home.Password, line.Told);
    }

    [Fact]
    public void Whoever_goes_on_with_another_key_is_in_his_city_and_not_asked_again()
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

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_account_from_before_servers_were_told_apart_goes_to_a_friends_one_only_when_the_player_says_so(bool liesThere)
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
            using (var client = Start()) Assert.Equal(old, Enter(client));
        }

        static void Confirm(TestClient client)
        {
            client.Until(() => client.Shows("confirmUI"), Patience);
            client.Click("confirmUI/okButton");
        }
    }

    [Fact]
    public void Several_accounts_from_before_are_listed_and_the_pressed_one_is_asked_about()
    {
        var home = PlayAtHome();
        using (var client = Visit()) client.PlayAsGuest();
        ForgetServers();
        using (var client = Visit())
        {
            client.Until(() => client.Shows("startUI/accountRow1"), Patience);
            client.Click("startUI/accountRow1");
            client.Click("confirmUI/okButton");
            Assert.NotEqual(home, Enter(client));
        }
        using (var client = Start())
        {
            Assert.Equal(home, Enter(client));
        }
    }

    [Fact]
    public void Each_server_has_its_accounts_and_the_world_of_this_computer_may_be_lost_and_put_back()
    {
        var home = PlayAtHome();
        Account visitor, anew;
        using (var client = Visit())
        {
            client.PlayAsGuest();
            visitor = new Account(client);
        }
        using (var client = Start()) Assert.Equal(home, Enter(client));
        friends.Restart();
        using (var client = Visit()) Assert.Equal(visitor, Enter(client));

        using (var other = new TestServer())
        {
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

    [Fact]
    public void A_strangers_server_cant_have_an_account_of_another_one_written_over()
    {
        Account home;
        using (var client = Start())
        {
            client.PlayAsGuest();
            client.Game.bindAccount("anna", "secret", "", "DE", 1, 2);
            client.Until(() => client.Game.d.username == "anna", Patience);
            home = new Account(client);
        }
        // The stranger's server has an account with the same id.
        own.TakeNewKey();
        using (var client = Visit(own))
        {
            client.LogIn("anna", "secret");
            client.Until(() => client.Shows("toaster"), Patience);
            Assert.False(client.UI.initFinished);
        }
    }

    private sealed record Account(string Id, string Name, string Password)
    {
        public Account(TestClient client) : this(client.Game.d.uuid, client.Game.d.username, client.Game.d.password)
        {
        }
    }

    private static void AssertUntold(Eavesdropper listener, params Account[] accounts)
    {
        foreach (var account in accounts)
        {
            Assert.DoesNotContain(account.Password, listener.Told);
            Assert.DoesNotContain(account.Id, listener.Told);
        }
    }

    /// <summary>Turns the game's files into those from before servers were told apart.</summary>
    private static void ForgetServers()
    {
        var accounts = new BSONObject(Preferences.GetText("localAccounts"));
        foreach (var account in accounts.list) account.RemoveField("server");
        Preferences.Set("localAccounts", accounts.ToString());
        Preferences.Remove("servers");
        Preferences.Save();
    }

    private Account PlayAtHome()
    {
        using var client = Start();
        client.PlayAsGuest();
        return new Account(client);
    }

    private TestClient Start(TestServer server = null) => new(server: server ?? own, data: Path.Combine(folder.Path, "player"));

    /// <summary>Starts the game with an address.</summary>
    private TestClient Visit(TestServer server = null) => new(server: server ?? friends, data: Path.Combine(folder.Path, "player"), byAddress: true);

    private static Account Enter(TestClient client)
    {
        client.Until(() => client.UI.initFinished, Patience);
        return new Account(client);
    }
}
