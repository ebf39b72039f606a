using System.Numerics;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The hour at which each city opens to attackers. Wherever a player lives, at least one city in his list of near cities is open at any time.
/// </summary>
public sealed partial class CityPlace
{
    /// <summary>The time from one city's hour to the next city's, as a part of a day. Steps of this size spread any number of cities evenly over the day.</summary>
    private const double GoldenStep = 0.6180339887;

    private const int HoursOfDay = 24, WholeDay = (1 << HoursOfDay) - 1;

    /// <summary>
    /// Chooses the hours. First, neighboring cities get hours that are far apart. Then cities are given other hours, beginning with those on the shortest lists
    /// of near cities, until every list has an open city at any time.
    /// </summary>
    private static Dictionary<string, CityPlace> Spread()
    {
        var places = GeographyTables.Cities.keys.ToDictionary(id => id, id => new CityPlace(id, GeographyTables.Cities.Must(id)));
        foreach (var (at, place) in places.Values.OrderBy(place => place.Region).Index()) place.hour = (long)(at * GoldenStep % 1 * Day);

        var lists = GeographyTables.Nations.Select(nation => Around(nation, places.Values)).ToList();
        var gaps = Enumerable.Repeat(WholeDay, lists.Count).ToArray();
        var listed = lists.Index().SelectMany(static list => list.Item.Select(place => (Place: place, list.Index))).GroupBy(static near => near.Place, static near => near.Index);
        foreach (var place in listed.OrderBy(place => place.Min(list => lists[list].Count)))
        {
            var needy = place.Where(list => gaps[list] > 0).ToArray();
            if (needy.Length == 0) continue;
            var hour = Enumerable.Range(0, HoursOfDay).MaxBy(hour => Filled(place.Key.OpenFrom(hour), needy));
            place.Key.hour = hour * Hour;
            foreach (var list in needy) gaps[list] &= ~place.Key.OpenFrom(hour);
        }
        return places;

        int Filled(int open, int[] needy)
        {
            var filled = 0;
            foreach (var list in needy) filled += BitOperations.PopCount((uint)(gaps[list] & open));
            return filled;
        }
    }

    /// <summary>The hours in which the city is open if it opens at the given hour, with one bit for each hour of the day.</summary>
    private int OpenFrom(int hour)
    {
        var open = ((1 << (int)(Window / Hour)) - 1) << hour;
        return (open | open >> HoursOfDay) & WholeDay;
    }

    /// <summary>The cities that players of the nation find in their lists of near cities. The farthest one is left out, as it is on devices.</summary>
    private static List<CityPlace> Around(string nation, IEnumerable<CityPlace> places)
    {
        var (home, most) = (GeographyTables.Capital(nation), 100 * (Settings.At("nearDegrees", nation)?.n ?? DataEngine.NearDegrees));
        var (north, east) = (home.Long("la"), home.Long("lo"));
        var near = places.Where(place => Math.Abs(place.latitude - north) <= most && Math.Abs(place.longitude - east) <= most)
            .OrderBy(place => Strangers.Distance(north, east, place.latitude, place.longitude)).ToList();
        return near[..Math.Clamp(near.Count - 1, 0, DataEngine.MostNear)];
    }

    /// <summary>A number in which the bits of latitude and longitude alternate. When cities are sorted by it, neighbors are close together in the list.</summary>
    private long Region
    {
        get
        {
            var (region, north, east) = (0L, latitude + 9000, longitude + 18000);
            for (var bit = 15; bit >= 0; bit--) region = region << 2 | (north >> bit & 1) << 1 | east >> bit & 1;
            return region;
        }
    }
}
