using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The places of the real-time map, and how far they are from one another.</summary>
internal static class Ground
{
    private static readonly BSONObject places = GameSettings.All.Must("RTSLocations");

    public static readonly string[] Places = [.. places.keys];
    public static readonly string[] Cities = [.. Places.Where(place => !IsRally(place))];

    public static readonly string[] Rallies = [.. Places.Where(IsRally)];

    private static readonly Dictionary<string, string[]> near =
        Places.ToDictionary(place => place, place => Places.Where(other => other != place).OrderBy(other => Distance(place, other)).ToArray());

    private static readonly Dictionary<string, string[]> neighbours = Places.ToDictionary(place => place, place => near[place].Where(IsCity).Take(8).ToArray());

    /// <summary>Whether the place is a rally point, where troops gather and nobody attacks them.</summary>
    public static bool IsRally(string place) => place.Contains("rally");

    public static bool IsCity(string place) => places.HasField(place) && !IsRally(place);

    /// <summary>All other places, the nearest first.</summary>
    public static string[] Near(string place) => near[place];

    /// <summary>The eight nearest cities. Computer players go no farther to help a member of their brotherhood, to take a free place or to attack.</summary>
    public static string[] Neighbours(string place) => neighbours[place];

    /// <summary>How long a march takes, in milliseconds.</summary>
    public static long Way(string from, string to, long faster = 0) => MarchTime.Over(Distance(from, to), faster);

    private static double Distance(string from, string to) =>
        Math.Sqrt(Math.Pow(places.Long(from, "x") - places.Long(to, "x"), 2) + Math.Pow(places.Long(from, "y") - places.Long(to, "y"), 2));
}
