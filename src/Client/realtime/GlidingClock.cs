namespace Quorvel.Client;

/// <summary>
/// The server's time for everything that moves on the battle map. Each message tells it, the least delayed one best. The clock never jumps by less
/// than a
/// second: it runs a little faster or slower until it is right, so that nothing on the map stands still or goes back.
/// </summary>
public sealed class GlidingClock
{
    /// <summary>Milliseconds: an error above the first is corrected at once, and no message is as late as the second.</summary>
    private const double Jump = 1000, Latest = 15_000;

    /// <summary>Milliseconds a second: how much faster or slower it runs, and how far two clocks may drift apart.</summary>
    private const double Haste = 100, Drift = 0.1;

    // The server's milliseconds minus the device's own, as they are shown and as the best message had them.
    private double shown, heard;
    private double heardAt;

    /// <summary>A message has told the time.</summary>
    public bool IsSet { get; private set; }

    /// <param name="seconds">The stage's time.</param>
    public long At(double seconds) => (long)(seconds * 1000 + shown);

    public void Hear(long serverTime, double seconds)
    {
        var said = serverTime - seconds * 1000;
        var known = heard - (seconds - heardAt) * Drift;
        if (IsSet && said < known && said > known - Latest) return;
        (heard, heardAt) = (said, seconds);
        if (!IsSet) shown = heard;
        IsSet = true;
    }

    /// <summary>A new connection may lead to a server with a different time.</summary>
    public void Forget() => heardAt = double.NegativeInfinity;

    /// <summary>Once a displayed frame.</summary>
    public void Glide(float seconds)
    {
        var wrong = heard - shown;
        shown += Math.Abs(wrong) > Jump ? wrong : Math.Clamp(wrong, -Haste * seconds, Haste * seconds);
    }

    /// <summary>
    /// The share of a period that has passed; above 1 once it is over. The times are subtracted before anything is rounded, so they keep their last
    /// digits.
    /// </summary>
    public static float Share(long now, long start, long duration) => duration > 0 ? (now - start) / (float)duration : 1;
}
