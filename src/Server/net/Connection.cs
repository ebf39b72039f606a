using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>One client's connection.</summary>
public sealed class Connection : IDisposable
{
    private readonly TcpClient client;
    private readonly NetworkStream stream;
    private readonly SemaphoreSlim writing = new(1);

    internal Connection(TcpClient client)
    {
        this.client = client;
        client.NoDelay = true;
        stream = client.GetStream();
        Reached = ((IPEndPoint)client.Client.LocalEndPoint!).Address;
        var from = ((IPEndPoint)client.Client.RemoteEndPoint!).Address;
        From = IPAddress.IsLoopback(from) ? IPAddress.Loopback : from.IsIPv4MappedToIPv6 ? from.MapToIPv4() : from;
    }

    /// <summary>Our own address, as the client knows it.</summary>
    public IPAddress Reached { get; }

    /// <summary>The client's address.</summary>
    public IPAddress From { get; }

    /// <summary>The next frame's body, or null when the client has ended the connection. Silence for longer than the limit is an error.</summary>
    public async Task<byte[]> Read(TimeSpan limit)
    {
        using var silence = new CancellationTokenSource(limit);
        var head = new byte[4];
        if (await stream.ReadAtLeastAsync(head, 4, throwOnEndOfStream: false, silence.Token) < 4) return null;
        var length = BinaryPrimitives.ReadInt32BigEndian(head);
        if (length is < 0 or > Frame.LargestSize) throw new InvalidDataException("No frame has that length.");

        // Memory follows what has really arrived, not what was announced.
        var body = new byte[Math.Min(length, 1 << 16)];
        for (var at = 0; ;)
        {
            await stream.ReadExactlyAsync(body.AsMemory(at), silence.Token);
            at = body.Length;
            if (at == length) return body;
            Array.Resize(ref body, (int)Math.Min(length, at * 2L));
        }
    }

    /// <summary>Sends one whole frame; calls from several threads follow one another.</summary>
    public async Task Write(byte[] frame)
    {
        using var stuck = new CancellationTokenSource(TimeSpan.FromSeconds(30));
        await writing.WaitAsync(stuck.Token);
        try
        {
            await stream.WriteAsync(frame, stuck.Token);
        }
        finally
        {
            writing.Release();
        }
    }

    /// <summary>Sends the last frame and waits for the other side to end the connection in order; false when it didn't, and perhaps never read it.</summary>
    internal async Task<bool> Deliver(byte[] frame, TimeSpan limit)
    {
        try
        {
            await Write(frame);
            using var silence = new CancellationTokenSource(limit);
            return await stream.ReadAsync(new byte[1], silence.Token) == 0;
        }
        catch (Exception failure) when (failure is IOException or ObjectDisposedException or OperationCanceledException)
        {
            return false;
        }
    }

    public void Dispose() => client.Dispose();
}
