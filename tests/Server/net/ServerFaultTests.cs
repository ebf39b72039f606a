/*
 * Puts a running server under broken, forged or badly timed traffic and checks that it still
 * answers, keeps its records and lets players in. Tests that look into the world or change the
 * notices use a TestServer, while those that need a kill or a limit on open files start a
 * ServerProgram on a temporary folder. A Device plays the client, and Frame packs and splits what
 * goes over the wire. Where the server has to survive something, the disturbance comes first and
 * an ordinary request or a look at the stored record afterwards gives the verdict.
 */
using System.Net;
using System.Net.Sockets;
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>What comes over the wire may be anything, and the server may end at any moment.</summary>
public sealed class ServerFaultTests
{
    [Fact]
    public void Garbage_and_incomplete_frames_dont_stop_the_server()
    {
        using var server = new TestServer();
        var device = server.Guest();
        // The frame itself is valid, with the guest's session in the naked part and the rest
        // sealed with his key, so only the cut or the damage can spoil it.
        var frame = Frame.Join(new BSONObject($"{{\"c\":\"bluebird\",\"i\":\"{device.Session}\"}}"), Frame.Seal(new BSONObject("{\"serviceClass\":\"ServiceTunnelTest\"}"), device.Key));
        var random = new Random(1);
        // The upper bound is exclusive, so even the longest piece lacks the frame's last byte and
        // must stay without an answer.
        Parallel.For(0, frame.Length, cut =>
        {
            Assert.Empty(device.Send(frame[..cut]));

            // The parallel iterations share the frame, so each damages a copy. XOR with a value
            // other than zero is sure to change the byte. What comes back isn't checked, because
            // it depends on which part was hit.
            var damaged = frame.ToArray();
            damaged[cut] ^= 0x55;
            device.Send(damaged);
        });
        foreach (var port in new[] { server.Port, server.Server.Addresses.Chat, server.Server.Addresses.RealTime })
            for (var i = 0; i < 50; i++)
            {
                var noise = new byte[random.Next(200)];
                random.NextBytes(noise);
                // Noise with an even number gets a matching length in front, so that it passes for
                // a complete frame and its content must be dealt with. For example, 150 bytes
                // begin with 0, 0, 0, 146. The longest noise has 199 bytes, so the length fits
                // into one byte.
                if (noise.Length > 4 && i % 2 == 0) (noise[0], noise[1], noise[2], noise[3]) = (0, 0, 0, (byte)(noise.Length - 4));
                new Device(port).Send(noise);
            }
        // The guest's session from before the noise has to work still, not just the server.
        Assert.Equal("ABCDEFGHIJKLMNOP", device.Ask("ServiceGetKey")["permKey"].str);
    }

    [Theory]
    [InlineData("{\"c\":\"sandbird\",\"i\":\"\",\"r\":\"AAAA\"}", "error")]
    [InlineData("{\"c\":\"bluebird\",\"i\":\"0123456789abcdef0123456789abcdef\"}", "error")]
    [InlineData("{\"c\":\"nonsense\"}", "error")]
    [InlineData("{\"c\":\"pelmo\"}", "pelmo")]
    public void Even_a_frame_that_makes_no_sense_gets_an_answer_if_it_is_complete(string naked, string stage)
    {
        using var server = new TestServer();
        var body = System.Text.Encoding.UTF8.GetBytes(naked).Concat(Frame.Delimiter.ToArray()).ToArray();
        // The length is written by hand into the last of four bytes, so the body must stay below
        // 256 bytes. A longer test case would announce a wrong length.
        var reply = Frame.Split(new Device(server.Port).Exchange([0, 0, 0, (byte)body.Length, .. body])).Naked;
        Assert.Equal(stage, reply["c"].str);
    }

    [Fact]
    public void A_client_learns_that_the_server_is_closed_and_where_to_get_a_newer_version()
    {
        using var server = new TestServer();
        server.Server.Notices.GlobalSettings = new BSONObject("{\"globalStatus\":false,\"maintainHours\":\"2\"}");
        server.Server.Notices.UpgradeAddress = "store";
        // The device hasn't shaken hands, so the notice must reach a client that has no session
        // yet.
        var reply = Frame.Split(new Device(server.Port).Exchange(Frame.Join(new BSONObject("{\"c\":\"bluemoon\",\"v\":\"0\"}")))).Naked;
        Assert.Equal(("2", false, "store"), (reply["globalSettings"]["maintainHours"].str, reply["versionAllow"].b, reply["lastestURL"].str));
    }

    [Fact]
    public void Nobody_can_change_a_players_record_without_both_the_password_and_the_sessions_key()
    {
        using var server = new TestServer();
        var owner = server.Guest();
        var before = Text(owner);

        var stranger = new Device(server.Port);
        // The handshake gives the stranger a valid session and key of his own, so in the loop
        // below only the password is wrong.
        stranger.ShakeHands();
        foreach (var password in new[] { "", "wrong" })
        {
            (stranger.Uuid, stranger.Name, stranger.Password) = (owner.Uuid, owner.Name, password);
            foreach (var (service, fields) in new[]
            {
                ("ServiceHeartbeat", $"\"playerData\":{{\"gem\":999}},\"heartbeatInitSession\":\"{stranger.Session}\""), ("ServiceUpdateGem", "\"gem\":999"),
                ("ServiceUploadSyncData", "\"syncKey\":\"k\",\"reduceData\":{\"gem\":50}"), ("ServiceGetKey", ""), ("ServiceLogin", $"\"username\":\"{owner.Name}\""),
                ("ServiceBindAccount", "\"username\":\"thief\",\"nation\":\"FR\",\"invitationCode\":\"\",\"longitude\":0,\"latitude\":0"),
                ("ServiceInitRTSSession", "\"sessionKey\":\"x\""),
            })
                Assert.Equal("authenticationFailed", stranger.Ask(service, fields)["failReason"]?.str);
        }

        // The stranger names the owner's session, but encrypts with a different key.
        (stranger.Session, stranger.Password) = (owner.Session, owner.Password);
        // Now the password is right and the key is wrong. The refusal comes as an error in the
        // naked part, not as a failReason.
        Assert.Equal("error", stranger.Ask("ServiceUpdateGem", "\"gem\":999")["c"].str);
        Assert.Equal(before, Text(owner));

        // Logs in as the owner and prints the whole reply, so that a change to any field left in
        // it shows up as a different text.
        static string Text(Device device)
        {
            var player = device.LogIn();
            // These two fields are different after each log-in.
            player["playerInfo"].RemoveField("serverTime");
            player["playerInfo"].RemoveField("syncKeys");
            return player.Print();
        }
    }

    [Fact]
    public void Merely_naming_a_session_doesnt_change_the_address_noted_for_it()
    {
        using var server = new TestServer();
        var (owner, stranger) = (new Device(server.Port), new Device(server.Port));
        owner.ShakeHands();
        stranger.ShakeHands();
        // The stranger keeps his own key, so the server can't open what he sends under the owner's
        // session.
        stranger.Session = owner.Session;
        Assert.Equal("error", stranger.Ask("ServiceTunnelTest")["c"].str);
        // The handshake alone notes no address either. Only the owner's request below, sealed with
        // the right key, does.
        Assert.Null(place());
        owner.Ask("ServiceTunnelTest");
        Assert.Equal("127.0.0.1", place());

        string place() => server.World.Do(() => server.World.Store.Find("session", owner.Session)["from"]?.str);
    }

    [Fact]
    public void A_killed_server_knows_everything_when_it_starts_again()
    {
        using var folder = new TemporaryFolder();
        using var first = new ServerProgram(folder.Path);
        var device = new Device(first.Port);
        device.Register();
        device.Beat("\"gem\":42,\"money\":{\"curPoints\":7,\"maxPoints\":8,\"doubleUntil\":0}");
        first.Kill();

        // The session has to survive the restart, because a client makes its handshake only once, when the game starts.
        using var second = new ServerProgram(folder.Path);
        // Only the port changes. The device goes on with the session and key it got from the first
        // server.
        device.Port = second.Port;
        Assert.Equal("success", device.Beat("\"broCoin\":5")["request"].str);
        var info = device.LogIn()["playerInfo"];
        // The first two values were uploaded before the kill and the third after it, so the
        // restarted server must have merged the new upload into the old record.
        Assert.Equal((42, 7, 5), (info["gem"].n, info["money"]["curPoints"].n, info["broCoin"].n));
    }

    [Fact]
    public void No_two_servers_share_a_port()
    {
        using var folder = new TemporaryFolder();
        using var server = new TestServer();
        // The second server has its own folder, so the port is all they compete for. Dispose runs
        // only if the constructor wrongly succeeds, and then Assert.Throws fails.
        Assert.Equal(SocketError.AddressAlreadyInUse, Assert.Throws<SocketException>(() => new GameServer(new ServerSettings { Folder = folder.Path, GamePort = server.Port }).Dispose()).SocketErrorCode);
    }

    [Fact]
    public void A_damaged_record_in_the_world_doesnt_keep_a_players_progress_from_being_stored()
    {
        using var server = new TestServer(now: 1_900_000_000_000);
        var player = server.Guest();
        player.Beat("");
        server.World.Do(() => server.World.Store.Keep("siege", CityPlace.All.Keys.First(), BSONObject.obj));
        for (var gems = 7; gems < 10; gems++)
        {
            server.Now += 60_000;
            Assert.Equal("success", player.Beat($"\"gem\":{gems}")["request"].str);
            // The stored record is read as well, because the answer "success" alone doesn't prove
            // that the gems were kept.
            Assert.Equal(gems, server.World.Do(() => server.World.Players.Find(player.Uuid)["playerInfo"]["gem"].n));
        }
    }

    [Fact]
    public void Silent_connections_shut_nobody_out()
    {
        if (OperatingSystem.IsWindows()) return;
        using var folder = new TemporaryFolder();
        using var program = new ServerProgram(folder.Path, "ulimit -n 400");
        // ToList opens all connections at once and keeps them. With 1000 of them against a limit
        // of 400 open files, the server can't hold them all.
        var silent = Enumerable.Range(0, 1000).Select(_ => new TcpClient("127.0.0.1", program.Port)).ToList();
        var device = new Device(program.Port);
        for (var visit = 0; visit < 3; visit++) Assert.Equal("FR", device.Register()["playerInfo"]["nation"].str);
        foreach (var connection in silent) connection.Dispose();
        Assert.Equal("success", device.Beat("")["request"].str);
    }

    [Theory]
    [InlineData(40, false)]
    [InlineData(1, true)]
    public void Friends_at_one_address_stay_in_the_chat_while_a_stranger_opens_connections(int addresses, bool speaks)
    {
        // Systems other than Linux have only one loopback address, or no such limit.
        if (!OperatingSystem.IsLinux()) return;
        using var folder = new TemporaryFolder();
        using var program = new ServerProgram(folder.Path, "ulimit -n 400");
        var welcome = Frame.Split(new Device(program.Port).Exchange(Frame.Join(new BSONObject("{\"c\":\"pelmo\"}")))).Naked;
        // The chat's port is whatever follows the last @ in the address.
        var chat = int.Parse(welcome["msgServerURI"].str.Split('@')[^1]);
        var friends = Enumerable.Range(0, 20).Select(_ => Open(2)).ToList();
        Assert.All(friends, static friend => Assert.True(IsAnswered(friend)));
        var strangers = new List<TcpClient>();
        for (var at = 0; at < 400; at++)
        {
            strangers.Add(Open(3 + at % addresses));
            if (speaks) IsAnswered(strangers[^1]);
            using var friend = Open(2);
            // This short visit may go unanswered. Only the 20 friends who were there from the
            // start must keep their connections.
            IsAnswered(friend);
        }
        Assert.All(friends, static friend => Assert.True(IsAnswered(friend)));
        foreach (var connection in friends.Concat(strangers)) connection.Dispose();

        TcpClient Open(int address)
        {
            var client = new TcpClient(new IPEndPoint(IPAddress.Parse($"127.0.0.{address}"), 0));
            client.Connect(IPAddress.Loopback, chat);
            return client;
        }

        static bool IsAnswered(TcpClient client)
        {
            var message = Gzip.Pack("{\"Type\":\"Heartbeat\"}"u8.ToArray());
            try
            {
                client.GetStream().Write([0, 0, 0, (byte)message.Length, .. message]);
                // Read returns 0 when the server has closed the connection in an orderly way, and
                // throws an IOException when it was reset. Both count as no answer.
                return client.GetStream().Read(new byte[1000]) > 0;
            }
            catch (IOException)
            {
                return false;
            }
        }
    }
}
