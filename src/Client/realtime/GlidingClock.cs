namespace Quorvel.Client;

/// <summary>
/// The server's time for everything that moves on the battle map. Each message says what time it is, and the least delayed one is the most
/// exact. If the clock is wrong by less than a second, it doesn't jump but runs a little faster or slower until it is right, so that
/// nothing on the map stops or moves backward.
/// </summary>
public sealed class GlidingClock
{
    /// <summary>
    /// In milliseconds. An error of more than Jump is corrected at once. A message that seems to be late by more than Latest means that the server's clock
    /// was set back.
    /// </summary>
    private const double Jump = 1000, Latest = 15_000;

    /// <summary>
    /// In milliseconds per second: how much faster or slower the clock may run, and how fast the server's and the device's clocks may drift apart.
    /// </summary>
    private const double Haste = 100, Drift = 0.1;

    // The server's time minus the stage's, in milliseconds: as the map shows it, and as the least delayed message gave it.
    private double shown, heard;
    private double heardAt;

    /// <summary>Whether at least one message has told the time.</summary>
    public bool IsSet { get; private set; }

    /// <param name="seconds">The stage's time in seconds.</param>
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

    /// <summary>Accepts whatever time the next message gives: a new connection may lead to a server with a different time.</summary>
    public void Forget() => heardAt = double.NegativeInfinity;

    /// <summary>Must be called once in each displayed frame.</summary>
    public void Glide(float seconds)
    {
        var wrong = heard - shown;
        shown += Math.Abs(wrong) > Jump ? wrong : Math.Clamp(wrong, -Haste * seconds, Haste * seconds);
    }

    /// <summary>
    /// The share of a period that has passed; above 1 when it is over. Subtracting the whole numbers first keeps their
    /// last digits, which a float would round away.
    /// </summary>
    public static float Share(long now, long start, long duration) => duration > 0 ? (now - start) / (float)duration : 1;
}
