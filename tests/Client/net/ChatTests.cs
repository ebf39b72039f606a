/*
 * Checks the chat between the game's client and a real GameServer on this machine, and the
 * client's reading of raw bytes without the network. A Player joins a game to an Ear, which is the
 * chat client with a way to hand it bytes directly. Tests over the network call Until, which runs
 * update for the given players until a condition holds, so a player who is left out of that call
 * makes no progress there. xUnit builds the class anew for each test, so each starts with its own
 * folder and server.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class ChatTests : IDisposable
{
    private readonly TemporaryFolder folder = new();
    /// <summary>
    /// One test replaces the server halfway, so the field can't be readonly, and Dispose ends
    /// whichever server is current.
    /// </summary>
    private GameServer server;

    public ChatTests() => server = new GameServer(new ServerSettings { Folder = folder.Path });

    /// <summary>
    /// The server goes first, because it works in the folder that is disposed of next.
    /// </summary>
    public void Dispose()
    {
        server.Dispose();
        folder.Dispose();
    }

    /// <summary>
    /// The cut moves through each position from 0 to the full length, and so falls inside length
    /// fields, inside compressed bytes and exactly between frames. At both extremes one part is
    /// empty, and Hear then makes no callback for it. The frames "no tree" and "{}" must neither
    /// add text nor keep the later frames from being read.
    /// </summary>
    [Fact]
    public void Messages_arrive_whole_wherever_the_wire_cuts_them()
    {
        var frames = Frames(Said("World", "World", "one"), "no tree", Said("Nation", "FR", "zwei"), "{}", Said("World", "World", "三"));
        for (var cut = 0; cut <= frames.Length; cut++)
        {
            // A new player for each cut starts without leftover bytes or messages from the round
            // before.
            using var player = new Player(server);
            player.Chat.Hear(frames[..cut]);
            player.Chat.Hear(frames[cut..]);
            Assert.Equal("one三 zwei", Texts(player.Chat.worldMsgReceived) + " " + Texts(player.Chat.nationMsgReceived));
        }

        using var slow = new Player(server);
        // Here even the four bytes of a length arrive one by one.
        foreach (var piece in frames) slow.Chat.Hear([piece]);
        Assert.Equal("one三", Texts(slow.Chat.worldMsgReceived));
    }

    /// <summary>
    /// The history of 80 messages is taken whole, and the limit of 50 applies when a single message
    /// follows. The one from b2 doesn't count, so there are 81 messages, of which the first 31 (0
    /// to 30) are dropped, and "31," is now the first. The comma inside the texts shows that they
    /// aren't split there.
    /// </summary>
    [Fact]
    public void A_channel_keeps_fifty_messages_and_other_brotherhoods_stay_unheard()
    {
        using var player = new Player(server, "b1");
        var history = string.Join(',', Enumerable.Range(0, 80).Select(n => "{\"Content\":\"" + n + ",\"}"));
        player.Chat.Hear(Frames("{\"Type\":\"MsgHistory\",\"GID\":\"b1\",\"Channel\":\"Brotherhood\",\"MsgHistory\":[" + history + "]}"));
        Assert.Equal(80, player.Chat.broMsgReceived.Count);
        player.Chat.Hear(Frames(Said("Brotherhood", "b2", "spy"), Said("Brotherhood", "b1", "last")));
        Assert.Equal(50, player.Chat.broMsgReceived.Count);
        Assert.Equal(("31,", "last"), (player.Chat.broMsgReceived[0]["Content"].str, player.Chat.broMsgReceived[49]["Content"].str));
        Assert.True(player.Game.u.ctlNoticeSystem.newBroChatReceived);
    }

    [Fact]
    public void Two_players_chat_and_a_third_reads_it_later_even_from_a_new_server()
    {
        using var anna = new Player(server).Register();
        using var ben = new Player(server).Register();
        Until(() => anna.IsIn && ben.IsIn, anna, ben);
        anna.Say("World", "World", "hello \"world\"");
        ben.Say("Nation", "FR", "salut");
        Until(() => Texts(ben.Chat.worldMsgReceived) != "" && Texts(anna.Chat.nationMsgReceived) != "", anna, ben);
        var heard = ben.Chat.worldMsgReceived[0];
        // Double quotes arrive as single ones. Say passes no field about the sender, so id, nation
        // and level must have been filled in on the way.
        Assert.Equal(("hello 'world'", anna.Game.d.uuid, "FR", 1), (heard["Content"].str, heard["SenderID"].str, heard["SenderNation"].str, heard["SenderVIPLv"].n));

        // The ports are noted before the server ends, and its successor takes the same ones, so
        // that Anna's client finds it at the address it knows. The same folder gives it the old
        // messages, which Carl then reads.
        var ports = server.Addresses;
        server.Dispose();
        server = new GameServer(new ServerSettings { Folder = folder.Path, GamePort = ports.Game, ChatPort = ports.Chat });
        using var carl = new Player(server).Register();
        Until(() => Texts(carl.Chat.worldMsgReceived) == "hello 'world'", carl);

        // Who was there before finds the way back by himself.
        carl.Say("World", "World", "again");
        // Older messages stand before the new one in Anna's list, so only the end of the text is
        // compared.
        Until(() => anna.IsIn && Texts(anna.Chat.worldMsgReceived).EndsWith("again"), anna, carl);
    }

    /// <summary>
    /// Both players claim brotherhood b1 in their own game, but only the member's account on the
    /// server has it. What counts is therefore the server's record and not the claim.
    /// </summary>
    [Fact]
    public void Only_members_hear_their_brotherhood_and_nobody_speaks_in_another_name()
    {
        using var member = new Player(server, "b1").Register();
        using var stranger = new Player(server, "b1").Register();
        server.World.Do(() =>
        {
            var account = server.World.Players.Find(member.Game.d.uuid);
            account["interact"].SetField("ubid", "b1");
            account.Keep("interact");
        });
        Until(() => member.IsIn && stranger.IsIn, member, stranger);
        stranger.Say("Brotherhood", "b1", "let me in");
        // From here on the stranger speaks under an id that isn't his, and "ghost" must reach
        // nobody.
        stranger.Game.d.uuid = "nobody";
        stranger.Say("World", "World", "ghost");
        member.Say("Brotherhood", "b1", "secret");
        member.Say("World", "World", "open");
        // Waiting is possible only for texts that should arrive. The exact comparison below then
        // shows that "ghost" and "let me in" are missing.
        Until(() => Texts(stranger.Chat.worldMsgReceived) != "" && Texts(member.Chat.broMsgReceived) != "", member, stranger);
        Assert.Equal(("open", "", "secret"), (Texts(stranger.Chat.worldMsgReceived), Texts(stranger.Chat.broMsgReceived), Texts(member.Chat.broMsgReceived)));
    }

    /// <summary>
    /// The listener never accepts, but the system completes the connection for it, so the client
    /// believes it is connected and hears nothing.
    /// </summary>
    [Fact]
    public void A_silent_server_is_left_after_fifteen_seconds_and_tried_again_ever_more_rarely()
    {
        using var player = new Player(server);
        var silent = new TcpListener(IPAddress.Loopback, 0);
        silent.Start();
        player.Game.r.msgServerPort = ((IPEndPoint)silent.LocalEndpoint).Port;
        Until(() => player.Chat.isConnected, player);
        while (player.Chat.isConnected) player.Chat.update();
        Assert.InRange(player.Chat.timer, 18, 24);

        // Without a listener on the port, the coming attempts fail, and the pauses between them
        // can be measured.
        silent.Stop();
        var attempts = new List<double>();
        // A time is noted whenever retryTimes has changed. Eight times give seven pauses, which
        // grow by 5 up to 30 and then stay there.
        for (var times = 0; attempts.Count < 8; player.Chat.update())
        {
            if (player.Chat.retryTimes == times) continue;
            times = player.Chat.retryTimes;
            attempts.Add(player.Chat.timer);
        }
        Assert.Equal([5, 10, 15, 20, 25, 30, 30], attempts.Zip(attempts.Skip(1), (a, b) => Math.Round(b - a)));
    }

    /// <summary>
    /// The parts are joined without escaping, so they must not contain quotes or backslashes.
    /// </summary>
    private static string Said(string channel, string gid, string text) =>
        "{\"Type\":\"Msg\",\"GID\":\"" + gid + "\",\"Channel\":\"" + channel + "\",\"Content\":\"" + text + "\"}";

    /// <summary>
    /// Packs each text with the client's own methods, first compressed and then given its length,
    /// and joins the results as they would follow each other on the wire.
    /// </summary>
    private static byte[] Frames(params string[] messages)
    {
        var chat = new ActiveX();
        return [.. messages.SelectMany(text => chat.addLength(chat.compress(Encoding.UTF8.GetBytes(text))))];
    }

    private static string Texts(BSONObject messages) => string.Concat(messages.list.Select(message => message["Content"].str));

    /// <summary>
    /// Gives up with a failed assertion after 60 seconds of real time. The condition is checked
    /// before the first update, so nothing is updated if it already holds.
    /// </summary>
    private static void Until(Func<bool> condition, params Player[] players)
    {
        var limit = DateTime.UtcNow.AddSeconds(60);
        while (!condition())
        {
            Assert.True(DateTime.UtcNow < limit);
            foreach (var player in players) player.Chat.update();
            Thread.Sleep(1);
        }
    }

    private sealed class Player : IDisposable
    {
        private readonly GameServer server;

        public Player(GameServer server, string ubid = "")
        {
            this.server = server;
            Game = new SyncedGame(ubid);
            Game.At("playerInfo").SetField("nation", "FR");
            (Game.r.msgServerAddr, Game.r.msgServerPort) = ("127.0.0.1", server.Addresses.Chat);
            Chat = new Ear { i = Game };
            Chat.init();
        }

        public SyncedGame Game { get; }
        public Ear Chat { get; }

        /// <summary>All groups are entered.</summary>
        public bool IsIn => Chat.isConnected && Chat.msgSendQueue.IsEmpty;

        /// <summary>
        /// Registers a device with the game server and lends its id to this game, because the
        /// server must know the sender. A player without this call keeps the id that SyncedGame
        /// gave him.
        /// </summary>
        public Player Register()
        {
            var device = new Device(server.Addresses.Game);
            device.Register();
            Game.d.uuid = device.Uuid;
            return this;
        }

        /// <summary>
        /// Double quotes in the text are escaped so that the command can be parsed. Other special
        /// characters are passed on as they are.
        /// </summary>
        public void Say(string channel, string gid, string text) =>
            Chat.addMsg(new BSONObject("{\"Type\":\"Cmd\",\"Cmd\":\"Pub\",\"GID\":\"" + gid + "\",\"Channel\":\"" + channel + "\",\"Content\":\"" + text.Replace("\"", "\\\"") + "\"}"));

        /// <summary>
        /// The chat holds a reference to the game, so its connection is closed before the game is
        /// disposed of.
        /// </summary>
        public void Dispose()
        {
            Chat.closeConnection();
            Game.Dispose();
        }
    }

    private sealed class Ear : ActiveX
    {
        /// <summary>
        /// Imitates reads from a socket: no piece is larger than the buffer, and the callback
        /// learns the piece's length because older bytes may remain behind it.
        /// </summary>
        public void Hear(byte[] bytes)
        {
            foreach (var read in bytes.Chunk(readBuff.Length))
            {
                read.CopyTo(readBuff, 0);
                readCallback(read.Length);
            }
        }
    }
}
