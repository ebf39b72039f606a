namespace Quorvel.Client;

/// <summary>What keeps the game in step with the servers.</summary>
public partial class DataEngine
{
    public Sync sync;

    /// <summary>The time that passed while the game was closed.</summary>
    public TimeService t;

    /// <summary>What speeds up the city and strengthens its soldiers.</summary>
    public BuffManager bm;

    /// <summary>Banners and chat previews across the top.</summary>
    public BroadcastManager bcm;

    /// <summary>Hints that cross the bottom.</summary>
    public HelpManager hpm;

    /// <summary>The way to the platform's own program.</summary>
    public SDKManager sdkm;

    /// <summary>The link to the chat server.</summary>
    public ActiveX a;

    /// <summary>Applies a heartbeat's reply while the game goes on; the next reply waits for it.</summary>
    public virtual void heartbeatCallback(BSONObject r)
    {
        holdNonBlocking(r);
        Run(sync.heartbeatCallback(r));
    }

    public virtual void heartbeatInitCallback(BSONObject r)
    {
        holdNonBlocking(r);
        Run(firstReply(r));
    }
}
