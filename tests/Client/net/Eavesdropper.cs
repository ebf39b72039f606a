/*
 * Puts a listener of its own in front of each of a server's three ports and writes those ports
 * into the server's addresses, so that games connect here. Carry joins an accepted connection to
 * the real port, and two Pass loops move frames through Hear on the way to the server and through
 * Answer on the way back. To read secrets, Answer swaps the server's public key for its own and
 * remembers the server's, and Hear later unpacks the session key and packs it again for the
 * server. The exchange must therefore pass through here before secrets can be opened.
 */
using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>
/// Sits between games and a server, and notes everything that the games send. With its own
/// key it can also read what is encrypted, as the operator of a server can.
/// </summary>
public sealed class Eavesdropper : IDisposable
{
    private readonly List<TcpListener> listeners = [];
    private readonly ConcurrentQueue<string> told = new();
    private readonly RSA server = RSA.Create();
    /// <summary>
    /// Null if nothing is to be decrypted; frames then pass unchanged. Volatile because the
    /// connections' tasks read it while a test may replace it.
    /// </summary>
    private volatile RSA own;
    /// <summary>
    /// Shared by the connections: the key of the latest exchange replaces the one before.
    /// </summary>
    private volatile byte[] session;

    /// <summary>
    /// The right side is evaluated before anything is assigned, so Listen still gets the real
    /// ports. Games must read the addresses after this.
    /// </summary>
    public Eavesdropper(TestServer server, bool reads = true)
    {
        var addresses = server.Server.Addresses;
        (addresses.Game, addresses.Chat, addresses.RealTime) = (Listen(addresses.Game), Listen(addresses.Chat), Listen(addresses.RealTime));
        if (reads) TakeNewKey();
    }

    /// <summary>Everything that the games have sent since the key was last replaced, as far as it can be read.</summary>
    public string Told => string.Join('\n', told);

    /// <summary>Makes a new key, and so poses as a different server from now on.</summary>
    public void TakeNewKey()
    {
        own = RSA.Create(2048);
        told.Clear();
    }

    public void Dispose() => listeners.ForEach(listener => listener.Dispose());

    /// <summary>
    /// Port 0 lets the system choose a free port, which is returned. Carry isn't awaited, so
    /// several connections are served at once.
    /// </summary>
    private int Listen(int port)
    {
        var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        listeners.Add(listener);
        Task.Run(async () =>
        {
            try
            {
                while (true) _ = Carry(await listener.AcceptTcpClientAsync(), port);
            }
            catch (Exception exception) when (exception is ObjectDisposedException or SocketException or InvalidOperationException)
            {
            }
        });
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }

    private async Task Carry(TcpClient near, int port)
    {
        using (near)
        using (var far = new TcpClient())
            try
            {
                await far.ConnectAsync(IPAddress.Loopback, port);
                // Pass ends only with an exception. The first await yields the direction that
                // ended, the second rethrows its exception, and leaving the using blocks closes
                // both ends, which stops the other direction too.
                await await Task.WhenAny(Pass(near, far, Hear), Pass(far, near, Answer));
            }
            catch (Exception exception) when (exception is IOException or SocketException or ObjectDisposedException or InvalidOperationException)
            {
            }
    }

    private static async Task Pass(TcpClient from, TcpClient to, Func<byte[], byte[]> change)
    {
        while (true) await to.GetStream().WriteAsync(change(await Wire.Read(from.GetStream())));
    }

    private byte[] Hear(byte[] frame)
    {
        // Latin1 turns each byte into one character, so unencrypted text can be found even in
        // frames that aren't opened.
        told.Enqueue(Encoding.Latin1.GetString(frame));
        // Gzip data begins with 0x1F. Such frames carry no key and are passed on as they came.
        if (frame[Frame.LengthSize] == 0x1F)
        {
            told.Enqueue(Encoding.UTF8.GetString(Gzip.Unpack(frame[Frame.LengthSize..], Frame.LargestSize)));
            return frame;
        }
        var (naked, secret) = Frame.Split(frame.AsSpan(Frame.LengthSize));
        if (own is null) return frame;
        // Only the frame of the key exchange has "r". Encrypting for the server needs the public
        // key that Answer took from an earlier reply.
        if (naked["r"]?.str is { } key)
        {
            session = own.Decrypt(Convert.FromBase64String(key), RSAEncryptionPadding.Pkcs1);
            naked.SetField("r", Convert.ToBase64String(server.Encrypt(session, RSAEncryptionPadding.Pkcs1)));
        }
        else if (secret.Length > 0) told.Enqueue(Frame.Open(secret, session).ToString());
        return Frame.Join(naked, secret);
    }

    /// <summary>
    /// The search uses the field's name as it is spelled on the wire. Frames without it go through
    /// untouched.
    /// </summary>
    private byte[] Answer(byte[] frame)
    {
        if (own is null || frame.AsSpan().IndexOf("xmlPubicKey"u8) < 0) return frame;
        var (naked, _) = Frame.Split(frame.AsSpan(Frame.LengthSize));
        server.FromXmlString(naked["xmlPubicKey"].str);
        naked.SetField("xmlPubicKey", own.ToXmlString(includePrivateParameters: false));
        return Frame.Join(naked);
    }
}
