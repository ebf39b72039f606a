namespace Quorvel.Client;

/// <summary>
/// What a shield for a number of hours costs, and whether the player may have it now. The shop shows both, and checks both again when the player
/// buys.
/// </summary>
public readonly struct ShieldTerms(DataEngine i, long hours)
{
    /// <summary>Each second of protection costs a grain of time sand.</summary>
    internal const int HourSeconds = 3600;

    /// <summary>The price in time sand.</summary>
    public long price => hours * HourSeconds;
    public bool canPay => i.held("timeSand") >= price;

    /// <summary>Whether the waiting period after the last shield is over, and the server has answered every order for a shield.</summary>
    public bool isReady => i.getShieldAvaiableCountdown() == 0 && !i.isShieldOrdered;

    public bool met => hours > 0 && isReady && canPay;
}
