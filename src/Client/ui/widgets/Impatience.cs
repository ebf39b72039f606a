namespace Quorvel.Client;

/// <summary>Whoever waits on a screen for what the server decides sees it within seconds: one heartbeat follows the other until it's there.</summary>
public struct Impatience
{
    /// <summary>Milliseconds, also before the first one.</summary>
    private const long Pause = 5000;

    private long seen, last;

    /// <summary>To be called as long as he waits.</summary>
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
