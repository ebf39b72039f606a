using System.Net;
using System.Net.Sockets;
using System.Reflection;
using System.Text;
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class ChatTests : IDisposable
{
    private readonly TemporaryFolder folder = new();
    private GameServer server;

    public ChatTests() => server = new GameServer(new ServerSettings { Folder = folder.Path, ReadyCities = true });

    public void Dispose()
    {
        server.Dispose();
        folder.Dispose();
    }

    [Fact]
    public void Messages_arrive_whole_no_matter_where_the_network_splits_them()
    {
        var frames = Frames("{\"Type\":\"MsgHistory\",\"Channel\":\"World\"}", Said("World", "World", "one"), "no tree", Said("Nation", "FR", "zwei"), "{}", Said("World", "World", "三"));
        for (var cut = 0; cut <= frames.Length; cut++)
        {
            using var player = new ChatPlayer();
            player.Chat.Hear(frames[..cut]);
            player.Chat.Hear(frames[cut..]);
            Assert.Equal("one三 zwei", Texts(player.Chat.worldMsgReceived) + " " + Texts(player.Chat.nationMsgReceived));
        }

        using var slow = new ChatPlayer();
        foreach (var piece in frames) slow.Chat.Hear([piece]);
        Assert.Equal("one三", Texts(slow.Chat.worldMsgReceived));
    }

    [Fact]
    public void Messages_of_other_brotherhoods_are_ignored_and_each_new_message_trims_its_channel_to_fifty()
    {
        using var player = new ChatPlayer(ubid: "b1");
        var history = string.Join(',', Enumerable.Range(0, 80).Select(n => "{\"Content\":\"" + n + ",\"}"));
        player.Chat.Hear(Frames("{\"Type\":\"MsgHistory\",\"GID\":\"b1\",\"Channel\":\"Brotherhood\",\"MsgHistory\":[" + history + "]}"));
        Assert.Equal(80, player.Chat.broMsgReceived.Count);
        player.Chat.Hear(Frames(Said("Brotherhood", "b2", "spy"), Said("Brotherhood", "b1", "last")));
        Assert.Equal(50, player.Chat.broMsgReceived.Count);
        Assert.Equal(("31,", "last"), (player.Chat.broMsgReceived[0]["Content"].str, player.Chat.broMsgReceived[49]["Content"].str));
        Assert.True(player.Game.u.ctlNoticeSystem.newBroChatReceived);
    }

    [Fact]
    public void A_newcomer_reads_what_other_players_wrote_before_the_server_restarted()
    {
        using var anna = new ChatPlayer(server);
        using var ben = new ChatPlayer(server);
        Until(() => anna.IsIn && ben.IsIn, anna, ben);
        anna.Say("hello \"world\"");
        ben.Say("salut", "Nation", "FR");
        Until(() => Texts(ben.Chat.worldMsgReceived) != "" && Texts(anna.Chat.nationMsgReceived) != "", anna, ben);
        var heard = ben.Chat.worldMsgReceived[0];
        Assert.Equal(("hello 'world'", anna.Game.d.uuid, "FR", 1), (heard["Content"].str, heard["SenderID"].str, heard["SenderNation"].str, heard["SenderVIPLv"].n));

        var ports = server.Addresses;
        server.Dispose();
        server = SamePort.Start(() => new GameServer(new ServerSettings { Folder = folder.Path, GamePort = ports.Game, ChatPort = ports.Chat }));
        using var carl = new ChatPlayer(server);
        Until(() => Texts(carl.Chat.worldMsgReceived) == "hello 'world'", carl);

        // Players who were connected to the old server find the new one by themselves.
        carl.Say("again");
        Until(() => anna.IsIn && Texts(anna.Chat.worldMsgReceived).EndsWith("again"), anna, carl);
    }

    /// <summary>The connection breaks after a number of steps: before the line has been sent, while it is being sent, or after it has arrived.</summary>
    [Fact]
    public void A_paid_line_is_published_exactly_once_no_matter_when_the_connection_breaks()
    {
        using var anna = new ChatPlayer(server, "b1");
        using var ben = new ChatPlayer(server);
        Belongs(anna, "b1");
        Until(() => anna.IsIn && ben.IsIn && IsHeard("b1"), anna, ben);
        var expected = new List<string>();
        foreach (var steps in new[] { 0, 1, 3, 20 })
        {
            anna.Chat.addLine(Row.Of(("Type", "Cmd"), ("Cmd", "Pub"), ("GID", "World"), ("Channel", "World"), ("Content", $"paid {steps}")), isFree: false);
            for (var step = 0; step < steps; step++) anna.Chat.update();
            anna.Chat.commandFailed();
            // When the server has noticed that the connection is broken, everything that was still on its way has arrived.
            Until(() => !IsHeard("b1"), ben);
            Until(() => anna.Game.At("playerInfo")["paidLines"].Count == 0 && Texts(ben.Chat.worldMsgReceived).Contains($"paid {steps}"), anna, ben);
            expected.Add($"paid {steps}");
        }
        Until(() => anna.IsIn, anna, ben);
        Assert.Equal(expected, ben.Chat.worldMsgReceived.list.Select(message => message["Content"].str).Where(text => text.StartsWith("paid")));
    }

    /// <summary>After a failure of the network, a line could still arrive over the old connection, although the game has sent it again.</summary>
    [Fact]
    public void When_a_player_connects_again_the_connection_that_he_has_given_up_is_closed()
    {
        using var anna = new ChatPlayer(server);
        anna.Game.r.tempkeyArray = anna.Device.Key;
        anna.Say("here");
        Until(() => anna.IsIn && Texts(anna.Chat.worldMsgReceived) == "here", anna);
        using var abandoned = anna.Chat.client;
        anna.Chat.client = null;
        anna.Chat.commandFailed();
        Until(() => anna.IsIn, anna);
        // If the connection stayed open, this would throw an exception after ten seconds.
        abandoned.ReceiveTimeout = 10_000;
        while (abandoned.GetStream().Read(new byte[1024]) > 0)
        {
        }
    }

    /// <summary>When the network works again, a line may arrive over the old connection at the same moment as the player connects again.</summary>
    [Fact]
    public void A_line_that_is_late_on_a_connection_that_the_player_has_given_up_is_published_only_once()
    {
        using var anna = new ChatPlayer(server);
        anna.Game.r.tempkeyArray = anna.Device.Key;
        Until(() => anna.IsIn, anna);
        var expected = Enumerable.Range(0, 12).Select(number => $"late {number}").ToList();
        foreach (var line in expected)
        {
            var abandoned = anna.Chat.client;
            server.World.Do(() =>
            {
                anna.Chat.addLine(Row.Of(("Type", "Cmd"), ("Cmd", "Pub"), ("GID", "World"), ("Channel", "World"), ("Content", line)), isFree: false);
                Until(() => anna.IsIn, anna);
                anna.Chat.client = null;
                anna.Chat.commandFailed();
                Until(() => anna.IsIn, anna);
                Thread.Sleep(20);
            });
            Until(() => anna.Game.At("playerInfo")["paidLines"].Count == 0 && anna.IsIn, anna);
            abandoned.Dispose();
        }
        Assert.Equal(expected, anna.Chat.worldMsgReceived.list.Select(message => message["Content"].str).Where(text => text.StartsWith("late")));
    }

    /// <summary>When the network works again, the server may accept the connections in any order, and read what has waited in them in any order.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task A_connection_that_the_player_has_given_up_cant_close_the_one_that_he_uses(bool isAcceptedLast)
    {
        using var anna = new ChatPlayer(server);
        using var one = new TcpClient("127.0.0.1", server.Addresses.Chat);
        using var two = new TcpClient("127.0.0.1", server.Addresses.Chat);
        var (abandoned, present) = isAcceptedLast ? (two, one) : (one, two);
        Assert.Equal("Heartbeat", await Answer(abandoned, Shown(1, "Heartbeat")));
        Assert.Equal("MsgHistory", await Answer(present, Shown(2, "Cmd")));
        await Assert.ThrowsAnyAsync<IOException>(() => Answer(abandoned, Message("Cmd")));
        Assert.Equal("Heartbeat", await Answer(present, Message("Heartbeat")));

        BSONObject Message(string type) => Row.Of(("Type", type), ("Cmd", "Sub"), ("Channel", "World"), ("GID", "World"), ("SenderID", anna.Device.Uuid));
        BSONObject Shown(long time, string type) => Message(type).With(("SessionTime", time), ("SessionCode", SessionCode.Of(time, anna.Device.Key)));

        async Task<string> Answer(TcpClient connection, BSONObject message)
        {
            await connection.GetStream().WriteAsync(Frames(message.Print()));
            return Read(await Wire.Read(connection.GetStream()))["Type"].str;
        }
    }

    [Fact]
    public void Only_members_hear_their_brotherhood_and_nobody_can_post_as_another_player()
    {
        using var member = new ChatPlayer(server);
        using var stranger = new ChatPlayer(server, "b1");
        Belongs(member, "b1");
        Until(() => member.IsIn && stranger.IsIn, member, stranger);
        member.Game.At("interact").SetField("ubid", "b1");
        member.Chat.update();
        Until(() => member.IsIn, member);
        stranger.Say("let me in", "Brotherhood", "b1");
        stranger.Game.d.uuid = "nobody";
        stranger.Say("ghost");
        member.Say("secret", "Brotherhood", "b1");
        member.Say("open");
        Until(() => Texts(stranger.Chat.worldMsgReceived) != "" && Texts(member.Chat.broMsgReceived) != "", member, stranger);
        Assert.Equal(("open", "", "secret"), (Texts(stranger.Chat.worldMsgReceived), Texts(stranger.Chat.broMsgReceived), Texts(member.Chat.broMsgReceived)));
    }

    [Fact]
    public void Once_a_player_has_sent_his_session_code_nobody_else_at_the_same_address_can_post_as_him()
    {
        using var anna = new ChatPlayer(server);
        using var ghost = new ChatPlayer(server);
        anna.Game.r.tempkeyArray = anna.Device.Key;
        Until(() => anna.IsIn && ghost.IsIn, anna, ghost);
        anna.Say("one");
        Until(() => Texts(anna.Chat.worldMsgReceived) == "one", anna);
        ghost.Game.d.uuid = anna.Game.d.uuid;
        ghost.Say("ghost");
        // The ghost repeats a code that he has copied from Anna's connection.
        var time = anna.Game.d.serverTime;
        ghost.Chat.addMsg(Row.Of(("Type", "Cmd"), ("Cmd", "Pub"), ("GID", "World"), ("Channel", "World"), ("Content", "echo"), ("SessionTime", time), ("SessionCode", SessionCode.Of(time, anna.Device.Key))));
        Until(() => ghost.IsIn, ghost);

        // Anna's connection breaks. The next one has a new code.
        anna.Chat.commandFailed();
        Until(() => anna.IsIn, anna);
        anna.Say("two");
        Until(() => Texts(anna.Chat.worldMsgReceived).EndsWith("two"), anna);
        Assert.Equal("onetwo", Texts(anna.Chat.worldMsgReceived));

        // Anna now plays on another device, with a client that sends no codes.
        anna.Game.r.tempkeyArray = null;
        anna.Device.ShakeHands();
        anna.Device.Ask("ServiceLogin", $"\"username\":\"{anna.Device.Name}\"");
        anna.Chat.commandFailed();
        Until(() => anna.IsIn, anna);
        anna.Say("three");
        Until(() => Texts(anna.Chat.worldMsgReceived) == "onetwothree", anna);
    }

    [Fact]
    public void A_player_who_hasnt_played_for_hours_isnt_heard()
    {
        using var server = new TestServer();
        using var gone = new ChatPlayer(server.Server);
        Until(() => gone.IsIn, gone);
        gone.Say("here");
        // When this player receives his own line, the server has handled everything that he sent before.
        Until(() => Texts(gone.Chat.worldMsgReceived).Contains("here"), gone);
        server.Now = TestTime.Now + 7_200_000;
        gone.Say("ghost");
        Until(() => gone.IsIn, gone);
        using var player = new ChatPlayer(server.Server);
        Until(() => player.IsIn, player);
        player.Say("open");
        // Other players are still heard.
        Until(() => Texts(player.Chat.worldMsgReceived).Contains("open"), player, gone);
        Assert.DoesNotContain("ghost", Texts(player.Chat.worldMsgReceived));
    }

    [Fact]
    public void The_chat_leaves_a_silent_server_after_fifteen_seconds_and_tries_again_less_and_less_often()
    {
        using var player = new ChatPlayer();
        using var held = ConnectInVain(player);
        while (player.Chat.isConnected) player.Chat.update();
        // The chat sends its first heartbeat after three seconds, and waits fifteen more for the answer.
        Assert.InRange(player.Chat.timer, 18, 24);

        var attempts = new List<double>();
        for (var times = 0; attempts.Count < 8; player.Chat.update())
        {
            if (player.Chat.retryTimes == times) continue;
            times = player.Chat.retryTimes;
            attempts.Add(player.Chat.timer);
        }
        Assert.Equal([5, 10, 15, 20, 25, 30, 30], attempts.Zip(attempts.Skip(1), (a, b) => Math.Round(b - a)));
    }

    /// <summary>However fast the player types, the server gets one heartbeat at a time.</summary>
    [Fact]
    public async Task After_each_line_a_heartbeat_shows_whether_the_connection_is_dead_so_the_line_is_soon_sent_over_a_new_one()
    {
        using var player = new ChatPlayer();
        using var held = ConnectInVain(player);
        player.Chat.heartbeatTimer = player.Chat.timer + 33;
        var written = player.Chat.timer;
        for (var line = 0; line < 5; line++)
        {
            player.Chat.addLine(Row.Of(("Type", "Cmd"), ("Cmd", "Pub"), ("GID", "World"), ("Channel", "World"), ("Content", $"{line}")), isFree: false);
            for (var step = 0; step < 20; step++) player.Chat.update();
        }
        while (player.Chat.isConnected) player.Chat.update();
        Assert.InRange(player.Chat.timer - written, 14, 16);

        var heartbeats = 0;
        for (var isLast = false; !isLast;)
        {
            var message = Read(await Wire.Read(held.GetStream()));
            if (message["Type"].str == "Heartbeat") heartbeats++;
            isLast = message["Content"]?.str == "4";
        }
        Assert.Equal(1, heartbeats);
    }

    /// <summary>A single wrong bit in the unencrypted part of a handshake can change the server's address. Here, an earlier reply had the right one.</summary>
    [Fact]
    public void If_the_chat_servers_address_arrives_damaged_the_chat_goes_back_to_the_address_that_it_had_before()
    {
        using var server = new TestServer();
        using var player = new ChatPlayer(server.Server);
        var link = player.Game.r;
        _ = new ResponseData(link, Frame.Join(new BSONObject($$"""{"c":"bluemoon","sessionID":"s","xmlPubicKey":"k","xioServerURI":"127.0.0.1@{{server.Port}}","msgServerURI":"127.0.0.1@1"}"""))[Frame.LengthSize..]);
        Assert.Equal(1, link.msgServerPort);
        Until(() => player.IsIn, player);
        Assert.Equal(server.Server.Addresses.Chat, link.msgServerPort);
    }

    /// <summary>
    /// Small steps get lost when they are added to a large number. If the clock never started over, it would stand still after a week, and the chat
    /// would never connect again.
    /// </summary>
    [Fact]
    public void The_chats_clock_still_runs_at_the_right_speed_after_thirty_hours()
    {
        using var player = new ChatPlayer();
        player.Game.r.msgServerAddr = "";
        for (var steps = 0; steps < 30 * 3600 / 0.02; steps++) player.Chat.update();
        player.Chat.heartbeatTimer = player.Chat.timer + 33;
        var waited = 0;
        for (; player.Chat.timer <= player.Chat.heartbeatTimer && waited < 5000; waited++) player.Chat.update();
        Assert.InRange(waited * 0.02, 32.5, 33.5);
    }

    /// <summary>Connects the chat to a server that never answers. After that, no server can be reached.</summary>
    private static TcpClient ConnectInVain(ChatPlayer player)
    {
        using var silent = new TcpListener(IPAddress.Loopback, 0);
        silent.Start();
        (player.Game.r.msgServerAddr, player.Game.r.msgServerPort) = ("127.0.0.1", ((IPEndPoint)silent.LocalEndpoint).Port);
        Until(() => player.Chat.isConnected, player);
        return silent.AcceptTcpClient();
    }

    private void Belongs(ChatPlayer player, string brotherhood) => server.World.Do(() =>
    {
        var account = server.World.Players.Find(player.Game.d.uuid);
        account["interact"].SetField("ubid", brotherhood);
        account.Keep("interact");
    });

    /// <summary>
    /// Whether the server still has a listener in a brotherhood's channel. It does until it notices that the listener's connection is broken.
    /// </summary>
    private bool IsHeard(string brotherhood)
    {
        var chat = typeof(World).GetProperty("Chat", BindingFlags.Instance | BindingFlags.NonPublic).GetValue(server.World);
        return (bool)chat.GetType().GetMethod("IsHeard").Invoke(chat, [("Brotherhood", brotherhood)]);
    }

    private static string Said(string channel, string gid, string text) =>
        "{\"Type\":\"Msg\",\"GID\":\"" + gid + "\",\"Channel\":\"" + channel + "\",\"Content\":\"" + text + "\"}";

    private static byte[] Frames(params string[] messages)
    {
        var chat = new ActiveX();
        return [.. messages.SelectMany(text => chat.addLength(chat.compress(Encoding.UTF8.GetBytes(text))))];
    }

    private static BSONObject Read(byte[] frame) => new(Encoding.UTF8.GetString(new ActiveX().decompress(frame[Frame.LengthSize..])));

    private static string Texts(BSONObject messages) => string.Concat(messages.list.Select(message => message["Content"].str));

    private static void Until(Func<bool> condition, params ChatPlayer[] players)
    {
        var limit = DateTime.UtcNow + Device.Patience;
        while (!condition())
        {
            Assert.True(DateTime.UtcNow < limit);
            foreach (var player in players) player.Chat.update();
            Thread.Sleep(1);
        }
    }
}
