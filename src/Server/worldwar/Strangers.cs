using System.Collections.Concurrent;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The computer players who attack a city. A city can be attacked only during its daily window. The same window always has the same attackers, so
/// nothing has to be stored until they have fought.
/// </summary>
internal sealed class Strangers
{
    /// <summary>How many nations around a city send armies there.</summary>
    private const int Around = 8;

    /// <summary>On average, computer players attack an ordinary city less than once in this many days, unless people hold or attack it.</summary>
    private const int Calm = 15;

    private static readonly ConcurrentDictionary<string, string[]> neighbours = [];

    private readonly World world;
    private readonly Dictionary<string, List<PlayerLine>> computers;
    private readonly HashSet<string> ids, people;
    private readonly long until;
    private int? taken;

    /// <summary>Reads which computer players there are now.</summary>
    public Strangers(World world)
    {
        this.world = world;
        var all = world.Players.ComputerLines();
        computers = all.GroupBy(static player => player.Nation).ToDictionary(static nation => nation.Key, static nation => nation.ToList());
        ids = all.Select(static player => player.Id).ToHashSet();
        people = [.. world.Players.NationsOfPeople()];
        until = world.Now + Hour;
    }

    /// <summary>Whether there may be different computer players by now.</summary>
    public bool AreOld => world.Now >= until;

    public bool Include(string player) => ids.Contains(player);

    /// <param name="Force">The worth of the attacker's army, as a multiple of the garrison's.</param>
    /// <param name="Destroyed">The part of the garrison that he destroys. It counts only if no people are involved; otherwise the battle is fought out.</param>
    public readonly record struct Attacker(long At, PlayerLine Player, double Force, double Destroyed);

    /// <param name="isContested">Whether people hold the city or attack it. If so, more computer players come.</param>
    public List<Attacker> Of(CityPlace place, long opening, bool isContested)
    {
        var luck = new Luck(place.Id, opening);
        if (!place.IsGreat && luck.Next() * Calm > 1 && !isContested) return [];
        var most = place.IsCapital && !isContested ? 3 : 5;
        var count = (int)((most + 1) * Math.Pow(luck.Next(), 2));
        var attackers = new List<Attacker>(count);
        for (var at = 0; at < count; at++)
        {
            var (moment, force) = (opening + (long)((at + luck.Next()) / count * place.Window), 0.3 + 0.9 * luck.Next());
            if (Somebody(place, luck) is { } player && !attackers.Exists(other => other.Player.Id == player.Id)) attackers.Add(new(moment, player, force, Share(force)));
        }
        return attackers;
    }

    /// <summary>The new holders of a city after a window in which only computer players attacked it; empty if it didn't fall.</summary>
    public List<PlayerLine> Conquerors(CityPlace place, BSONObject city, List<Attacker> attackers, long opening)
    {
        var (luck, holder) = (new Luck(place.Id, ~opening), city.Must("ownerInfo3"));
        // Natives soon win back a great city that foreigners have taken.
        if (place.IsGreat && holder.Count > 0 && Cities.NationOf(holder) != place.Nation)
            return luck.Next() < 0.4 || opening - city.Long("occupyTime3") > 3 * Day / 2 ? Natives(place) : [];
        if (place.IsCapital) return luck.Next() < Weakness(place) && Somebody(place, luck) is { } one ? [one] : [];
        return attackers.Sum(static attacker => attacker.Destroyed) < 0.5 ? []
            : [.. attackers.OrderByDescending(static attacker => attacker.Destroyed).Select(static attacker => attacker.Player).Take(place.MostHolders)];
    }

    /// <summary>Some computer players of the city's own nation.</summary>
    public List<PlayerLine> Natives(CityPlace place)
    {
        var own = computers[place.Nation];
        var first = (int)(new Luck(place.Id, 0).Next() * own.Count);
        return [.. own.Concat(own).Skip(first).Take(Math.Min(own.Count, Math.Min(place.MostHolders, 3)))];
    }

    /// <summary>Makes sure that every nation has a computer player who can hold its cities.</summary>
    public static void Settle(World world)
    {
        var known = world.Players.ComputerLines().Select(static player => player.Nation).ToHashSet();
        var random = new Random(11);
        foreach (var nation in GeographyTables.Nations)
            if (!known.Contains(nation)) Crowd.Newcomer(world, nation, random.Next(Crowd.Size), random);
    }

    /// <summary>
    /// How likely a capital is to fall in a window in which only computer players attack it. This keeps a few capitals in foreign hands at any time. The capital
    /// of a nation that people play for falls more often.
    /// </summary>
    private double Weakness(CityPlace place) =>
        (taken ??= world.CityIndex.ForeignCapitals()) >= 9 ? 0 : people.Contains(place.Nation) ? 0.1 : taken < 6 ? 0.05 : 0.02;

    /// <summary>Must be called when a capital has changed hands. The capitals in foreign hands are then counted again.</summary>
    public void CountCapitals() => taken = null;

    /// <summary>What part of a garrison an attacker destroys in an average battle. "force" is his army's worth as a multiple of the garrison's.</summary>
    private static double Share(double force) => force < 1 ? 0.17 * force : 0.17 + 0.47 * (force - 1);

    /// <summary>A computer player of a nation near the city, or null.</summary>
    private PlayerLine? Somebody(CityPlace place, Luck luck)
    {
        var near = Near(place.Nation);
        return computers.GetValueOrDefault(near[(int)(luck.Next() * near.Length)]) is { } there ? there[(int)(luck.Next() * there.Count)] : null;
    }

    /// <summary>The nations whose capitals are closest to that of the given nation.</summary>
    private static string[] Near(string nation) => neighbours.GetOrAdd(nation, static nation =>
        [.. GeographyTables.Nations.Where(other => other != nation).OrderBy(other => Distance(GeographyTables.Capital(nation), GeographyTables.Capital(other))).Take(Around)]);

    private static double Distance(BSONObject? one, BSONObject? other) => Distance(one.Long("la"), one.Long("lo"), other.Long("la"), other.Long("lo"));

    /// <summary>The square of the distance between two places. Coordinates and distances are in hundredths of a degree.</summary>
    internal static double Distance(long north, long east, long otherNorth, long otherEast)
    {
        var apart = Math.Abs(east - otherEast);
        var width = Math.Min(apart, 36000 - apart) * Math.Cos(north / 100.0 * Math.PI / 180);
        return Math.Pow(north - otherNorth, 2) + width * width;
    }
}
