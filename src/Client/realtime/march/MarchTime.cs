namespace Quorvel.Client;

/// <summary>How long armies march on the battle map. The server uses it, too.</summary>
public static class MarchTime
{
    private const long Start = 15_000, Longest = 180_000;
    private const int MostFaster = 50;

    /// <summary>The speed of armies, in map units per second.</summary>
    private const double Speed = 12;

    /// <summary>How many milliseconds a march takes.</summary>
    /// <param name="distance">In map units.</param>
    /// <param name="faster">The percentage of time that the player saves, thanks to the places that he holds.</param>
    public static long Over(double distance, long faster = 0)
    {
        var time = Math.Min(Start + (long)(1000 * distance / Speed), Longest);
        return time - time * Math.Min(MostFaster, faster) / 100;
    }
}
