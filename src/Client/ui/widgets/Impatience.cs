namespace Quorvel.Client;

/// <summary>
/// While a player waits on a screen for the server's decision, this sends a heartbeat every few seconds, so that he soon sees the decision.
/// </summary>
public struct Impatience
{
    /// <summary>How many milliseconds pass before each heartbeat, including the first one.</summary>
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
