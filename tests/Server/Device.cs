using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>A player's device without the game. Tests write its requests by hand, even ones that no game would send.</summary>
public sealed class Device(int port)
{
    public int Port { get; set; } = port;

    /// <summary>How long a test waits for an answer. Even a busy machine answers sooner, so a server that takes longer is stuck.</summary>
    public static TimeSpan Patience { get; } = TimeSpan.FromMinutes(2);

    public byte[] Key { get; } = [.. Enumerable.Range(0, 16).Select(_ => (byte)RandomNumberGenerator.GetInt32('A', 'Z'))];
    public string Session { get; set; }

    /// <summary>The IP address that the device connects from; null for the usual one.</summary>
    public IPAddress From { get; init; }

    private string publicKey;

    /// <summary>The account's id; empty until the device has an account.</summary>
    public string Uuid { get; set; } = "";
    public string Name { get; set; } = "";
    public string Password { get; set; } = "";

    public BSONObject ShakeHands()
    {
        var welcome = Frame.Split(Exchange(Frame.Join(new BSONObject("{\"c\":\"bluemoon\",\"v\":\"1\"}")))).Naked;
        (Session, publicKey) = (welcome["sessionID"].str, welcome["xmlPubicKey"].str);
        return BringKey();
    }

    /// <summary>The second half of the handshake. It must be repeated when the server has forgotten the session.</summary>
    public BSONObject BringKey() => Frame.Open(Frame.Split(Exchange(KeyFor(Session))).Secret, Key);

    /// <summary>The frame that gives the server the key for a session.</summary>
    public byte[] KeyFor(string session)
    {
        using var server = RSA.Create();
        server.FromXmlString(publicKey);
        var key = Convert.ToBase64String(server.Encrypt(Key, RSAEncryptionPadding.Pkcs1));
        return Frame.Join(new BSONObject($"{{\"c\":\"sandbird\",\"i\":\"{session}\",\"v\":\"1\",\"r\":\"{key}\"}}"));
    }

    /// <summary>Asks a service and returns its reply. The fields are JSON, without the outer braces; account and password are added.</summary>
    public BSONObject Ask(string service, string fields = "")
    {
        var reply = Frame.Split(Exchange(Request(service, fields)));
        return reply.Naked["c"].str == "error" ? reply.Naked : Frame.Open(reply.Secret, Key);
    }

    /// <summary>The frame of a request. Our own client numbers its requests, beginning with 1.</summary>
    public byte[] Request(string service, string fields, uint number = 0)
    {
        var request = new BSONObject($"{{{fields}}}");
        if (request.IsNull) request = BSONObject.obj;
        request.AddField("serviceClass", service);
        request.AddField("serverName", "StonevaleGeneric");
        request.AddField("uuid", Uuid);
        request.AddField("password", Password);
        var naked = new BSONObject($"{{\"c\":\"bluebird\",\"i\":\"{Session}\",\"v\":\"1\"}}");
        return Frame.Join(naked, Frame.Seal(request, Key, number));
    }

    /// <summary>Registers a guest account and returns the player's data.</summary>
    public BSONObject Register()
    {
        ShakeHands();
        var player = Ask("ServiceAutoRegister", "\"permKey\":\"ABCDEFGHIJKLMNOP\",\"memKey\":77,\"clientLng\":\"FR\"")["player"];
        Uuid = player["playerInfo"]["uuid"].str;
        Name = player["playerInfo"]["username"].str;
        Password = player["playerInfo"]["password"].str;
        return player;
    }

    public BSONObject LogIn() => Ask("ServiceLogin", $"\"username\":\"{Name}\"")["player"];

    /// <summary>A heartbeat that uploads the given fields.</summary>
    public BSONObject Beat(string data) => Ask("ServiceHeartbeat", $"\"playerData\":{{{data}}},\"brotherhoodData\":{{}},\"sessionID\":\"{Session}\"");

    /// <summary>Founds a brotherhood and returns its id.</summary>
    public string Found(string brotherhood) =>
        Ask("ServiceBrotherhoodRegister", $"\"brotherhoodName\":\"{brotherhood}\",\"brotherhoodIcon\":\"bro1\",\"brotherhoodDesc\":\"d\"")["brotherhoodData"]["ubid"].str;

    public BSONObject Apply(string brotherhood) => Ask("ServiceBrotherhoodApply", $"\"ubid\":\"{brotherhood}\"");

    public BSONObject Accept(string applicant) => Ask("ServiceBrotherhoodOperation", $"\"mode\":\"accept\",\"applicantID\":\"{applicant}\"");

    /// <summary>Sends a frame and reads the answer's body.</summary>
    public byte[] Exchange(byte[] frame)
    {
        var answer = Send(frame);
        if (answer.Length - 4 != BinaryPrimitives.ReadInt32BigEndian(answer)) throw new InvalidDataException($"{answer.Length} bytes aren't one frame");
        return answer[4..];
    }

    /// <summary>Sends the bytes, and breaks the connection when the answer comes, without reading it.</summary>
    public void SendAndLeave(byte[] bytes)
    {
        using var socket = new Socket(SocketType.Stream, ProtocolType.Tcp) { LingerState = new LingerOption(true, 0) };
        socket.Connect(IPAddress.Loopback, Port);
        socket.Send(bytes);
        Until(() => socket.Available > 0);
    }

    public static void Until(Func<bool> condition)
    {
        if (!SpinWait.SpinUntil(condition, Patience)) throw new TimeoutException("The server doesn't answer");
    }

    /// <summary>Sends the bytes as they are and reads until the server ends the connection.</summary>
    public byte[] Send(byte[] bytes)
    {
        using var client = From is null ? new TcpClient() : new TcpClient(new IPEndPoint(From, 0));
        client.Connect(IPAddress.Loopback, Port);
        var stream = client.GetStream();
        stream.ReadTimeout = (int)Patience.TotalMilliseconds;
        stream.Write(bytes);
        client.Client.Shutdown(SocketShutdown.Send);
        using var answer = new MemoryStream();
        stream.CopyTo(answer);
        return answer.ToArray();
    }
}
