using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The link for commands: each connection brings one frame and gets one back.</summary>
internal sealed class GameLink(World world, Addresses addresses, Notices notices)
{
    /// <summary>
    /// How long the server waits for a client to take its reply. A client that has received the reply closes the connection at once.
    /// </summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);

    private readonly Commands commands = new(world);
    private readonly LostReplies lost = new();

    /// <summary>
    /// The sessions that have been sent the news. When there are too many, the list is cleared. Some are then sent the news again, which their players don't
    /// notice.
    /// </summary>
    private readonly ConcurrentDictionary<string, bool> told = new();
    private const int MostTold = 10_000;

    public async Task Serve(Connection connection)
    {
        if (await connection.Read(TimeSpan.FromSeconds(30), Bounds.Stranger.Packed, MostOf) is not { } body) return;
        var (reply, unnumbered) = await Answer(body, connection);
        await world.Store.OnDisk();
        var delivery = new Task<Task<bool>>(() => connection.Deliver(reply, Patience));
        // The delivery is watched before it begins: the same request may come again as soon as the client has disconnected.
        var ended = unnumbered is null ? delivery.Unwrap() : lost.Watch(unnumbered, body, reply, delivery.Unwrap());
        delivery.RunSynchronously(TaskScheduler.Default);
        await ended;
    }

    /// <summary>How large a frame with this beginning may be. The beginning names the session, and a player's session may send larger frames.</summary>
    private int MostOf(byte[] start) => BoundsOf(world.Do(() => world.Sessions.Find(Frame.Split(start).Naked.Text("i")))).Packed;

    private static Bounds BoundsOf(Session? session) => string.IsNullOrEmpty(session?.Player) ? Bounds.Stranger : Bounds.Player;

    /// <returns>
    /// The reply, and the session's id if the world itself couldn't tell whether this request is repeated. That is so if the client doesn't number its requests.
    /// </returns>
    private async Task<(byte[] Reply, string? Unnumbered)> Answer(byte[] body, Connection connection)
    {
        var reached = connection.Reached;
        try
        {
            var (naked, secret) = Frame.Split(body);
            return naked.Text("c") switch
            {
                "pelmo" => (Frame.Join(Naked("pelmo", reached, toChat: true)), null),
                "bluemoon" => (await Welcome(reached), null),
                "sandbird" => (await Trust(naked, connection), null),
                "bluebird" => await world.Sessions.Hold(naked.Text("i"), () => Serve(naked, secret, body, connection)),
                _ => (Senseless(), null),
            };
        }
        catch (Exception failure) when (failure is InvalidDataException or CryptographicException or OverflowException or EndOfStreamException)
        {
            Refusal.Tell($"{connection.From}", failure is InvalidDataException ? failure.Message : "a request that can't be read");
            return (Senseless(), null);
        }
        catch (OperationCanceledException)
        {
            // The client gets nothing, so it waits a little longer and asks again. If the server hung up, the client would believe that the server is gone.
            return ([], null);
        }
        catch (Exception failure)
        {
            world.Store.Faults.Tell("A frame can't be answered", failure);
            return (Senseless(), null);
        }
    }

    private async Task<byte[]> Welcome(IPAddress reached)
    {
        var naked = Naked("bluemoon", reached, toChat: true).With(
            ("sessionID", Sessions.NewId()), ("xmlPubicKey", await world.Sessions.PublicKey()), ("versionAllow", notices.UpgradeAddress is null),
            // A server that accepts both IPv4 and IPv6 sees its IPv4 addresses as IPv6 ones, too. So everybody learns that he may try both.
            ("allowIPV6", reached.AddressFamily == AddressFamily.InterNetworkV6));
        return Frame.Join(notices.UpgradeAddress is { } address ? naked.With(("lastestURL", address)) : naked);
    }

    private async Task<byte[]> Trust(BSONObject request, Connection connection)
    {
        if (await world.Sessions.Begin(request.Text("i"), request.Text("r"), connection.From) is not { Key: var key }) return Senseless();
        var naked = Naked("sandbird", connection.Reached).With(("rtsServerURI", addresses.Of(addresses.RealTime, connection.Reached)));
        var secret = Row.Of(("svrkey", world.MaskKey), ("fileKey", world.Geography.FileKey));
        foreach (var table in GeographyTables.Names) secret.AddField(table + "MD5", world.Geography.Sum(table));
        return Frame.Join(naked, Frame.Seal(secret, key));
    }

    private async Task<(byte[] Reply, string? Unnumbered)> Serve(BSONObject request, byte[] secret, byte[] frame, Connection connection)
    {
        var reached = connection.Reached;
        var (session, isSeen) = await world.Next(connection.From, () => (world.Sessions.Find(request.Text("i")), world.Sessions.IsSeen(request.Text("i"), connection.From)));
        if (session is null) return (Senseless(), null);
        var (body, number) = TypedText.Open(secret, session.Key, BoundsOf(session));
        // The session's id is sent unencrypted, so anybody may know it. Now the client has shown that it has the session's key, too, so its address is noted.
        if (!isSeen) world.Do(() => world.Sessions.See(session, connection.From));
        if (request.HasField("b")) return (File(body.Text("fileName"), reached), null);
        // Heartbeats need no number: the player's record remembers the last one.
        var unnumbered = number > 0 || body.Text("serviceClass") == HeartbeatServices.Beat ? null : session.Id;
        if (unnumbered is not null && await lost.Find(session.Id, frame) is { } missed) return (missed, unnumbered);
        var command = new Request(session, body) { From = connection.From, Opened = connection.Opened, CommandNumber = number };
        if (await commands.Answer(command) is not { } reply) return (Senseless(), unnumbered);
        var naked = Naked("bluebird", reached);
        // The addresses are sent once more when a city opens: a damaged handshake may have named wrong ones.
        if (body.Text("serviceClass") == AccountServices.RealTimeStart)
            naked.With(("msgServerURI", addresses.Of(addresses.Chat, reached)), ("rtsServerURI", addresses.Of(addresses.RealTime, reached)));
        if (told.Count > MostTold) told.Clear();
        if (notices is { News: { } news, GlobalSettings: null } && session.Player != "" && told.TryAdd(session.Id, true) && IsNewsTo(session.Player, news)) naked.AddField("globalSettings", news);
        return (Frame.Join(naked, Frame.Seal(reply, session.Key)), unnumbered);
    }

    /// <summary>
    /// Whether the release is news to the player: he must have begun to play at least a day before the release came to this world.
    /// </summary>
    private bool IsNewsTo(string player, BSONObject news) => world.Do(() =>
        world.Players.Find(player) is { } reader && world.Now - reader.Age + Day <= ArrivalOf(news.Long("announcement", "announcementVersion")));

    /// <summary>When the release came to this world. The first call for a new release records the current time.</summary>
    private long ArrivalOf(long release)
    {
        if (world.Store.Find("setting", "news") is { } heard && heard.Long("number") == release) return heard.Long("since");
        world.Store.Keep("setting", "news", Row.Of(("number", release), ("since", world.Now)));
        return world.Now;
    }

    /// <summary>A reply with one of the geography's tables, in the format of the clients' files. The name is only looked up, never used as a path.</summary>
    private byte[] File(string name, IPAddress reached) =>
        world.Geography.File(name) is { } file
            ? Frame.Join(Naked("bluebird", reached).With(("b", true), ("fileName", name)), file) : Senseless();

    private static byte[] Senseless() => Frame.Join(Row.Of(("c", "error")));

    private BSONObject Naked(string stage, IPAddress reached, bool toChat = false)
    {
        var naked = Row.Of(("c", stage), ("xioServerURI", addresses.Of(addresses.Game, reached)));
        if (toChat) naked.AddField("msgServerURI", addresses.Of(addresses.Chat, reached));
        if (addresses.Host is null) naked.AddField("hostAsReached", true);
        if (notices.GlobalSettings is { } settings) naked.AddField("globalSettings", settings);
        return naked;
    }
}
