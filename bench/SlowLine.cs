using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Threading.Channels;
using Quorvel.Server;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// A slow network between players and the server. Every byte takes a while, and the network can fail in two ways: either all connections end
/// and no new ones can be made, or nothing arrives until the network is mended.
/// </summary>
sealed class SlowLine
{
    private static readonly TimeSpan look = TimeSpan.FromMilliseconds(20);

    private readonly int delay;
    private readonly Dictionary<int, TcpListener> listeners = [];
    private readonly HashSet<TcpClient> open = [];
    private volatile bool isBroken, isFrozen;

    /// <param name="delay">Milliseconds that a byte takes in either direction.</param>
    public SlowLine(GameServer server, int delay)
    {
        this.delay = delay;
        foreach (var port in new[] { server.Addresses.Game, server.Addresses.RealTime }) Serve(port, isGame: port == server.Addresses.Game);
        Port = PortOf(server.Addresses.Game);
    }

    /// <summary>The port at which the game finds its server.</summary>
    public int Port { get; }

    public void Cut(bool breaks)
    {
        (isBroken, isFrozen) = (breaks, !breaks);
        if (!breaks) return;
        lock (open)
        {
            foreach (var client in open) client.Dispose();
            open.Clear();
        }
    }

    public void Mend() => isBroken = isFrozen = false;

    private int PortOf(int port) => ((IPEndPoint)listeners[port].LocalEndpoint).Port;

    private void Serve(int port, bool isGame)
    {
        // The listener's port replaces the server's port in replies. Both need the same number of digits, so that a reply keeps its length.
        TcpListener listener;
        do
        {
            listener = new TcpListener(IPAddress.Loopback, 0);
            listener.Start();
        }
        while ($"{((IPEndPoint)listener.LocalEndpoint).Port}".Length != $"{port}".Length);
        listeners[port] = listener;
        _ = Task.Run(async () =>
        {
            while (true)
            {
                var client = await listener.AcceptTcpClientAsync();
                if (isBroken) client.Dispose();
                else _ = isGame ? Ask(client, port) : Talk(client, port);
            }
        });
    }

    /// <summary>Passes on a request and its reply. In the reply, the listeners' ports replace the server's ports.</summary>
    private Task Ask(TcpClient client, int port) => Carry(client, port, async (near, far) =>
    {
        var request = await Wire.Read(near);
        await Wait(delay);
        await far.WriteAsync(request);
        var reply = await Wire.Read(far);
        foreach (var own in listeners.Keys) Replace(reply, $"@{own}", $"@{PortOf(own)}");
        await Wait(delay);
        await near.WriteAsync(reply);
    });

    private Task Talk(TcpClient client, int port) => Carry(client, port, async (near, far) => await await Task.WhenAny(Pass(near, far), Pass(far, near)));

    private async Task Carry(TcpClient client, int port, Func<NetworkStream, NetworkStream, Task> talk)
    {
        using (client)
        using (var upstream = new TcpClient { NoDelay = true })
            try
            {
                lock (open) open.Add(client);
                client.NoDelay = true;
                await upstream.ConnectAsync(IPAddress.Loopback, port);
                await talk(client.GetStream(), upstream.GetStream());
            }
            catch (Exception exception) when (exception is IOException or SocketException or ObjectDisposedException or InvalidOperationException)
            {
            }
            finally
            {
                lock (open) open.Remove(client);
            }
    }

    private async Task Pass(NetworkStream from, NetworkStream to)
    {
        var way = Channel.CreateUnbounded<(byte[] Bytes, DateTime Due)>();
        var writing = Task.Run(async () =>
        {
            await foreach (var (bytes, due) in way.Reader.ReadAllAsync())
            {
                await Wait((due - DateTime.UtcNow).TotalMilliseconds);
                await to.WriteAsync(bytes);
            }
        });
        var buffer = new byte[65536];
        while (await from.ReadAsync(buffer) is > 0 and var count) way.Writer.TryWrite((buffer[..count], DateTime.UtcNow.AddMilliseconds(delay)));
        way.Writer.Complete();
        await writing;
    }

    private async Task Wait(double milliseconds)
    {
        if (milliseconds > 0) await Task.Delay(TimeSpan.FromMilliseconds(milliseconds));
        while (isFrozen) await Task.Delay(look);
    }

    private static void Replace(Span<byte> text, string from, string to)
    {
        var (old, now) = (Encoding.ASCII.GetBytes(from), Encoding.ASCII.GetBytes(to));
        for (var at = text.IndexOf(old); at >= 0; at = text.IndexOf(old)) now.CopyTo(text[at..]);
    }
}
