using System.Buffers.Binary;
using System.Collections.Concurrent;
using System.Text;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The chat: a lasting connection for each client. Our own client sends a code that proves which session it belongs to. A client without a code may chat only
/// from the address at which the player plays, and only if nobody has ever sent a code for his session. The sender's name and nation come from his record,
/// which also decides where he may write.
/// </summary>
internal sealed class ChatLink(World world)
{
    private const int LongestText = 500;

    /// <summary>After this silence, the connection is ended: clients send a heartbeat every 33 seconds.</summary>
    private static readonly TimeSpan LongestSilence = TimeSpan.FromMinutes(2);

    private readonly ConcurrentDictionary<(string Channel, string Id), ChatGroup> groups = [];

    public async Task Serve(Connection connection)
    {
        try
        {
            (string Session, long Time)? shown = null;
            while (await connection.Read(LongestSilence, Bounds.Message.Packed) is { } body)
                if (Message(body) is { } message)
                {
                    shown = ShownCode(message) ?? shown;
                    Take(connection, shown, message);
                }
        }
        finally
        {
            foreach (var group in groups.Values) group.Leave(connection);
        }
    }

    /// <summary>Whether anybody is listening in a group.</summary>
    public bool IsHeard((string Channel, string Id) place) => groups.TryGetValue(place, out var group) && !group.IsEmpty;

    /// <summary>What was said in a group, the newest last.</summary>
    public BSONObject History((string Channel, string Id) place) => world.Do(() => Group(place.Channel, place.Id).History);

    /// <param name="id">The id of the player who says the text.</param>
    /// <param name="gid">The group of the channel, such as a nation's code.</param>
    /// <param name="at">When he said it. If this is left out, he says it now.</param>
    public void Say(string id, string channel, string gid, string text, long at = long.MaxValue) => Group(channel, gid).Publish(Signed(id, channel, gid, text, at));

    internal static byte[] Pack(BSONObject message)
    {
        var body = Gzip.Pack(Encoding.UTF8.GetBytes(message.Print()));
        var frame = new byte[Frame.LengthSize + body.Length];
        BinaryPrimitives.WriteInt32BigEndian(frame, body.Length);
        body.CopyTo(frame, Frame.LengthSize);
        return frame;
    }

    /// <summary>The message, or null if the bytes aren't one.</summary>
    private static BSONObject? Message(byte[] body)
    {
        try
        {
            var text = TypedText.Clean(Encoding.UTF8.GetString(Gzip.Unpack(body, Bounds.Message.Text)));
            Bounds.Message.Check(text);
            return new BSONObject(text);
        }
        catch (InvalidDataException)
        {
            return null;
        }
    }

    /// <summary>The sender's session and the time in the code, if the message contains a valid code for this session.</summary>
    private (string Session, long Time)? ShownCode(BSONObject message)
    {
        if (message["SessionCode"]?.str is not { } code) return null;
        var time = message.Long("SessionTime");
        return world.Do<(string, long)?>(() =>
            world.Players.Find(message["SenderID"]?.str)?.Session is { } id && world.Sessions.IsShownBy(id, time, code) ? (id, time) : null);
    }

    private void Take(Connection connection, (string Session, long Time)? shown, BSONObject message)
    {
        if (message["Type"]?.str == "Heartbeat")
        {
            connection.Send(Pack(Row.Of(("Type", "Heartbeat"))));
            return;
        }
        var (command, channel, gid) = (message["Cmd"]?.str, message.Text("Channel"), message.Text("GID"));
        if (command is not ("Sub" or "Pub") || message["SenderID"]?.str is not { } id) return;
        world.Do(() =>
        {
            if (world.Players.Find(id) is not { IsComputer: false } player || !IsInUse(connection, player.Session, shown))
            {
                // A client whose address has just changed is cut off, so that it connects again. By then, its other requests have shown the new address.
                if (command == "Sub") connection.Dispose();
                return;
            }
            if (!Admits(id, channel, gid)) return;
            if (command == "Sub")
            {
                world.SmallTalk.Hear(channel, gid);
                Group(channel, gid).Join(connection, id, alone: shown is not null);
            }
            else if (message["Content"]?.str is { Length: > 0 and <= LongestText } text)
            {
                if (!player.HasTimeToSpeak())
                {
                    Refusal.Tell($"{connection.From}", "more lines of chat than anybody could type");
                    return;
                }
                text = TypedText.OnOneLine(text);
                world.SmallTalk.Answer(channel, gid, text, id);
                Say(id, channel, gid, text);
            }
        });
    }

    /// <summary>
    /// Whether the player's client uses this connection. If another one has shown a later code, the client has given up this one, and sends its last lines again
    /// over the other. The server may read them in any order.
    /// </summary>
    private bool IsInUse(Connection connection, string session, (string Session, long Time)? shown) =>
        world.Sessions.LastCode(session) is { } last ? shown == (session, last) : world.Sessions.IsAt(session, connection.From);

    private ChatGroup Group(string channel, string gid) =>
        groups.GetOrAdd((channel, gid), _ => new ChatGroup(world, channel, gid, member => Admits(member, channel, gid)));

    /// <summary>
    /// Everybody may chat in the world's group, and each player in those of his own nation and brotherhood. This is asked for each reader of each line, so the
    /// answer for the world's group needs no player's record: thousands may be listening.
    /// </summary>
    private bool Admits(string id, string channel, string gid)
    {
        if (channel == "World") return gid == "World";
        return world.Do(() => gid != "" && world.Players.Find(id) is { } player && gid == channel switch
        {
            "Nation" => player.Nation,
            "Brotherhood" => player.Brotherhood,
            _ => null,
        });
    }

    private BSONObject Signed(string id, string channel, string gid, string text, long at) => world.Do(() =>
    {
        var player = world.Players.Of(id);
        var line = Row.Of(("Type", "Msg"), ("GID", gid), ("Channel", channel), ("Content", text), ("SenderVIPLv", DataEngine.getVIPLevelByPoints(GameSettings.All.Must("vip"), player["playerInfo"].Long("vip", "currentPoints"))),
            ("SenderNation", player.Nation), ("SenderName", player.Name), ("SenderID", id), ("TS", Math.Min(at, world.Now)));
        return player.IsComputer ? line.With(("SmallTalk", true)) : line;
    });
}
