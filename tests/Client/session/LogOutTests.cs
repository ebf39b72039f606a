/*
 * Plays through log-outs, restarts and account changes with a whole client and a test server. The
 * constructor prepares the common start: a guest city with 1234 money and 7 cavalry, already
 * logged out. Each call of Start opens a new client on the same folder and server, so disposing
 * one client and starting another stands for closing and reopening the program. Choose clicks an
 * account in the list, LogOut leads back to that list, and Find proves that a city is open with
 * the money and cavalry set at the start.
 */
using System.Runtime.CompilerServices;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// After a log-out, the player chooses which account to play. If he closes the program before that, he chooses at its next start. No city loses or gains
/// anything.
/// </summary>
[Collection(ClientTrees.Name)]
public sealed class LogOutTests : IDisposable
{
    private const double Patience = 60;

    private readonly TemporaryFolder folder = new();
    private readonly TestServer server = new();
    private readonly string first;
    private readonly long money = 1234;

    public LogOutTests()
    {
        server.Now = SyncedGame.Start;
        using var client = Start();
        client.PlayAsGuest();
        first = client.Game.d.uuid;
        // Both numbers are set in the client's tables only. Find later expects them on the server
        // as well, so they must have been carried over by then.
        client.Game.d.db["playerInfo"]["money"].SetField("curPoints", money);
        client.Game.d.db["units"]["cavalry"]["own"].SetNumber(7);
        LogOut(client);
    }

    public void Dispose()
    {
        server.Dispose();
        folder.Dispose();
    }

    [Fact]
    public void Until_the_player_chooses_an_account_each_start_shows_the_stored_one_and_ways_to_add_another()
    {
        foreach (var form in new[] { "registerUI", "loginUI" })
        {
            // The client is disposed at the end of each round without a choice, so the second
            // round also proves that the next start still shows the list.
            using var client = Start();
            client.Until(() => client.Shows("startUI/accountRow0"), Patience);
            Assert.Equal((false, "New city"), (client.Shows("startUI/accountRow1"), client.Text("startUI/newGuest")));
            client.Click(form == "loginUI" ? "startUI/otherAccount" : "startUI/newAccount");
            client.Until(() => client.Shows(form), Patience);
            Assert.False(client.Shows("startUI/accountRow0"));
            client.Press(Key.Escape);
            Assert.True(client.Shows("startUI/accountRow0"));
        }
        using (var client = Start())
        {
            client.Click("startUI/accountRow0");
            Find(client, first);
        }
        // Nothing is clicked here. Once an account has been chosen, the next start opens its city
        // by itself.
        using (var client = Start()) Find(client, first);
    }

    [Fact]
    public void A_second_guest_has_his_own_folder_and_the_first_city_stays_unchanged()
    {
        using var client = Start();
        var second = PlayAnew(client);
        Assert.Equal(Path.Combine(folder.Path, "player", second), client.Game.persistentPath);
        LogOut(client);
        Assert.Equal((true, false), (client.Shows("startUI/accountRow1"), client.Shows("startUI/accountRow2")));
        Choose(client, first);
        Find(client, first);
        LogOut(client);
        Choose(client, second);
        client.Until(() => client.UI.initFinished, Patience);
        // Find would not fit here, because it expects the first city's money and 7 cavalry. The 0
        // shows that the first city's soldiers did not leak into the second.
        Assert.Equal((second, 0), (client.Game.d.uuid, client.Game.d.db.Long("units", "cavalry", "own")));
    }

    /// <summary>A log-out must rebuild all windows, even those that are inside other windows.</summary>
    [Fact]
    public void After_a_log_out_all_windows_belong_to_the_new_game()
    {
        using var client = Start();
        Choose(client, first);
        Find(client, first);
        LogOut(client);
        // The root is looked up after the log-out, so it is the new game's. A screen still
        // registered from the old game would not be below it, and its name would appear in the
        // failure.
        var root = client.Stage.Top.Child("Root");
        Assert.Empty(client.Stage.Screens.All.Where(screen => !screen.Value.IsBelow(root)).Select(screen => screen.Key));
        client.Click("startUI/otherAccount");
        client.Until(() => client.Shows("loginUI"), Patience);
    }

    /// <param name="seconds">The time between the press on "New city" and the end of the program.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(0.1)]
    [InlineData(0.3)]
    [InlineData(1)]
    [InlineData(3)]
    public void If_the_program_is_killed_while_a_second_guest_account_is_created_no_city_is_lost(double seconds)
    {
        using (var client = Start())
        {
            client.Until(() => client.Shows("startUI/newGuest"), Patience);
            client.Click("startUI/newGuest");
            // With 0 seconds the client ends right after the click, with longer times at a later
            // point. The checks below therefore have to hold whether or not the account was
            // stored.
            client.Advance(seconds);
        }
        // The keys of this preference are account ids. An id other than the first means that the
        // new account was stored in time; null means that it was not, and then the list may show
        // only one row.
        var second = new BSONObject(Preferences.GetText("localAccounts")).keys.FirstOrDefault(id => id != first);
        using (var client = Start())
        {
            client.Until(() => client.Shows("startUI/accountRow0"), Patience);
            Assert.Equal(second is not null, client.Shows("startUI/accountRow1"));
            Choose(client, first);
            Find(client, first);
        }
        if (second is null) return;
        using (var client = Start())
        {
            Choose(client, second);
            client.Until(() => client.UI.initFinished, Patience);
            Assert.Equal(second, client.Game.d.uuid);
        }
    }

    [Fact]
    public void A_program_that_is_killed_during_a_log_out_lists_the_accounts_at_its_next_start()
    {
        using (var client = Start())
        {
            client.Click("startUI/accountRow0");
            Find(client, first);
            // Setting the flag directly starts the log-out without the settings window. The
            // advance of 0.05 seconds lets it begin, and disposing the client then cuts it off.
            client.Game.needRestart = true;
            client.Advance(0.05);
        }
        using (var client = Start())
        {
            client.Until(() => client.Shows("startUI/accountRow0"), Patience);
            client.Click("startUI/accountRow0");
            Find(client, first);
        }
    }

    [Fact]
    public void An_account_that_is_added_from_the_settings_is_listed_with_the_first_one()
    {
        var guest = server.Guest();
        using var client = Start();
        using var log = new LogLines();
        Choose(client, first);
        Find(client, first);
        client.Click("mainUI/btnGuide/(Button)");
        client.Click("guideUI/switchAccountBtn");
        // Naming the account that is already open closes the form at once, even with a made-up
        // password, so the check needs no wait.
        Fill(client.Game.d.username, "any");
        Assert.False(client.Shows("switchLoginUI"));
        client.Click("guideUI/switchAccountBtn");
        Fill(guest.Name, "wrong");
        client.Until(() => client.Shows("toaster"), Patience);
        // After a wrong password the form must stay open and stop waiting, because the next Fill
        // uses it again without reopening it.
        Assert.True(client.Shows("switchLoginUI") && !client.UI.waiting);
        Fill(guest.Name, guest.Password);
        Choose(client, guest.Uuid);
        client.Until(() => client.UI.initFinished && client.Game.d.uuid == guest.Uuid, Patience);
        Assert.DoesNotContain(log.Errors, static line => line.Contains("ExceptionHandler"));

        void Fill(string name, string password)
        {
            foreach (var (field, text) in new[] { ("switchLoginUI/userNameObj", name), ("switchLoginUI/passwordObj", password) })
            {
                // Fill can run twice in the same open form, so the last attempt's text has to go
                // before the new text is typed.
                client.Find(field).Get<InputField>().Value = "";
                client.Click(field);
                client.Type(text);
            }
            client.Click("switchLoginUI/loginBtn");
        }
    }

    /// <summary>
    /// The forms for logging in and registering are inside the start screen. After a log-out, the player must get the new
    /// game's forms, even while the old game's forms are still in memory.
    /// </summary>
    [Fact]
    public void After_a_log_out_the_player_can_log_in_by_name_and_the_old_game_is_freed()
    {
        var guest = server.Guest();
        using var client = Start();
        var before = PlayAndLogOut(client);
        client.Click("startUI/newAccount");
        client.Until(() => client.Shows("registerUI"), Patience);
        client.Press(Key.Escape);
        client.Click("startUI/otherAccount");
        client.Until(() => client.Shows("loginUI"), Patience);
        // The name is typed without a click on its field, so the form has to focus that field when
        // it opens.
        client.Type(guest.Name);
        client.Click("loginUI/passwordObj");
        client.Type(guest.Password);
        client.Click("loginUI/loginBtn");
        client.Until(() => client.UI.initFinished && client.Game.d.uuid == guest.Uuid, Patience);
        client.Picture().Dispose();
        // Only a weak reference to the old game is left here. Collecting until it has no target
        // proves that no window or static field still holds that game.
        Device.Until(() =>
        {
            GC.Collect();
            return !before.TryGetTarget(out _);
        });
    }

    [Fact]
    public void A_refused_registration_damages_no_stored_account()
    {
        using var client = Start();
        client.Until(() => client.Shows("startUI/newAccount") && client.Game.initAsyncFinished, Patience);
        // The name is taken. By the time the server says so, the device has made keys for the new account, but the stored account still needs its own.
        var guest = server.Guest();
        client.Game.register(guest.Name, "secret", "", "DE", 1, 2);
        client.Until(() => client.Shows("toaster"), Patience);
        Assert.True(client.Shows("startUI/accountRow0"));
        client.Click("startUI/accountRow0");
        // The city opens unchanged only if the refused registration has not put its new keys in
        // place of the stored account's own.
        Find(client, first);
    }

    private TestClient Start() => new("en-GB", server: server, data: Path.Combine(folder.Path, "player"));

    private static void LogOut(TestClient client)
    {
        client.Click("mainUI/btnGuide/(Button)");
        client.Click("guideUI/logoutBtn");
        client.Until(() => client.Shows("startUI/accountRow0"), Patience);
    }

    /// <summary>This must stay a separate method: in the test itself, local variables would keep the old game in memory.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private WeakReference<DataEngine> PlayAndLogOut(TestClient client)
    {
        Choose(client, first);
        Find(client, first);
        client.Picture().Dispose();
        var game = new WeakReference<DataEngine>(client.Game);
        LogOut(client);
        return game;
    }

    private static string PlayAnew(TestClient client)
    {
        client.Until(() => client.Shows("startUI/newGuest"), Patience);
        client.Click("startUI/newGuest");
        client.Until(() => client.UI.initFinished, Patience);
        return client.Game.d.uuid;
    }

    private static void Choose(TestClient client, string uuid)
    {
        client.Until(() => client.Shows("startUI/accountRow0"), Patience);
        // The row's number is the account's place in accountsItemList, so the second entry is
        // accountRow1. FindIndex gives -1 for an unknown uuid, and the click would then aim at
        // "accountRow-1".
        client.Click("startUI/accountRow" + client.Game.accountsItemList.FindIndex(row => row.uuid == uuid));
    }

    /// <summary>Checks that the account's city is open, and that its money and soldiers are unchanged, both on the device and on the server.</summary>
    private void Find(TestClient client, string uuid)
    {
        client.Until(() => client.UI.initFinished, Patience);
        var db = client.Game.d.db;
        Assert.Equal((uuid, money, 7), (client.Game.d.uuid, db.Long("playerInfo", "money", "curPoints"), db.Long("units", "cavalry", "own")));
        // The pattern "is var player" matches any result, so it only gives the row a name inside
        // the expression.
        Assert.Equal((money, 7), server.World.Do(() => server.World.Players.Find(uuid) is var player ? (player["playerInfo"]["money"]["curPoints"].n, player["units"]["cavalry"]["own"].n) : default));
    }
}
