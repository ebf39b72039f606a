/*
 * Reads one frame from a connection, picks the answer by the stage in its unsealed field "c", and
 * writes one frame back. A client gets a session ID and the public key from "bluemoon", begins its
 * session with "sandbird", and only then can send commands with "bluebird", since these are opened
 * and answered with the session's key. Whatever can't be answered gets the same bare error frame.
 */
using System.Net;
using System.Security.Cryptography;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Server;

/// <summary>The link for commands: each connection brings one frame and takes one.</summary>
internal sealed class GameLink(World world, Addresses addresses)
{
    private readonly Services services = new(world);

    public async Task Serve(Connection connection)
    {
        // If Read brings nothing, the connection gets no answer at all, not even the error frame.
        if (await connection.Read(TimeSpan.FromSeconds(30)) is { } body) await connection.Write(Answer(body, connection.Reached));
    }

    private byte[] Answer(byte[] body, IPAddress reached)
    {
        try
        {
            var (naked, secret) = Frame.Split(body);
            // A frame without "c" yields null here and ends in the last case, like an unknown
            // stage.
            return naked["c"]?.str switch
            {
                "pelmo" => Frame.Join(Naked("pelmo", reached, toChat: true)),
                "bluemoon" => Welcome(reached),
                "sandbird" => Trust(naked, reached),
                "bluebird" => Serve(naked, secret, reached),
                _ => Senseless(),
            };
        }
        catch (Exception failure) when (failure is InvalidDataException or CryptographicException or OverflowException or EndOfStreamException)
        {
            // Malformed frames and bodies that don't fit the key end here without a log entry;
            // other failures are logged below, though the client sees no difference.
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
        var naked = Naked("bluemoon", reached, toChat: true);
        naked.AddField("sessionID", Sessions.NewId());
        naked.AddField("xmlPubicKey", world.Sessions.PublicKey);
        naked.AddField("versionAllow", true);
        naked.AddField("allowIPV6", false);
        return Frame.Join(naked);
    }

    private byte[] Trust(BSONObject request, IPAddress reached)
    {
        var id = request["i"]?.str ?? "";
        // Begin has to come before the reply is sealed, because the key for that is read from the
        // session it has just begun.
        if (!world.Sessions.Begin(id, request["r"]?.str ?? "")) return Senseless();
        var naked = Naked("sandbird", reached);
        naked.AddField("rtsServerURI", addresses.Of(addresses.RealTime, reached));
        var secret = new BSONObject(TreeNode.Type.OBJECT);
        secret.AddField("svrkey", world.MaskKey);
        secret.AddField("fileKey", world.Geography.FileKey);
        foreach (var table in GeographyTables.Names) secret.AddField(table + "MD5", world.Geography.Sum(table));
        return Frame.Join(naked, Frame.Seal(secret, world.Do(() => world.Sessions.Find(id)).Key));
    }

    private byte[] Serve(BSONObject request, byte[] secret, IPAddress reached)
    {
        // A missing or unknown session ID ends here, before anything is decrypted.
        if (world.Do(() => world.Sessions.Find(request["i"]?.str)) is not { } session) return Senseless();
        var body = TypedText.Open(secret, session.Key);
        return Frame.Join(Naked("bluebird", reached), Frame.Seal(services.Answer(session, body), session.Key));
    }

    private static byte[] Senseless()
    {
        var naked = new BSONObject(TreeNode.Type.OBJECT);
        naked.AddField("c", "error");
        return Frame.Join(naked);
    }

    /// <summary>
    /// The unsealed part of a reply. The addresses depend on how the client reached the server,
    /// unless a host is set; only the first two stages also name the chat.
    /// </summary>
    private BSONObject Naked(string stage, IPAddress reached, bool toChat = false)
    {
        var naked = new BSONObject(TreeNode.Type.OBJECT);
        naked.AddField("c", stage);
        naked.AddField("xioServerURI", addresses.Of(addresses.Game, reached));
        if (toChat) naked.AddField("msgServerURI", addresses.Of(addresses.Chat, reached));
        return naked;
    }
}
