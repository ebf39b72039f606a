using System.Collections.Concurrent;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The link to the chat server, which stays open. Everything happens in the game's fixed steps: each looks what the socket has done
/// meanwhile, so nothing here is ever changed by two threads, and what an abandoned connection still does is seen by nobody.
/// </summary>
public partial class ActiveX
{
    public DataEngine i;

    /// <summary>Messages to send, oldest first. The first leaves the queue when it has been written.</summary>
    public ConcurrentQueue<BSONObject> msgSendQueue;

    /// <summary>After so many seconds the clock begins anew: its steps are small, and would be lost in a large sum.</summary>
    private const float Hour = 3600;

    /// <summary>Seconds since this object began, without the full hours.</summary>
    public float timer;

    // When the next attempt and the next heartbeat are due, by that clock.
    public float retryTimer;
    public float heartbeatTimer = 3;

    /// <summary>Attempts since the last connection.</summary>
    public int retryTimes;

    private string enteredUBID, enteredNation;

    public virtual void init()
    {
        timer = 0;
        msgSendQueue = new();
        (broMsgReceived, nationMsgReceived, worldMsgReceived) = (BSONObject.arr, BSONObject.arr, BSONObject.arr);
    }

    /// <summary>Once a fixed step.</summary>
    public virtual void update()
    {
        var step = (float)Clock.FixedLength;
        var hasHost = !string.IsNullOrEmpty(i.r.msgServerAddr);
        if (connecting) connectCallback();
        if (isWriting) writeCallBack();
        if (connecting && (connectTimer += step) >= connectMax) commandFailed();
        if (isWriting && (writeTimer += step) >= writeMax) commandFailed();
        if (heartbeatWaiting && (heartbeatWaitingTimer += step) >= heartbeatWaitingMax)
        {
            xDebug.Log("心跳回复超时");
            commandFailed();
        }
        timer += step;
        if (timer >= Hour) (timer, retryTimer, heartbeatTimer) = (timer - Hour, retryTimer - Hour, heartbeatTimer - Hour);

        if (!hasHost) return;
        if (!isConnected)
        {
            if (timer > retryTimer) retry();
            return;
        }
        // Who joins a brotherhood hears it at once.
        if (enteredUBID != i.getUBID() || enteredNation != i.getPlayerNation()) addInitMsg();
        if (!isWriting && !msgSendQueue.IsEmpty) writeToServer();
        if (isConnected && timer > heartbeatTimer && !heartbeatWaiting) sendHeartbeat();
        if (isConnected) tryRead();
    }

    /// <summary>Queues a copy of the message with its sender. Callable from any thread.</summary>
    public virtual void addMsg(BSONObject msg) => msgSendQueue.Enqueue(cloneRequest(msg));

    public virtual BSONObject cloneRequest(BSONObject msg)
    {
        var copy = msg?.deepClone() ?? BSONObject.obj;
        copy.Set(("SenderVIPLv", i.getVIPLevel()), ("SenderNation", i.getPlayerNation()), ("SenderName", i.d.username), ("SenderID", i.d.uuid));
        return copy;
    }

    /// <summary>Enters the player's channels.</summary>
    public virtual void addInitMsg()
    {
        enter("Brotherhood", enteredUBID = i.getUBID());
        enter("Nation", enteredNation = i.getPlayerNation());
        enter("World", "World");

        void enter(string channel, string gid)
        {
            if (string.IsNullOrEmpty(gid)) return;
            addMsg(command("RegGID", channel, gid, "test"));
            addMsg(command("Sub", channel, gid, ""));
        }
    }

    private static BSONObject command(string cmd, string channel, string gid, string content) =>
        Row.Of(("Type", "Cmd"), ("Cmd", cmd), ("GID", gid), ("Channel", channel), ("Content", content));

    private void sendHeartbeat()
    {
        heartbeatTimer = timer + i.activeXHeartbeatInterval;
        addMsg(Row.Of(("Type", "Heartbeat")));
        (heartbeatWaiting, heartbeatWaitingTimer) = (true, 0);
    }
}
