using System.Collections.Concurrent;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The link to the real-time server, which reports what happens in the arena that the player looks at.</summary>
public class RTSX : LastingLink<RequestData>
{
    /// <summary>Seconds between two heartbeats while the player looks at an arena. They are frequent, so that a dead connection is noticed soon.</summary>
    private const float WatchingInterval = 10;

    /// <summary>After this many seconds without a message, the player is told why nothing moves. Even on a quiet map, heartbeats are answered more often.</summary>
    private const float LongestSilence = WatchingInterval + 5;

    /// <summary>For how many seconds the player has been looking at an arena without a message from the server.</summary>
    private float silence;

    /// <summary>How many messages the server still has to answer.</summary>
    private int unanswered;

    /// <summary>The server's messages that wait to be handled on the main thread. The "ServiceName" of each names the operation that handles it.</summary>
    public ConcurrentQueue<BSONObject> nonBlockingResults = new();

    /// <summary>The message that is being handled, as it arrived.</summary>
    public byte[] responseRawBytes;

    public RTSX() : base("RTSX") => heartbeatTimer = 30;

    /// <summary>
    /// Whether the map on the screen gets no news. The game server may still answer: this also happens if a router or a firewall lets only the first of the
    /// server's ports through.
    /// </summary>
    internal bool isMapCutOff => silence > LongestSilence;

    protected override (string Host, int Port) Server => (i.r.rtsServerAddr, i.r.rtsServerPort);

    protected override void seekServer() => i.r.seekRtsServer();

    protected override bool isAnswerAwaited => unanswered > 0;

    public override void init()
    {
        base.init();
        nonBlockingResults = new();
    }

    public override void update()
    {
        silence = i.activeUAID is null ? 0 : silence + (float)Clock.FixedLength;
        if (i.activeUAID is not null) heartbeatTimer = Math.Min(heartbeatTimer, timer + WatchingInterval);
        base.update();
    }

    /// <summary>Greets the server. It then reports no changes in an arena until this device has asked for the arena's data again.</summary>
    public override void addInitMsg() =>
        addAndEncodeMsg(Row.Of(("ServiceName", "InitRTSSessionPhase2"), ("uuid", i.d.uuid), ("ubid", i.getUBID() ?? ""), ("nation", i.getPlayerNation() ?? "")));

    public virtual void addAndEncodeMsg(BSONObject msg)
    {
        if (i.allowDebug) xDebug.LogR($"RTS 原始 request going to send: {msg.ToLogString()}");
        msgSendQueue.Enqueue(new RequestData(i.r, Row.Of(("c", "valor"), ("v", i.clientVersion), ("u", i.d.uuid)), cloneRequest(msg)));
    }

    /// <summary>Decodes the message that has arrived, and passes it on.</summary>
    public virtual void commandSucceeded()
    {
        var response = new ResponseData(i.r, responseRawBytes);
        responseRawBytes = null;
        if (response.secret is { } reply) handleServerResponse(reply);
    }

    public virtual void handleServerResponse(BSONObject response)
    {
        if (i.allowLog) xDebug.Log($"********* RTS 服务器回复 {response.ToLogString()}");
        silence = 0;
        if (response["ServiceName"]?.str != "MapUpdates") unanswered--;
        if (response["serverTime"] is { IsNumber: true } time) i.rtsClock.Hear(time.n, i.Stage.Clock.Seconds);
        nonBlockingResults.Enqueue(response);
    }

    public override void connectCallback()
    {
        unanswered = 0;
        base.connectCallback();
        if (isConnected) i.rtsClock.Forget();
    }

    protected override byte[] Pack(RequestData message)
    {
        unanswered++;
        return message.finalData;
    }

    protected override void Take(byte[] body)
    {
        responseRawBytes = body;
        commandSucceeded();
    }

    protected override float Beat()
    {
        addAndEncodeMsg(Row.Of(("ServiceName", "Heartbeat")));
        return i.rtsXHeartbeatInterval;
    }
}
