namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>An hour less than a day: whoever comes back at the same time finds it over.</summary>
    public const long PlayersDay = 23 * Hour;

    /// <summary>Whether the day is over. If so, the next one begins now.</summary>
    private bool isDayOver(XSONObject counters, string reset)
    {
        if (d.serverTime < counters.Long(reset)) return false;
        counters.SetField(reset, d.serverTime + PlayersDay);
        return true;
    }
}
