using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The lists of the best, best first. Tables beside the store tell who is on them, so that no record is read.</summary>
internal sealed class Ranks
{
    private const int Shown = 100;

    private readonly World world;
    private readonly KeptText players, brotherhoods, arena, holders, conquerors;

    public Ranks(World world)
    {
        this.world = world;
        string[] people = [Player.Kind, "battles", "interact", Brotherhood.Kind];
        players = new(world, () => Listed(world.Players.Best(Shown), line => Entry(line).With(("gloryMedals", line.Honor))), people);
        brotherhoods = new(world, () => Listed(world.Brotherhoods.Best(Shown), line => Entry(line).With(("gloryMedals", line.Honor))), Brotherhood.Kind);
        arena = new(world, () => Listed(world.Arena.Best(Shown).Select(world.Players.Line).OfType<PlayerLine>(), Entry), ["arena", .. people]);
        holders = new(world, HoldersOfCities, [Cities.Kind, .. people]);
        conquerors = new(world, ConqueringBrotherhoods, [Cities.Kind, .. people]);
    }

    /// <summary>By honor, as the two that follow: players, brotherhoods.</summary>
    public BSONObject Players => players.Tree;
    public BSONObject Brotherhoods => brotherhoods.Tree;

    public BSONObject Arena => arena.Tree;

    /// <summary>The players who hold most of the world.</summary>
    public BSONObject Holders => holders.Tree;

    /// <summary>The brotherhoods that hold most of the world, with their cities.</summary>
    public BSONObject Conquerors => conquerors.Tree;

    /// <summary>How lists name a player.</summary>
    public BSONObject PlayerEntry(string id) => Entry(world.Players.Line(id));

    /// <summary>How lists name a brotherhood.</summary>
    public BSONObject BrotherhoodEntry(string id) => Entry(world.Brotherhoods.Line(id));

    /// <summary>All brotherhoods: first those that hold cities, by what these count, then the others by honor.</summary>
    public IEnumerable<Brotherhood> Leading()
    {
        var scores = Scores(world.CityIndex.ByBrotherhood());
        return scores.Select(entry => world.Brotherhoods.Find(entry.Holder))
            .Concat(world.Brotherhoods.All().Where(brotherhood => !scores.Exists(entry => entry.Holder == brotherhood.Id)));
    }

    private BSONObject HoldersOfCities() => Listed(Scores(world.CityIndex.ByPlayer()), held => PlayerEntry(held.Holder).With(("score", held.Score)), isRanked: false);

    private BSONObject ConqueringBrotherhoods() =>
        Listed(Scores(world.CityIndex.ByBrotherhood()), held => BrotherhoodEntry(held.Holder).With(("score", held.Score), ("occupied", Row.List(held.Cities))), isRanked: false);

    /// <summary>What the cities of each count, the most first.</summary>
    private static List<(string Holder, long Score, List<string> Cities)> Scores(List<(string Holder, string City)> held) =>
    [
        .. held.GroupBy(entry => entry.Holder, entry => entry.City).Select(cities => (cities.Key, cities.Sum(Cities.Score), cities.ToList()))
            .OrderByDescending(entry => entry.Item2).ThenBy(entry => entry.Key, StringComparer.Ordinal),
    ];

    private BSONObject Entry(PlayerLine player)
    {
        var entry = Row.Of(("nation", player.Nation), ("username", player.Name));
        return world.Brotherhoods.Line(player.Brotherhood) is { } own
            ? entry.With(("brotherhood", Row.Of(("brotherhoodName", own.Name), ("brotherhoodIcon", own.Icon)))) : entry;
    }

    private static BSONObject Entry(BrotherhoodLine brotherhood) =>
        Row.Of(("brotherhoodNation", brotherhood.Nation), ("brotherhoodIcon", brotherhood.Icon), ("brotherhoodName", brotherhood.Name));

    private static BSONObject Listed<T>(IEnumerable<T> best, Func<T, BSONObject> entry, bool isRanked = true)
    {
        var list = BSONObject.arr;
        foreach (var one in best.Take(Shown)) list.Add(isRanked ? entry(one).With(("rank", list.Count + 1)) : entry(one));
        return list;
    }
}
