using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>
/// A minimal game server. It answers the handshake by itself, and everything else as the test tells it to. It also keeps all requests.
/// </summary>
public sealed class ScriptedServer : IDisposable
{
    private readonly RSA rsa = RSA.Create(1024);
    private readonly TcpListener listener;
    private readonly int port;
    private volatile byte[] sessionKey;

    /// <summary>Starts on a new port or, if a stopped server is given, on that server's port and with its session key.</summary>
    public ScriptedServer(ScriptedServer stopped = null)
    {
        var port = stopped?.port ?? 0;
        sessionKey = stopped?.sessionKey;
        listener = new TcpListener(IPAddress.Loopback, port);
        listener.Start();
        this.port = ((IPEndPoint)listener.LocalEndpoint).Port;
        Place = Address = "127.0.0.1@" + Port;
        Task.Run(Listen);
    }

    public int Port => port;

    public string Address { get; }

    /// <summary>Each reply tells the client that the game server has this address.</summary>
    public string Place { get; set; }

    public ConcurrentQueue<(BSONObject Naked, BSONObject Secret)> Heard { get; } = new();

    public IEnumerable<string> Stages => Heard.Select(request => request.Naked["c"].str);

    /// <summary>Changes the unencrypted part of a reply before it is sent.</summary>
    public Action<BSONObject> Naked { get; set; } = _ => { };

    /// <summary>Makes the encrypted part of the reply to a request for a service.</summary>
    public Func<BSONObject, BSONObject> Serve { get; set; } = request => Tree($$"""{"request":"success","n":{{request["n"]?.n ?? 0}}}""");

    public static BSONObject Tree(string text) => new(text);

    public void Dispose() => listener.Dispose();

    /// <summary>The session key that the client has sent.</summary>
    public string SessionKey => System.Text.Encoding.Latin1.GetString(sessionKey);

    private async Task Listen()
    {
        try
        {
            while (true) _ = Answer(await listener.AcceptTcpClientAsync());
        }
        catch (Exception exception) when (exception is ObjectDisposedException or SocketException or InvalidOperationException)
        {
        }
    }

    private async Task Answer(TcpClient client)
    {
        using (client)
            try
            {
                var stream = client.GetStream();
                var (naked, sealedBytes) = Frame.Split((await Wire.Read(stream)).AsSpan(Frame.LengthSize));
                var secret = sealedBytes.Length > 0 ? Frame.Open(sealedBytes, sessionKey) : null;
                Heard.Enqueue((naked, secret));
                await stream.WriteAsync(Reply(naked, secret));
            }
            catch (Exception exception) when (exception is IOException or InvalidDataException or SocketException)
            {
            }
    }

    private byte[] Reply(BSONObject naked, BSONObject secret)
    {
        var stage = naked["c"].str;
        var reply = Tree($$"""{"c":"{{stage}}","xioServerURI":"{{Place}}","msgServerURI":"{{Address}}"}""");
        if (stage == "bluemoon")
        {
            reply.SetField("sessionID", "a session");
            reply.SetField("xmlPubicKey", rsa.ToXmlString(false));
        }

        if (stage == "sandbird")
        {
            sessionKey = rsa.Decrypt(Convert.FromBase64String(naked["r"].str), RSAEncryptionPadding.Pkcs1);
            secret = Tree("""{"svrkey":77,"fileKey":"FILEKEYFILEKEYFI","citiesHashMD5":"1","countriesArrayMD5":"2","countriesHashMD5":"3","countryCityMapMD5":"4","countryCapitalMapMD5":"5"}""");
        }
        else if (stage == "bluebird") secret = Serve(secret);

        Naked(reply);
        return reply["c"].str is "sandbird" or "bluebird" ? Frame.Join(reply, Frame.Seal(secret, sessionKey)) : Frame.Join(reply);
    }
}
