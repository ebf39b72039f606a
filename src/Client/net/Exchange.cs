using System.Net.Sockets;

namespace Quorvel.Client;

/// <summary>
/// One attempt to send a command. It has its own connection and buffers, so whatever completes late can't affect the
/// next attempt. It ends with whatever comes first: the whole reply, a failure or the timeout.
/// </summary>
public sealed class Exchange(string command, BSONObject param, uint number)
{
    private readonly CancellationTokenSource closing = new();
    private int settled;

    public readonly string command = command;
    public readonly BSONObject param = param;

    /// <summary>The command's own number, which is the same in each attempt.</summary>
    public readonly uint number = number;

    /// <summary>What kind of request this is, from its field "c". The reply's "c" is the same, or "error".</summary>
    public string stage;

    /// <summary>Where the command was sent.</summary>
    public (string Host, int Port) place;

    public TcpClient client;
    public NetworkStream stream;
    public readonly byte[] readBuff = new byte[1024];

    /// <summary>What has been received, the length field included.</summary>
    public readonly MemoryStream memBuffer = new();

    /// <summary>The number of bytes after the length field, according to that field.</summary>
    public int packageLength;

    /// <summary>Ends the attempt to connect as soon as nobody waits for it anymore.</summary>
    public CancellationToken Closed => closing.Token;

    public bool IsSettled => Volatile.Read(ref settled) != 0;

    /// <summary>Marks the attempt as ended. Returns true only for the first caller, who then deals with the outcome.</summary>
    public bool Settle() => Interlocked.Exchange(ref settled, 1) == 0;

    /// <summary>Adds the bytes that were just read. Returns true when the reply is complete.</summary>
    public bool Take(int count)
    {
        memBuffer.Write(readBuff, 0, count);
        if (memBuffer.Length < Frame.LengthSize) return false;
        packageLength = Frame.ReadLength(memBuffer.GetBuffer());
        if (packageLength is < 0 or > Frame.LargestSize) throw new InvalidDataException($"A reply of {packageLength} bytes");
        return memBuffer.Length - Frame.LengthSize >= packageLength;
    }

    /// <summary>The reply without its length field and without any bytes after its end.</summary>
    public byte[] Reply() => memBuffer.GetBuffer().AsSpan(Frame.LengthSize, packageLength).ToArray();

    public void Close()
    {
        closing.Cancel();
        stream?.Dispose();
        client?.Dispose();
    }
}
