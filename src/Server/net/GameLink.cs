using System.Collections.Concurrent;
using System.Net;
using System.Security.Cryptography;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Server;

/// <summary>The link for commands: each connection brings one frame and takes one.</summary>
internal sealed class GameLink(World world, Addresses addresses, Notices notices)
{
    /// <summary>A client that has its reply ends the connection at once; one that still waits gives up a little later than this.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);

    private readonly Services services = new(world);
    private readonly LostReplies lost = new();

    /// <summary>The sessions that know the news.</summary>
    private readonly ConcurrentDictionary<string, bool> told = new();

    public async Task Serve(Connection connection)
    {
        if (await connection.Read(TimeSpan.FromSeconds(30)) is not { } body) return;
        var numbered = false;
        var reply = await lost.Find(body) ?? Answer(body, connection, out numbered);
        var delivery = new Task<Task<bool>>(() => connection.Deliver(reply, Patience));
        // Watched before it begins: the same request may come again as soon as the client has broken off.
        var ended = HasSecret(body) && !numbered ? lost.Watch(body, reply, delivery.Unwrap()) : delivery.Unwrap();
        delivery.RunSynchronously(TaskScheduler.Default);
        await ended;
    }

    /// <summary>Requests of the handshake have none: they are alike for all clients, and harmless.</summary>
    private static bool HasSecret(ReadOnlySpan<byte> body) => !body.EndsWith(Frame.Delimiter);

    /// <param name="numbered">The world itself knows whether this request comes again.</param>
    private byte[] Answer(byte[] body, Connection connection, out bool numbered)
    {
        var reached = connection.Reached;
        numbered = false;
        try
        {
            var (naked, secret) = Frame.Split(body);
            return naked["c"]?.str switch
            {
                "pelmo" => Frame.Join(Naked("pelmo", reached, toChat: true)),
                "bluemoon" => Welcome(reached),
                "sandbird" => Trust(naked, reached),
                "bluebird" => Serve(naked, secret, connection, out numbered),
                _ => Senseless(),
            };
        }
        catch (Exception failure) when (failure is InvalidDataException or CryptographicException or OverflowException or EndOfStreamException)
        {
            return Senseless();
        }
        catch (Exception failure)
        {
            Log.Error("A frame can't be answered", failure);
            return Senseless();
        }
    }

    private byte[] Welcome(IPAddress reached)
    {
        var naked = Naked("bluemoon", reached, toChat: true).With(
            ("sessionID", Sessions.NewId()), ("xmlPubicKey", world.Sessions.PublicKey), ("versionAllow", notices.UpgradeAddress is null), ("allowIPV6", false));
        return Frame.Join(notices.UpgradeAddress is { } address ? naked.With(("lastestURL", address)) : naked);
    }

    private byte[] Trust(BSONObject request, IPAddress reached)
    {
        var id = request["i"]?.str ?? "";
        if (!world.Sessions.Begin(id, request["r"]?.str ?? "")) return Senseless();
        var naked = Naked("sandbird", reached).With(("rtsServerURI", addresses.Of(addresses.RealTime, reached)));
        var secret = Row.Of(("svrkey", world.MaskKey), ("fileKey", world.Geography.FileKey));
        foreach (var table in GeographyTables.Names) secret.AddField(table + "MD5", world.Geography.Sum(table));
        return Frame.Join(naked, Frame.Seal(secret, world.Do(() => world.Sessions.Find(id)).Key));
    }

    private byte[] Serve(BSONObject request, byte[] secret, Connection connection, out bool numbered)
    {
        var reached = connection.Reached;
        numbered = false;
        if (world.Do(() => world.Sessions.Find(request["i"]?.str)) is not { } session) return Senseless();
        var (body, number) = TypedText.Open(secret, session.Key);
        // The session's name travels in the clear: only who has its key, too, plays there.
        world.Do(() => world.Sessions.See(session, connection.From));
        numbered = number > 0;
        if (request.HasField("b")) return File(body["fileName"]?.str, reached);
        if (services.Answer(session, body, number) is not { } reply) return Senseless();
        var naked = Naked("bluebird", reached);
        if (notices is { News: { } news, GlobalSettings: null } && told.TryAdd(session.Id, true)) naked.AddField("globalSettings", news);
        return Frame.Join(naked, Frame.Seal(reply, session.Key));
    }

    /// <summary>One of the geography's tables, as clients store it. The name is looked up, never followed.</summary>
    private byte[] File(string name, IPAddress reached) =>
        name is not null && world.Geography.File(name) is { } file
            ? Frame.Join(Naked("bluebird", reached).With(("b", true), ("fileName", name)), file) : Senseless();

    private static byte[] Senseless() => Frame.Join(Row.Of(("c", "error")));

    private BSONObject Naked(string stage, IPAddress reached, bool toChat = false)
    {
        var naked = Row.Of(("c", stage), ("xioServerURI", addresses.Of(addresses.Game, reached)));
        if (toChat) naked.AddField("msgServerURI", addresses.Of(addresses.Chat, reached));
        if (notices.GlobalSettings is { } settings) naked.AddField("globalSettings", settings);
        return naked;
    }
}
