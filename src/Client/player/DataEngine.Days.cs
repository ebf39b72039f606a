namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>
    /// The length of a player's day. It is an hour shorter than a real day, so that
    /// it's over when he comes back at the same time tomorrow.
    /// </summary>
    public const long PlayersDay = 23 * Hour;

    /// <summary>Whether the day is over. If so, the next one begins now.</summary>
    private bool isDayOver(XSONObject counters, string reset)
    {
        if (d.serverTime < counters.Long(reset)) return false;
        counters.SetField(reset, d.serverTime + PlayersDay);
        return true;
    }
}
