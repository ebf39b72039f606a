namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>The server has opened the real-time session.</summary>
    public virtual void initRTSSessionCallback(BSONObject reply) => enableRTSUpdate = succeeded(reply);

    public virtual void rtsInitRTSSessionPhase2Callback(BSONObject reply) =>
        xDebug.LogError("rtsInitRTSSessionPhase2Callback " + reply["request"]?.str);

    public virtual void rtsHeartbeatCallback(BSONObject reply)
    {
        if (!succeeded(reply)) xDebug.LogError(" RTS 心跳回复数据 失败 ");
        rtsX.heartbeatWaiting = false;
        rtsX.heartbeatWaitingTimer = 0;
    }

    public virtual void initRTSDataCallback(BSONObject reply) { }
    public virtual void joinRTSArenaCallback(BSONObject reply) { }

    public virtual void getRTSArenaStandardDataCallback(BSONObject reply)
    {
        rtsPollFinished = true;
        if (succeeded(reply) && reply["activeArenaData"] is { IsObject: true } arena) rtsArenaData.SetField(arena["ctl"]["uaid"].str, arena.ToXSONObject());
    }

    public virtual void rtsDeployCallback(BSONObject reply) { }
}
