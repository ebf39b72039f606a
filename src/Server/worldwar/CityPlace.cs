using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What never changes about a city of the world: where it is, how much it counts, and at which hour of the day it can be attacked.</summary>
public sealed partial class CityPlace
{
    private static readonly Lazy<Dictionary<string, CityPlace>> all = new(Spread);

    private readonly long latitude, longitude;
    private long hour;

    private CityPlace(string id, BSONObject city)
    {
        (Id, Nation, Name, Stars, IsGreat) = (id, city.Text("co"), city.Text("na"), (int)city.Must("st").n, city.Must("st2").n == 10);
        (latitude, longitude) = (city.Must("la").n, city.Must("lo").n);
        IsSpecial = Settings.Must("specialCityList").HasField(id);
        Window = 1000 * (IsSpecial ? Settings.Must("specialCityAttackWindow") : Settings.Must($"cityStar{Stars}AttackWindow")).n;
        MostHolders = (int)(IsSpecial ? Settings.Must("specialMaxOwner") : Settings.Must($"cityStar{Stars}MaxOwner")).n;
    }

    /// <summary>All cities by id, in the order of <see cref="GeographyTables.Cities"/>.</summary>
    public static IReadOnlyDictionary<string, CityPlace> All => all.Value;

    public static BSONObject Settings => GameSettings.All.Must("worldWarSettings");

    public string Id { get; }
    public string Nation { get; }
    public string Name { get; }
    public int Stars { get; }
    public int MostHolders { get; }

    /// <summary>Whether the city is more than a mere town.</summary>
    public bool IsGreat { get; }

    public bool IsSpecial { get; }

    public bool IsCapital => GeographyTables.CapitalId(Nation) == Id;

    /// <summary>The points that the city gives its holders.</summary>
    public long Score => IsSpecial ? Settings.Must("specialCityScore").n : Stars;

    /// <summary>How long the city can be attacked each day, in milliseconds.</summary>
    public long Window { get; }

    /// <summary>When the city last opened to attacks. It may still be open.</summary>
    public long LastOpening(long now) => now - (now - hour) % Day;

    /// <summary>The start of the last attack window that has already ended.</summary>
    public long LastClosed(long now) => LastOpening(now) is var last && last + Window <= now ? last : last - Day;

    public bool IsOpen(long now) => now < LastOpening(now) + Window;

    /// <summary>The time that clients receive as the end of the city's protection. While the city is open, this time is in the past.</summary>
    public long Opens(long now) => LastClosed(now) + Day;
}
