namespace Quorvel.Client;

/// <summary>Lets the rules and the screens ask for a heartbeat before the usual time.</summary>
public partial class DataEngine
{
    /// <summary>A value of the heartbeat's timer that is longer than any interval, so that the next one is due.</summary>
    internal const int HeartbeatNow = 200;

    /// <summary>Sends a heartbeat at once, unless one is already under way. <see cref="Sync.hurry"/> sends another one in that case, too.</summary>
    public virtual void tellSoon() => d.timer = HeartbeatNow;

    /// <summary>
    /// Call this again and again while the player waits on a screen for the server or for other players. It sends a heartbeat every five seconds, so that he soon
    /// sees what they have done.
    /// </summary>
    internal void awaitNews()
    {
        if (d.timer >= 5) tellSoon();
    }
}
