namespace Quorvel.Client;

/// <summary>
/// Lets a player who waits on a screen for the server's decision see it within seconds: heartbeats follow one another until it's there.
/// </summary>
public struct Impatience
{
    /// <summary>Milliseconds before each heartbeat, even before the first one.</summary>
    private const long Pause = 5000;

    private long seen, last;

    /// <summary>Call this again and again while the player waits.</summary>
    public void Wait(DataEngine i)
    {
        var now = i.d.serverTime;
        if (Math.Abs(now - seen) > Pause) last = now;
        seen = now;
        if (now - last < Pause) return;
        last = now;
        i.tellSoon();
    }
}
