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

    /// <summary>How many bytes may wait for a client. If there are more, the connection is closed: a new one brings the client up to date sooner.</summary>
    private const int MostWaiting = 1 << 18;

    private readonly Queue<byte[]> waiting = [];
    private int waitingBytes;

    internal Connection(TcpClient client)
    {
        this.client = client;
        client.NoDelay = true;
        client.SendBufferSize = MostWaiting;
        stream = client.GetStream();
        Reached = ((IPEndPoint)client.Client.LocalEndPoint!).Address;
        var from = ((IPEndPoint)client.Client.RemoteEndPoint!).Address;
        From = from.Equals(IPAddress.IPv6Loopback) ? IPAddress.Loopback : from.IsIPv4MappedToIPv6 ? from.MapToIPv4()
            : from.AddressFamily == AddressFamily.InterNetworkV6 ? new IPAddress([.. from.GetAddressBytes().AsSpan(0, 8), .. new byte[8]]) : from;
    }

    /// <summary>The server's address, as the client knows it.</summary>
    public IPAddress Reached { get; }

    /// <summary>
    /// The client's address. With IPv6, it is only the address of the client's network, because a client can change its own address there at will.
    /// </summary>
    public IPAddress From { get; }

    public long Opened { get; } = Environment.TickCount64;

    /// <summary>When the client's last frame came; 0 before the first.</summary>
    public long Heard { get; private set; }

    /// <summary>Returns the next frame's body, or null when the client has ended the connection.</summary>
    /// <param name="limit">If the whole frame hasn't arrived within this time, an exception is thrown.</param>
    /// <param name="most">How many bytes a frame may have, unless <paramref name="mostOf"/> allows it more.</param>
    /// <param name="mostOf">Receives the first <paramref name="most"/> bytes of a larger frame, and returns how many bytes this frame may have.</param>
    public async Task<byte[]?> Read(TimeSpan limit, int most, Func<byte[], int>? mostOf = null)
    {
        using var silence = new CancellationTokenSource(limit);
        var head = new byte[4];
        if (await stream.ReadAtLeastAsync(head, 4, throwOnEndOfStream: false, silence.Token) < 4) return null;
        var length = BinaryPrimitives.ReadInt32BigEndian(head);
        if (length < 0 || length > most && mostOf is null) throw new InvalidDataException("a frame of a wrong length");

        // The buffer grows as bytes arrive, so that a client can't use up memory just by announcing a large frame.
        var body = new byte[Math.Min(length, 4096)];
        for (var at = 0; ;)
        {
            await stream.ReadExactlyAsync(body.AsMemory(at), silence.Token);
            at = body.Length;
            if (at == length)
            {
                Heard = Environment.TickCount64;
                return body;
            }
            if (at == most && length > mostOf?.Invoke(body)) throw new InvalidDataException("a frame that is too large");
            Array.Resize(ref body, (int)Math.Min(at < most ? Math.Min(length, most) : length, at * 2L));
        }
    }

    /// <summary>Sends a whole frame, but first waits for any frame that another thread is sending.</summary>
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

    /// <summary>Sends the frame after those that are already waiting, without blocking the caller. A client that reads too slowly is disconnected.</summary>
    public void Send(byte[] frame)
    {
        lock (waiting)
        {
            if (waiting.Count > 0 && waitingBytes + frame.Length > MostWaiting)
            {
                Refusal.Tell($"{From}", "more news, as nobody reads them");
                Dispose();
                return;
            }
            waiting.Enqueue(frame);
            waitingBytes += frame.Length;
            if (waiting.Count == 1) _ = Task.Run(SendWaiting);
        }
    }

    private async Task SendWaiting()
    {
        try
        {
            for (var isMore = true; isMore;)
            {
                byte[] next;
                lock (waiting) next = waiting.Peek();
                await Write(next);
                lock (waiting)
                {
                    waiting.Dequeue();
                    waitingBytes -= next.Length;
                    isMore = waiting.Count > 0;
                }
            }
        }
        catch (Exception failure) when (failure is IOException or ObjectDisposedException or OperationCanceledException)
        {
            Dispose();
        }
    }

    /// <summary>
    /// Sends the last frame and waits until the client closes the connection. Returns false if the connection fails or stays open for longer than the limit:
    /// then the client may not have received the frame.
    /// </summary>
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
