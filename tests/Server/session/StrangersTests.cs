/*
 * Floods a test server with sessions and accounts that are hardly used, then checks what its store
 * still holds and who can still play. A new server is started for each test. The tests move its
 * clock through server.Now, and Count asks its store inside World.Do. Where accounts or guests are
 * to be forgotten, a test first lets days pass and then sends beats, so that the server has
 * requests to handle at the new time.
 */
using System.Net.Sockets;
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>People who start the game but hardly play it, and how much the server stores about them.</summary>
[Collection(ClientTrees.Name)]
public sealed class StrangersTests : IDisposable
{
    /// <summary>
    /// In milliseconds, like server.Now: a Day is 86,400,000.
    /// </summary>
    private const long Minute = 60_000, Hour = 60 * Minute, Day = 24 * Hour;

    private readonly TestServer server = new(now: 1_900_000_000_000);
    private readonly int before;

    /// <summary>
    /// The field initializer has already started the server, so its sessions can be counted before
    /// a test adds any.
    /// </summary>
    public StrangersTests() => before = Count("session");

    public void Dispose() => server.Dispose();

    [Fact]
    public void Sessions_without_a_log_in_are_removed_when_there_are_too_many()
    {
        // The guest is made before the other device shakes hands. If age alone decided, he would
        // lose his session first, yet it's the device without a log-in that gets the error.
        var (early, first) = (new Device(server.Port), server.Guest());
        early.ShakeHands();
        Parallel.For(0, 1100, _ => new Device(server.Port).ShakeHands());
        // More than 1100 sessions were begun. The upper limit shows that many are gone, the lower
        // one that not far too many are.
        Assert.InRange(Count("session"), 900, 1005);
        Assert.Equal("success", first.Beat("")["request"].str);
        Assert.Equal("error", early.Ask("ServiceTunnelTest")["c"]?.str);
    }

    [Fact]
    public async Task A_session_isnt_removed_while_its_player_is_logging_in()
    {
        var (player, others, logIn) = (server.Guest(), new List<TcpClient>(), default(Task<BSONObject>));
        player.ShakeHands();
        // While this action runs, all requests wait in line. Afterwards, the server handles those of the other devices between the steps of the log-in.
        server.World.Do(() =>
        {
            logIn = Task.Run(player.LogIn);
            for (var other = 0; other < 1100; other++)
            {
                others.Add(new TcpClient("127.0.0.1", server.Port) { ReceiveTimeout = (int)Device.Patience.TotalMilliseconds });
                // Only written here, as the replies are read after the action. A new GUID for each
                // key makes these 1100 different devices.
                others[^1].GetStream().Write(player.KeyFor(Guid.NewGuid().ToString("N")));
            }
            player.Exchange(Frame.Join(Row.Of(("c", "pelmo"))));
        });
        foreach (var other in others)
        {
            // Four bytes of a reply show that the server has got to this device. If none come, the
            // receive timeout fails the test instead of letting it hang.
            other.GetStream().ReadExactly(new byte[4]);
            other.Dispose();
        }
        Assert.NotNull(await logIn);
        Assert.Equal("success", player.Beat("")["request"]?.str);
    }

    [Fact]
    public void A_player_who_starts_the_game_again_and_again_keeps_only_his_newest_sessions()
    {
        var player = server.Guest();
        for (var start = 0; start < 60; start++)
        {
            player.ShakeHands();
            player.Exchange(player.Request("ServiceLogin", $"\"username\":\"{player.Name}\"", number: 1));
        }
        // The field's count was taken before this player existed, so 50 covers all his sessions
        // after 60 starts.
        Assert.Equal((50, true), (Count("session") - before, Count("reply") < 60));
        Assert.InRange(server.World.Do(() => server.World.Store.Ids("reply").Sum(id => server.World.Store.Find("reply", id).Print().Length)), 0, 50_000);
    }

    [Fact]
    public void An_IP_address_can_make_at_most_500_accounts_at_once_and_unused_accounts_are_removed_later()
    {
        var before = Count("account");
        var device = new Device(server.Port);
        device.ShakeHands();
        Assert.Equal(500, Enumerable.Range(0, 510).AsParallel().WithDegreeOfParallelism(30).Count(Register));
        Assert.Equal(before + 500, Count("account"));
        server.Now += 2 * Minute;
        // Two minutes make room for one more account, but not for two. Both numbers lie beyond 0
        // to 509, so their keys are new.
        Assert.Equal((true, false), (Register(1000), Register(1001)));

        server.Now += 4 * Day;
        var guest = server.Guest();
        guest.Beat("");
        server.Now += Hour;
        for (var look = 0; look < 60; look++)
        {
            guest.Beat($"\"gem\":{look}");
            server.Now += Minute;
        }
        // The 501 accounts made four days earlier no longer add up: there is room only for the new
        // guest and one other.
        Assert.InRange(Count("account"), before + 1, before + 2);
        Assert.Equal((Count("account"), 0), (Count("name"), Count("newcomer") - 1));
        Assert.All(["starts", "mail", "reports"], kind => Assert.InRange(Count(kind), 1, 3));
        Assert.Equal("success", guest.Ask("ServiceGetRank")["request"].str);

        // Shifts the number's 16 digits to letters, '0' to 'A' and '9' to 'J', so that 1000
        // becomes AAAAAAAAAAAABAAA. Different numbers thus ask for different accounts, though one
        // device sends them all.
        bool Register(int number) =>
            device.Ask("ServiceAutoRegister", $"\"permKey\":\"{string.Concat($"{number:D16}".Select(static digit => (char)(digit + 17)))}\",\"memKey\":77,\"clientLng\":\"FR\"")["request"].str == "success";
    }

    /// <summary>Guests who keep playing, have chosen a name or have met other players keep their cities. The log names only guests who are deleted.</summary>
    [Fact]
    public void Guests_who_only_had_a_look_are_forgotten_after_two_months()
    {
        using var log = new LogLines();
        string[] kinds = ["passing", "attacker", "attacked", "speaker", "member", "named", "faithful", "late"];
        var guests = kinds.ToDictionary(static kind => kind, _ => server.Guest());
        var (passing, faithful) = (guests["passing"], guests["faithful"]);
        foreach (var guest in guests.Values) guest.Beat("");
        server.Fight(guests["attacker"], guests["attacked"].Uuid);
        // A fight against a computer player doesn't count as meeting somebody: this guest is still
        // deleted.
        server.Fight(passing, server.World.Players.Computers()[0]);
        BesiegedTests.Speak(server.Server.Addresses.Chat, guests["speaker"].Uuid);
        Device.Until(() => server.World.Do(() => server.World.Store.Find("chat", "World World")?.Print().Contains(guests["speaker"].Name) == true));
        guests["member"].Found("Oak");
        guests["named"].Password = "thought up";
        guests["named"].Ask("ServiceBindAccount", "\"username\":\"Anna\",\"nation\":\"FR\"");
        for (var beat = 0; beat < 40; beat++)
        {
            server.Now += Minute;
            faithful.Beat($"\"gem\":{beat}");
            if (beat < 10) passing.Beat($"\"gem\":{beat}");
        }
        Pass(25);
        guests["late"].Beat("\"gem\":1");
        // Passing has now been away for about 65 days and late for about 40, so only passing goes.
        // Another 30 days bring late to about 70. The others, except faithful, have been away even
        // longer than late, but what they did keeps them.
        Pass(40);
        Assert.Equal("passing", Gone());
        Assert.Contains("a guest who played for 1", Assert.Single(log.Infos, line => guests.Values.Any(guest => line.Contains(guest.Name))));
        Pass(30);
        Assert.Equal("passing late", Gone());

        string Gone() => server.World.Do(() => string.Join(' ', kinds.Where(kind => server.World.Players.Find(guests[kind].Uuid) is null)));

        void Pass(int days)
        {
            server.Now += days * Day;
            for (var look = 0; look < 4; look++)
            {
                server.Now += Hour;
                faithful.Beat($"\"gem\":{server.Now}");
            }
        }
    }

    /// <summary>During the tutorial, his game sends nothing. For the server, the players' sessions are then very old, too, so their games send their keys again.</summary>
    [Fact]
    public void A_newcomer_who_is_playing_when_the_servers_clock_is_set_right_keeps_his_city()
    {
        var (learner, player) = (server.Guest(), server.Guest());
        server.Now += 365 * Day;
        for (var beat = 0; beat < 60; beat++, server.Now += Minute / 2) Beat(player, beat);
        // The learner's first beat follows 30 minutes of the other player's beats on the new
        // clock, in which the server could have deleted him.
        Beat(learner, 0);

        static void Beat(Device device, int gems)
        {
            device.BringKey();
            Assert.Equal("success", device.Beat($"\"gem\":{gems}")["request"].str);
        }
    }

    [Fact]
    public void The_server_that_the_game_itself_starts_forgets_nobody()
    {
        var (guest, now) = (server.Guest(), server.Now.Value);
        guest.Beat("");
        var unplayed = server.Guest();
        server.Server.Dispose();
        // The clock reads the variable itself, so adding to now later moves this server's time.
        using var own = new GameServer(new ServerSettings { Folder = server.Folder, Clock = () => now, ForgetsNobody = true });
        now += 100 * Day;
        var other = new Device(own.Addresses.Game);
        other.Register();
        for (var beat = 0; beat < 3; beat++, now += Minute) other.Beat($"\"gem\":{beat}");
        Assert.All([guest, unplayed], device => Assert.NotNull(own.World.Do(() => own.World.Players.Find(device.Uuid))));
    }

    private int Count(string kind) => server.World.Do(() => server.World.Store.Ids(kind).Count);
}
