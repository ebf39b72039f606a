using System.Collections.Concurrent;
using System.Net.Sockets;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// A link that stays open, and reopens after a failure. The socket connects and writes in the background, and the main thread
/// checks in each fixed step whether it has finished. Abandoned connections can't interfere, because nobody checks them anymore.
/// </summary>
/// <typeparam name="T">The type of the messages that wait to be sent.</typeparam>
/// <param name="name">The link's name in the log.</param>
public abstract partial class LastingLink<T>(string name) where T : class
{
    private const int LongestPause = 30;

    private const float HourSeconds = 3600;

    public DataEngine i;

    public TcpClient client;
    public NetworkStream stream;

    /// <summary>Messages to send, oldest first. The first leaves the queue when it has been written.</summary>
    public ConcurrentQueue<T> msgSendQueue;

    /// <summary>Whether the last attempt used IPv6.</summary>
    public volatile bool ipv6Only;

    public bool isConnected;
    public bool connecting;
    public bool isWriting;

    /// <summary>Whether a heartbeat hasn't been answered yet.</summary>
    public bool heartbeatWaiting;

    // How many seconds the link has been waiting for a connection, a write or a heartbeat's answer, and after how many seconds it gives up.
    public float connectTimer, connectMax = 8;
    public float writeTimer, writeMax = 8;
    public float heartbeatWaitingTimer, heartbeatWaitingMax = 15;

    /// <summary>Counts seconds. It starts over every hour, because adding small steps to a large sum would lose precision.</summary>
    public float timer;

    // The values of the timer at which the next attempt and the next heartbeat are due.
    public float retryTimer;
    public float heartbeatTimer;

    /// <summary>Attempts since the last connection.</summary>
    public int retryTimes;

    private Task<TcpClient> opening;
    private System.Threading.Tasks.Task writing;

    /// <summary>Whether the link is connecting, sending a message, or waiting for an answer that hasn't arrived.</summary>
    public bool isBusy =>
        opening is { IsCompleted: false } || writing is { IsCompleted: false } || isAnswerAwaited && client is not null && !client.Client.Poll(0, SelectMode.SelectRead);

    protected virtual bool isAnswerAwaited => heartbeatWaiting && msgSendQueue.IsEmpty;

    /// <summary>The server's address. The host is empty or null until it is known.</summary>
    protected abstract (string Host, int Port) Server { get; }

    /// <summary>Called for each new connection. Queues the messages that introduce this client to the server.</summary>
    public abstract void addInitMsg();

    /// <summary>Queues a heartbeat, and returns the seconds until the next one.</summary>
    protected abstract float Beat();

    protected abstract byte[] Pack(T message);

    public virtual void init()
    {
        timer = 0;
        msgSendQueue = new();
    }

    /// <summary>Called once per fixed step.</summary>
    public virtual void update()
    {
        var step = (float)Clock.FixedLength;
        if (connecting) connectCallback();
        if (isWriting) writeCallBack();
        if (connecting && (connectTimer += step) >= connectMax) commandFailed();
        if (isWriting && (writeTimer += step) >= writeMax) commandFailed();
        if (heartbeatWaiting && (heartbeatWaitingTimer += step) >= heartbeatWaitingMax)
        {
            xDebug.Log(name + " 心跳回复超时");
            commandFailed();
        }
        timer += step;
        if (timer >= HourSeconds) (timer, retryTimer, heartbeatTimer) = (timer - HourSeconds, retryTimer - HourSeconds, heartbeatTimer - HourSeconds);

        if (string.IsNullOrEmpty(Server.Host)) return;
        if (!isConnected)
        {
            // When the game has ended, for example because the player has logged in on another device, the server would only close the connection again.
            if (timer > retryTimer && i.r.globalStatus) retry();
            return;
        }
        if (!isWriting && !msgSendQueue.IsEmpty) writeToServer();
        if (isConnected && timer > heartbeatTimer && !heartbeatWaiting)
        {
            heartbeatTimer = timer + Beat();
            (heartbeatWaiting, heartbeatWaitingTimer) = (true, 0);
        }
        if (isConnected) tryRead();
    }

    /// <summary>Returns a copy of the message that also names the player as its sender.</summary>
    public virtual BSONObject cloneRequest(BSONObject msg)
    {
        var copy = msg?.deepClone() ?? BSONObject.obj;
        copy.Set(("SenderVIPLv", i.getVIPLevel()), ("SenderNation", i.getPlayerNation()), ("SenderName", i.d.username), ("SenderID", i.d.uuid));
        return copy;
    }

    public virtual void connect()
    {
        var (host, port) = Server;
        xDebug.Log(name + " 连接到的地址 " + host + " 端口 " + port);
        closeConnection();
        (connecting, connectTimer) = (true, 0);
        opening = System.Threading.Tasks.Task.Run(() => open(host, port));
    }

    /// <summary>Checks whether the attempt to connect has ended.</summary>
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
        xDebug.Log("********* " + name + " 连接成功 发送初始信息 ");
        addInitMsg();
    }

    /// <summary>Begins to write the first message of the queue.</summary>
    public virtual void writeToServer()
    {
        if (!msgSendQueue.TryPeek(out var message)) return;
        (isWriting, writeTimer) = (true, 0);
        writing = stream.WriteAsync(Pack(message)).AsTask();
    }

    /// <summary>Checks whether the message has gone out.</summary>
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
        xDebug.Log("@@@ " + name + " msgSendQueue count :" + msgSendQueue.Count);
    }

    /// <summary>Closes the connection. The link reconnects by itself, but the messages that were waiting to be sent are lost.</summary>
    public virtual void commandFailed()
    {
        closeConnection();
        msgSendQueue.Clear();
        xDebug.Log("********* " + name + " 失败 ");
    }

    public virtual void closeConnection()
    {
        client?.Dispose();
        // An attempt that nobody is waiting for anymore closes its own connection.
        opening?.ContinueWith(late => late.Result.Dispose(), TaskContinuationOptions.OnlyOnRanToCompletion);
        (client, stream, opening, writing) = (null, null, null, null);
        isConnected = connecting = isWriting = heartbeatWaiting = false;
        forgetBytes();
    }

    /// <summary>Switches between the last two addresses that the game server has named for this link.</summary>
    protected virtual void seekServer() { }

    private void retry()
    {
        // Every third attempt goes to the other address, and the attempt after it switches back.
        if (retryTimes > 1 && retryTimes % 3 != 1) seekServer();
        retryTimes++;
        retryTimer = timer + Math.Min(LongestPause, 5 * retryTimes);
        xDebug.Log(name + " 下次重连时间" + retryTimer);
        connect();
    }

    private async Task<TcpClient> open(string host, int port)
    {
        var opened = await i.r.Reach(host, port, i.r.isIPV6OnlyByHost(i.gatewayAddr));
        ipv6Only = RemoteDatabaseX.IsOverIPV6(opened);
        opened.Client.SetSocketOption(SocketOptionLevel.Socket, SocketOptionName.KeepAlive, true);
        return opened;
    }
}
