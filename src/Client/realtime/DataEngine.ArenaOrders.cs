namespace Quorvel.Client;

/// <summary>The way into an arena, and orders on its map. What a march, a strike or a memo changes there comes as an update.</summary>
public partial class DataEngine
{
    public virtual void getRTSInitData()
    {
        if (!initRTSDataReceieved) r.initRTSData();
    }

    public virtual void initRTSDataCallback(BSONObject reply) { }
    public virtual void joinRTSArenaCallback(BSONObject reply) { }
    public virtual void rtsAccelerateCallback(BSONObject reply) { }
    public virtual void rtsRecallCallback(BSONObject reply) { }
    public virtual void rtsStrikeCallback(BSONObject reply) { }
    public virtual void rtsMemoCallback(BSONObject reply) { }
}
