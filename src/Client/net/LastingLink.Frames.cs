using System.Net.Sockets;

namespace Quorvel.Client;

/// <summary>
/// Reads frames from the connection. The first 4 bytes of a frame are the length of its content, with the
/// highest byte first. A read may end anywhere in a frame.
/// </summary>
public abstract partial class LastingLink<T>
{
    /// <summary>The most reads in one step, so that a flood of messages doesn't hold up the game.</summary>
    private const int MostReads = 64;

    public byte[] readBuff = new byte[1024];

    /// <summary>What has been read and not yet handled.</summary>
    public MemoryStream memBuffer = new();

    /// <summary>Where in <see cref="memBuffer"/> the next frame, or the rest of one, begins.</summary>
    public int readPosition;

    /// <summary>Whether the next frame's length has been read, but not yet its content.</summary>
    public bool lengthReceieved;
    public int packageLength;

    /// <summary>Handles a frame's content. Damaged content must be dropped without an exception, which would close the connection.</summary>
    protected abstract void Take(byte[] body);

    /// <summary>Reads what has arrived. If the other side has closed the connection, the read returns 0 bytes.</summary>
    public virtual void tryRead()
    {
        try
        {
            for (var reads = 0; isConnected && reads < MostReads && client.Client.Poll(0, SelectMode.SelectRead); reads++)
                readCallback(stream.Read(readBuff));
        }
        catch (Exception exception)
        {
            xDebug.LogError(exception + "### " + name + " read exception");
            // An IOException or SocketException only means that the connection was cut.
            if (exception is not (IOException or SocketException)) i.ExceptionHandler(exception);
            commandFailed();
        }
    }

    public virtual void readCallback(int count)
    {
        if (count == 0)
        {
            xDebug.Log("### " + name + " read 0");
            commandFailed();
            return;
        }
        memBuffer.Write(readBuff, 0, count);
        handleInBytes();
    }

    /// <summary>Handles all complete frames, and keeps the rest for the next read.</summary>
    public virtual void handleInBytes()
    {
        while (true)
        {
            var unread = memBuffer.GetBuffer().AsSpan(readPosition, (int)memBuffer.Length - readPosition);
            if (!lengthReceieved)
            {
                if (unread.Length < Frame.LengthSize) break;
                packageLength = Frame.ReadLength(unread);
                if (packageLength is < 0 or > Frame.LargestSize) throw new InvalidDataException($"A message of {packageLength} bytes");
                readPosition += Frame.LengthSize;
                lengthReceieved = true;
                continue;
            }
            if (unread.Length < packageLength) break;
            var body = unread[..packageLength].ToArray();
            readPosition += packageLength;
            lengthReceieved = false;
            Take(body);
        }

        var rest = memBuffer.GetBuffer().AsSpan(readPosition, (int)memBuffer.Length - readPosition);
        rest.CopyTo(memBuffer.GetBuffer());
        memBuffer.SetLength(rest.Length);
        memBuffer.Position = rest.Length;
        readPosition = 0;
    }

    private void forgetBytes()
    {
        memBuffer = new();
        readPosition = 0;
        lengthReceieved = false;
    }
}
