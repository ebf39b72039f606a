/*
 * Requests the list of arenas only while initRTSDataReceieved is false; the two reply handlers
 * here do nothing.
 */
namespace Quorvel.Client;

/// <summary>The way into an arena.</summary>
public partial class DataEngine
{
    public virtual void getRTSInitData()
    {
        if (!initRTSDataReceieved) r.initRTSData();
    }

    public virtual void initRTSDataCallback(BSONObject reply) { }
    public virtual void joinRTSArenaCallback(BSONObject reply) { }
}
