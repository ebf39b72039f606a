using System.Net;
using System.Net.Sockets;
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>A connection between client and server. It cuts requests short and changes replies as the test tells it to.</summary>
public sealed class Wire : IDisposable
{
    private readonly TcpListener listener = new(IPAddress.Loopback, 0);
    private readonly int server;
    private int requests;

    public Wire(int server)
    {
        this.server = server;
        listener.Start();
        Task.Run(Listen);
    }

    public int Port => ((IPEndPoint)listener.LocalEndpoint).Port;

    /// <summary>How many bytes of a request reach the server. The connection ends after the last of them.</summary>
    public int RequestBytes { get; set; } = int.MaxValue;

    /// <summary>Called with each request, before it is cut.</summary>
    public Action<byte[]> Request { get; set; } = _ => { };

    /// <summary>Answers a request instead of the server, which then doesn't receive it. Returns null to let the request pass.</summary>
    public Func<byte[], byte[]> Instead { get; set; } = _ => null;

    /// <summary>How many requests have been passed on to the server.</summary>
    public int Requests => requests;

    /// <summary>The size of the last request, before it was cut.</summary>
    public int RequestLength { get; private set; }

    /// <summary>Returns what the client gets instead of the reply, piece by piece, before the connection ends.</summary>
    public Func<byte[], IEnumerable<byte[]>> Reply { get; set; } = reply => [reply];

    /// <summary>Whether the client's connection ends with a reset.</summary>
    public bool Resets { get; set; }

    /// <summary>The reply is held back until this task ends.</summary>
    public Task Delay { get; set; } = Task.CompletedTask;

    public static async Task<byte[]> Read(Stream stream)
    {
        var length = new byte[Frame.LengthSize];
        await stream.ReadExactlyAsync(length);
        var frame = new byte[Frame.LengthSize + Frame.ReadLength(length)];
        length.CopyTo(frame, 0);
        await stream.ReadExactlyAsync(frame.AsMemory(Frame.LengthSize));
        return frame;
    }

    public void Dispose() => listener.Dispose();

    private async Task Listen()
    {
        try
        {
            while (true) _ = Carry(await listener.AcceptTcpClientAsync(), Reply, RequestBytes, Delay);
        }
        catch (Exception exception) when (exception is ObjectDisposedException or SocketException or InvalidOperationException)
        {
        }
    }

    private async Task Carry(TcpClient client, Func<byte[], IEnumerable<byte[]>> change, int requestBytes, Task delay)
    {
        using (client)
        using (var upstream = new TcpClient())
            try
            {
                var request = await Read(client.GetStream());
                RequestLength = request.Length;
                Request(request);
                if (Instead(request) is { } answer)
                {
                    await client.GetStream().WriteAsync(answer);
                    return;
                }
                await upstream.ConnectAsync(IPAddress.Loopback, server);
                await upstream.GetStream().WriteAsync(request.AsMemory(0, Math.Min(requestBytes, request.Length)));
                Interlocked.Increment(ref requests);
                if (requestBytes < request.Length) return;
                var reply = await Read(upstream.GetStream());
                await delay;
                foreach (var piece in change(reply)) await client.GetStream().WriteAsync(piece);
                if (Resets) client.LingerState = new LingerOption(true, 0);
            }
            catch (Exception exception) when (exception is IOException or SocketException)
            {
            }
    }
}
