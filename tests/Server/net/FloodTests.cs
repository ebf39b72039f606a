using System.Buffers.Binary;
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using Microsoft.Data.Sqlite;
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>Strangers and cheats flood the server while others play.</summary>
[Collection(ClientTrees.Name)]
public sealed class FloodTests
{
    [Theory]
    [InlineData("a name of three million letters")]
    [InlineData("a million fields")]
    [InlineData("a thousand brackets")]
    [InlineData("six million letters")]
    public void A_request_that_no_game_would_send_isnt_read(string attack)
    {
        using var server = new TestServer();
        var player = server.Guest();
        var fields = attack switch
        {
            "a name of three million letters" => $"\"username\":\"{new string('a', 3_000_000)}\"",
            "a million fields" => $"\"list\":[{string.Join(',', new int[1_000_000])}]",
            "a thousand brackets" => $"\"list\":{new string('[', 1000)}{new string(']', 1000)}",
            _ => string.Join(',', Enumerable.Range(0, 6000).Select(static at => $"\"{at}\":\"{new string('a', 1000)}\"")),
        };
        Assert.Equal("error", player.Ask("ServiceTunnelTest", fields)["c"]?.str);
        Assert.Equal("success", player.Beat("")["request"].str);
    }

    [Fact]
    public void The_server_doesnt_wait_for_a_strangers_frame_that_never_ends()
    {
        using var log = new LogLines();
        using var server = new TestServer();
        var start = new byte[100_000];
        Frame.Join(new BSONObject("{\"c\":\"bluebird\",\"i\":\"0123456789abcdef0123456789abcdef\"}")).CopyTo(start, 0);
        BinaryPrimitives.WriteInt32BigEndian(start, 60_000_000);
        HangsUp(server.Port, stream => stream.Write(start));
        Assert.Contains(log.Infos, static line => line.EndsWith("a frame that is too large"));
    }

    [Fact]
    public async Task Answers_are_delayed_only_for_whoever_guesses_passwords()
    {
        using var server = new TestServer();
        var (player, victim) = (server.Guest(), new Device(server.Port) { Password = "thought up" });
        victim.ShakeHands();
        victim.Ask("ServiceRegister", "\"username\":\"Anna\",\"nation\":\"FR\",\"permKey\":\"ABCDEFGHIJKLMNOP\",\"memKey\":7");
        Parallel.For(0, 20, _ => Guess());
        var time = Stopwatch.StartNew();
        var guesses = Enumerable.Range(0, 3).Select(_ => Task.Run(Guess)).ToArray();
        Assert.Equal("success", player.Beat("")["request"].str);
        Assert.False(Task.WhenAll(guesses).IsCompleted);
        await Task.WhenAll(guesses);
        Assert.True(time.Elapsed.TotalSeconds > 2.9);

        void Guess()
        {
            var guesser = new Device(server.Port) { Password = "wrong" };
            guesser.ShakeHands();
            Assert.Equal("authenticationFailed", guesser.Ask("ServiceLogin", "\"username\":\"Anna\"")["failReason"]?.str);
        }
    }

    [Fact]
    public void Whoever_tries_one_password_on_many_accounts_is_delayed_as_much_as_on_a_single_one()
    {
        // Systems other than Linux and Windows have only one loopback address.
        if (!OperatingSystem.IsLinux() && !OperatingSystem.IsWindows()) return;
        using var server = new TestServer();
        var names = Enumerable.Range(0, 3).Select(_ => server.Guest().Name).ToList();
        Parallel.For(0, 20, _ => Guess(names[0]));
        var time = Stopwatch.StartNew();
        Parallel.ForEach(names, Guess);
        Assert.True(time.Elapsed.TotalSeconds > 2.9);

        void Guess(string name)
        {
            var guesser = new Device(server.Port) { Password = "wrong", From = IPAddress.Parse("127.0.0.2") };
            guesser.ShakeHands();
            Assert.Equal("authenticationFailed", guesser.Ask("ServiceLogin", $"\"username\":\"{name}\"")["failReason"]?.str);
        }
    }

    [Fact]
    public async Task After_a_server_restart_players_arent_delayed_by_somebody_at_their_address_who_guesses_the_password_of_one_of_them()
    {
        using var log = new LogLines();
        using var server = new TestServer();
        var (player, friend) = (Register("Anna"), Register("Ben"));
        server.Restart();
        Parallel.For(0, 20, _ => Guess());
        var guesses = Enumerable.Range(0, 4).Select(_ => Task.Factory.StartNew(Guess, TaskCreationOptions.LongRunning)).ToArray();
        // The first of the four guesses has been tried, and the other three wait for their turn.
        Device.Until(() => log.Infos.Any(static line => line.Contains("many wrong passwords")));
        Assert.Equal("success", player.Beat("")["request"].str);
        // The friend starts his game again, so the server doesn't know his session.
        friend.ShakeHands();
        Assert.NotNull(friend.LogIn());
        Register("Carl");
        Assert.False(Task.WhenAll(guesses).IsCompleted);
        await Task.WhenAll(guesses);

        Device Register(string name)
        {
            var device = new Device(server.Port) { Name = name, Password = "thought up" };
            device.ShakeHands();
            device.Uuid = device.Ask("ServiceRegister", $"\"username\":\"{name}\",\"nation\":\"FR\",\"permKey\":\"ABCDEFGHIJKLMNOP\",\"memKey\":7")["player"]["playerInfo"]["uuid"].str;
            return device;
        }

        void Guess()
        {
            var guesser = new Device(server.Port) { Password = "wrong" };
            guesser.ShakeHands();
            Assert.Equal("authenticationFailed", guesser.Ask("ServiceLogin", "\"username\":\"Anna\"")["failReason"]?.str);
        }
    }

    /// <summary>The server has drawn the guests' passwords itself, and needn't hash them slowly.</summary>
    [Fact]
    public async Task After_a_server_restart_guests_dont_wait_until_the_passwords_of_others_are_checked()
    {
        // Systems other than Linux and Windows have only one loopback address.
        if (!OperatingSystem.IsLinux() && !OperatingSystem.IsWindows()) return;
        const int Crowd = 40;
        using var server = new TestServer();
        var (guests, named) = (Enumerable.Range(0, 5).Select(_ => server.Guest()).ToList(), new Device(server.Port) { Password = "thought up" });
        named.ShakeHands();
        named.Ask("ServiceRegister", "\"username\":\"Anna\",\"nation\":\"FR\",\"permKey\":\"ABCDEFGHIJKLMNOP\",\"memKey\":7");
        server.Restart();
        var others = Enumerable.Range(1, Crowd).Select(at => new Device(server.Port) { Password = "wrong", From = IPAddress.Parse($"127.0.1.{at}") }).ToList();
        others.ForEach(static other => other.ShakeHands());
        var done = 0;
        var checks = others.ConvertAll(other => Task.Factory.StartNew(() =>
        {
            other.Ask("ServiceLogin", "\"username\":\"Anna\"");
            Interlocked.Increment(ref done);
        }, TaskCreationOptions.LongRunning));
        Device.Until(() => done > 0);
        // A busy machine may hold up some of the guests, but hardly all of them.
        var before = await Task.WhenAll(guests.ConvertAll(guest => Task.Factory.StartNew(() => (guest.Beat(""), done).done, TaskCreationOptions.LongRunning)));
        Assert.InRange(before.Min(), 0, Crowd * 3 / 4);
        await Task.WhenAll(checks);
    }

    /// <summary>Hashing their passwords takes so long that most of them are still waiting when the server ends.</summary>
    [Fact]
    public async Task A_server_that_ends_while_a_crowd_registers_logs_no_errors()
    {
        using var log = new LogLines();
        using var server = new TestServer();
        await Task.WhenAny(Enumerable.Range(0, 2 * Environment.ProcessorCount).Select(_ => Task.Factory.StartNew(Register, TaskCreationOptions.LongRunning)).ToArray());
        server.Restart();
        // By the time that three others have registered one after another, the password that was being hashed at the end is ready, too.
        for (var other = 0; other < 3; other++) Register();
        Assert.Empty(log.Errors);

        void Register()
        {
            var device = new Device(server.Port) { Password = "thought up" };
            device.ShakeHands();
            device.Ask("ServiceRegister", $"\"username\":\"{Guid.NewGuid().ToString()[..8]}\",\"nation\":\"FR\",\"permKey\":\"ABCDEFGHIJKLMNOP\",\"memKey\":7");
        }
    }

    [Fact]
    public async Task A_new_server_that_ends_before_it_has_made_its_key_logs_no_errors()
    {
        using var log = new LogLines();
        for (var start = 0; start < 6; start++)
        {
            using var folder = new TemporaryFolder();
            using var server = new GameServer(new ServerSettings { Folder = folder.Path });
            var greeting = Task.Run(() => new Device(server.Addresses.Game).ShakeHands());
            // By the time that the last server has its key, all others have made theirs, too.
            if (start == 5) await greeting;
            else await Task.Delay(10 * start);
        }
        Assert.Empty(log.Errors);
    }

    [Fact]
    public async Task Endless_requests_from_one_address_dont_delay_players_at_other_addresses()
    {
        // Systems other than Linux and Windows have only one loopback address.
        if (!OperatingSystem.IsLinux() && !OperatingSystem.IsWindows()) return;
        const int Crowd = 100;
        using var server = new TestServer();
        var (player, crowd) = (server.Guest(), new Device(server.Port) { From = IPAddress.Parse("127.0.0.2") });
        crowd.Register();
        var (served, ended) = (0, false);
        var threads = Enumerable.Range(0, Crowd).Select(_ => Task.Factory.StartNew(() =>
        {
            for (; !ended; Interlocked.Increment(ref served)) crowd.Ask("ServiceGetCitiesData");
        }, TaskCreationOptions.LongRunning)).ToArray();
        Device.Until(() => served > 2 * Crowd);
        // On a busy machine the player himself may have to wait: then he asks again. If he shared a queue with the crowd, his request would always
        // come after all of theirs.
        var passed = int.MaxValue;
        for (var beat = 0; beat < 50 && passed > Crowd / 4; beat++)
        {
            var before = served;
            player.Beat($"\"gem\":{beat}");
            passed = served - before;
        }
        ended = true;
        await Task.WhenAll(threads);
        Assert.InRange(passed, 0, Crowd / 4);
    }

    [Fact]
    public void A_record_that_grows_without_end_is_refused_and_the_log_says_so()
    {
        using var log = new LogLines();
        using var server = new TestServer();
        var cheat = server.Guest();
        string reason = null;
        for (var beat = 0; beat < 40 && reason is null; beat++)
            reason = cheat.Beat(string.Join(',', Enumerable.Range(0, 20).Select(at => $"\"f{beat}x{at}\":\"{new string('a', 1000)}\"")))["failReason"]?.str;
        Assert.Equal("verificationFailed", reason);
        Assert.Contains(log.Infos, line => line.Contains(cheat.Name));
        Assert.InRange(cheat.LogIn()["playerInfo"].Print().Length, 10_000, 300_000);
    }

    /// <summary>The player has found everything a thousand times, built all camps and played all day, and many orders are waiting.</summary>
    [Fact]
    public void The_server_accepts_and_stores_the_fullest_city()
    {
        using var server = new TestServer();
        var player = server.Guest();
        var whole = player.LogIn();
        var record = Row.Each(DatabasePart.Uploaded.Select(static part => part.Name), part => Grown(whole[part]));
        for (var at = 1; at <= 36; at++)
            record["buildings"].SetField($"{at}", new BSONObject("""{"lv":20,"type":"Intelligence","training":true,"trainingType":"heavyInfantry","trainingAmount":2000,"harvestTime":1800000000000,"upgrading":true,"upgradeUntil":1800000000000,"maxUnitQuene":220,"x":-1000,"y":1200,"z":0,"rx":0,"ry":0,"rz":0,"sx":1,"sy":1,"sz":1}"""));
        record["bet"].SetField("prizes", Row.Each("", 1, 100, static _ => Row.Of(("type", "compoundScroll"), ("amount", 1), ("index", "compoundScroll12"))));
        foreach (var field in whole["playerInfo"].keys.Where(static field => field is not "items")) record.With((field, Grown(whole["playerInfo"][field])));
        record.SetField("orders", Row.Each("00000000-0000-0000-0000-0000000000", 10, 50, static _ =>
            Row.Of(("command", "uploadCityBattleDetails"), ("request", Row.Each(Names.Units, static _ => Row.Of(("own", 1000)))), ("takes", Row.Of(("tsCost", 10_000))), ("at", 1_800_000_000_000))));
        record.SetField("syncKeys", Row.Each("00000000-0000-0000-0000-00000000", 1000, 5000, static at => 1_800_000_000_000 + at).With(("logIn", 4_000_000_000_000)));
        Assert.Equal("success", player.Beat(record.Print()[1..^1])["request"].str);
        var kept = player.LogIn()["playerInfo"]["syncKeys"];
        Assert.Equal((true, false), (kept.HasField("00000000-0000-0000-0000-000000005000"), kept.HasField("00000000-0000-0000-0000-000000001000")));

        static BSONObject Grown(BSONObject tree) =>
            tree.IsObject ? Row.Each(tree.keys, field => Grown(tree[field])) : tree is { IsNumber: true, n: < 1000 } ? new BSONObject(1000) : tree;
    }

    /// <summary>The guest's device invents data for every part of his record. The next heartbeat that makes sense is still accepted.</summary>
    [Fact]
    public void A_guest_who_invents_data_can_store_only_a_little_more_than_an_honest_player()
    {
        using var server = new TestServer(now: 1_900_000_000_000);
        var (cheat, beats) = (new Device(server.Port), 0);
        cheat.Register();
        foreach (var part in DatabasePart.Uploaded.Select(static part => part.Name).Append("playerInfo"))
            for (var letters = 250_000; letters > 1000; letters = letters * 2 / 3)
            {
                var made = string.Join(',', Enumerable.Range(0, letters / 1000 + 1).Select(at => $"\"{letters}x{at}\":\"{new string('a', Math.Min(letters, 1000))}\""));
                Beat(part == "playerInfo" ? made : $"\"{part}\":{{{made}}}");
            }
        for (var at = 0; at < 30; at++)
        {
            Beat($"\"nationPrize\":{{\"umid\":\"{at}\",\"msgType\":\"NationMission\",\"msg\":\"{new string('a', 1000)}\"}}");
            Beat($"\"spyReports\":[{{\"urid\":\"{at}\",\"mode\":\"spyMarch\",\"msg\":\"{new string('a', 1000)}\"}}]");
            cheat.Ask("ServiceUploadTranslation", $"\"lng\":\"DE\",\"key\":\"Quote{at}\",\"value\":\"{new string('a', 500)}\"");
        }
        Beat($"\"syncKeys\":{{{string.Join(',', Enumerable.Range(0, 5000).Select(static at => $"\"{at}\":{at}"))}}}");
        Assert.Equal("success", Beat("\"gem\":77")["request"].str);
        Assert.Equal(77, cheat.LogIn()["playerInfo"]["gem"].n);

        using var file = new SqliteConnection($"Data Source={Path.Combine(server.Folder, "world.db")};Pooling=False");
        file.Open();
        using var stored = file.CreateCommand();
        stored.CommandText = $"SELECT sum(length(tree)) FROM trees WHERE id >= '{cheat.Uuid}' AND id < '{cheat.Uuid}!'";
        Assert.InRange((long)stored.ExecuteScalar()!, 100_000, 200_000);

        BSONObject Beat(string data) => cheat.Beat($"\"clientVersion\":\"{++beats}\",{data}");
    }

    [Fact]
    public void A_device_that_never_reads_the_chat_is_disconnected()
    {
        using var log = new LogLines();
        using var server = new TestServer();
        var player = server.Guest();
        server.World.Do(() =>
        {
            var messages = Row.List();
            for (var said = 0; said < 50; said++) messages.Add(Row.Of(("Content", Convert.ToHexString(RandomNumberGenerator.GetBytes(250))), ("TS", server.World.Now)));
            server.World.Store.Keep("chat", "World World", Row.Of(("messages", messages)));
        });
        var message = Gzip.Pack(Encoding.UTF8.GetBytes($"{{\"Type\":\"Cmd\",\"Cmd\":\"Sub\",\"Channel\":\"World\",\"GID\":\"World\",\"SenderID\":\"{player.Uuid}\"}}"));
        var frame = new byte[4 + message.Length];
        BinaryPrimitives.WriteInt32BigEndian(frame, message.Length);
        message.CopyTo(frame, 4);
        HangsUp(server.Server.Addresses.Chat, stream =>
        {
            for (var i = 0; i < 2000; i++) stream.Write(frame);
        });
        Assert.Contains(log.Infos, static line => line.EndsWith("more news, as nobody reads them"));
    }

    [Fact]
    public void Field_names_cant_be_chosen_so_that_their_hashes_collide()
    {
        // The names differ in the highest bit of a few letters, and the letters after them cancel that difference: a hash that only rotates and
        // multiplies can't tell such names apart.
        var names = Enumerable.Range(0, 1 << 15).Select(static number => string.Concat(Enumerable.Range(0, 15).Select(bit => (number >> bit & 1) == 0 ? "aaa\u0061aaaa" : "aaa\u8061qaaa"))).ToArray();
        var plain = Enumerable.Range(0, names.Length).Select(static number => new string('a', 112) + number.ToString("D8")).ToArray();
        Assert.InRange(Quickest(names) / Quickest(plain), 0, 50);

        static double Quickest(string[] names) => Enumerable.Range(0, 3).Min(_ => Fill(names));

        static double Fill(string[] names)
        {
            var time = Stopwatch.StartNew();
            var tree = BSONObject.obj;
            foreach (var name in names) tree.SetField(name, 1);
            Assert.Equal(names.Length, tree.Count);
            return time.Elapsed.TotalMilliseconds;
        }
    }

    /// <summary>Opens a connection, lets the test write to it, and waits until the server closes it.</summary>
    private static void HangsUp(int port, Action<NetworkStream> talk)
    {
        using var client = new TcpClient("127.0.0.1", port) { ReceiveBufferSize = 4096, ReceiveTimeout = (int)Device.Patience.TotalMilliseconds };
        try
        {
            talk(client.GetStream());
            while (client.GetStream().Read(new byte[1 << 16]) > 0)
            {
            }
        }
        catch (IOException failure) when (failure.InnerException is SocketException { SocketErrorCode: SocketError.ConnectionReset or SocketError.ConnectionAborted or SocketError.Shutdown })
        {
        }
    }
}
