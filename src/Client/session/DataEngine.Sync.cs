namespace Quorvel.Client;

/// <summary>The game state's services, and the callbacks for replies to heartbeats.</summary>
public partial class DataEngine
{
    public Sync sync;

    /// <summary>Credits what the city produced while the game was closed.</summary>
    public TimeService t;

    /// <summary>The bonuses of the city and its soldiers.</summary>
    public BuffManager bm;

    /// <summary>Shows banners and chat previews across the top of the screen.</summary>
    public BroadcastManager bcm;

    /// <summary>Shows hints that move across the bottom of the screen.</summary>
    public HelpManager hpm;

    public SDKManager sdkm;

    /// <summary>The link to the chat server.</summary>
    public ActiveX a;

    /// <summary>Applies a heartbeat's reply while the game goes on. Until that is done, the next reply waits.</summary>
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
