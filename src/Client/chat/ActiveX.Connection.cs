using System.Net.Sockets;

namespace Quorvel.Client;

/// <summary>How the chat connects, writes, and starts anew after a failure.</summary>
public partial class ActiveX
{
    private const int LongestPause = 30;

    public TcpClient client;
    public NetworkStream stream;

    /// <summary>The last attempt used IPv6.</summary>
    public volatile bool ipv6Only;

    public bool isConnected;
    public bool connecting;
    public bool isWriting;

    /// <summary>A heartbeat waits for its answer.</summary>
    public bool heartbeatWaiting;

    // Seconds that each of them has waited, and may wait.
    public float connectTimer, connectMax = 8;
    public float writeTimer, writeMax = 8;
    public float heartbeatWaitingTimer, heartbeatWaitingMax = 15;

    private Task<TcpClient> opening;
    private System.Threading.Tasks.Task writing;

    public virtual void connect()
    {
        var (host, port) = (i.r.msgServerAddr, i.r.msgServerPort);
        xDebug.Log("连接到的 msg 地址 " + host + " 端口 " + port);
        closeConnection();
        (connecting, connectTimer) = (true, 0);
        opening = System.Threading.Tasks.Task.Run(() => open(host, port));
    }

    /// <summary>Looks whether the attempt has ended.</summary>
    public virtual void connectCallback()
    {
        if (!opening.IsCompleted) return;
        if (!opening.IsCompletedSuccessfully)
        {
            xDebug.LogError(opening.Exception);
            commandFailed();
            return;
        }
        client = opening.Result;
        stream = client.GetStream();
        (opening, connecting, connectTimer) = (null, false, 0);
        isConnected = true;
        retryTimes = 0;
        xDebug.Log("********* ActiveX 连接成功 发送初始信息 ");
        addInitMsg();
    }

    /// <summary>Begins to write the first message of the queue.</summary>
    public virtual void writeToServer()
    {
        if (!msgSendQueue.TryPeek(out var message)) return;
        (isWriting, writeTimer) = (true, 0);
        xDebug.Log($"~~~~~~~~~ ActiveX Send Msg  {message.ToLogString()}");
        writing = stream.WriteAsync(addLength(compress(Frame.Text(message)))).AsTask();
    }

    /// <summary>Looks whether the message has gone out.</summary>
    public virtual void writeCallBack()
    {
        if (!writing.IsCompleted) return;
        if (!writing.IsCompletedSuccessfully)
        {
            xDebug.LogError(writing.Exception);
            commandFailed();
            return;
        }
        msgSendQueue.TryDequeue(out _);
        (writing, isWriting, writeTimer) = (null, false, 0);
        xDebug.Log("@@@ Active X msgSendQueue count :" + msgSendQueue.Count);
    }

    /// <summary>Gives the connection up. The next attempt follows by itself; what waited to be sent is lost, except for paid lines.</summary>
    public virtual void commandFailed()
    {
        closeConnection();
        isConnected = connecting = isWriting = heartbeatWaiting = false;
        msgSendQueue.Clear();
        sentPaidLines.Clear();
        forgetBytes();
        xDebug.Log("********* ActiveX 失败 ");
    }

    public virtual void closeConnection()
    {
        client?.Dispose();
        // An attempt that nobody waits for any more closes its own connection.
        opening?.ContinueWith(late => late.Result.Dispose(), TaskContinuationOptions.OnlyOnRanToCompletion);
        (client, stream, opening, writing) = (null, null, null, null);
    }

    private void retry()
    {
        retryTimes++;
        retryTimer = timer + Math.Min(LongestPause, 5 * retryTimes);
        xDebug.Log("ActiveX 下次重连时间" + retryTimer);
        connect();
    }

    private async Task<TcpClient> open(string host, int port)
    {
        ipv6Only = i.r.isIPV6OnlyByHost(i.gatewayAddr);
        var opened = new TcpClient(ipv6Only ? AddressFamily.InterNetworkV6 : AddressFamily.InterNetwork) { NoDelay = true };
        try
        {
            opened.Client.SetSocketOption(SocketOptionLevel.Socket, SocketOptionName.KeepAlive, true);
            await opened.ConnectAsync(host, port);
            return opened;
        }
        catch
        {
            opened.Dispose();
            throw;
        }
    }
}
