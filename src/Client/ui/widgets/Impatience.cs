namespace Quorvel.Client;

/// <summary>Whoever waits on a screen for what the server decides sees it within seconds: one heartbeat follows the other until it's there.</summary>
public struct Impatience
{
    /// <summary>Milliseconds.</summary>
    private const long Pause = 3000;

    private long last;

    public void Ask(DataEngine i)
    {
        if (Math.Abs(i.d.serverTime - last) < Pause) return;
        last = i.d.serverTime;
        i.tellSoon();
    }
}
