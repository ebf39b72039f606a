using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The rankings, best first. They come from tables that hold only what the rankings show, so that no player's record has to be read.</summary>
internal sealed class Ranks
{
    public const int Shown = 100;

    private readonly World world;
    private readonly KeptText players, brotherhoods, arena, holders, conquerors;

    public Ranks(World world)
    {
        this.world = world;
        string[] people = [Player.Kind, "battles", "interact", Brotherhood.Kind];
        players = new(world, () => Ranked(world.Players.Best(Shown).Select(player => Entry(player).With(("gloryMedals", player.Honor)))), people);
        brotherhoods = new(world, () => Ranked(world.Brotherhoods.Best(Shown).Select(own => Entry(own).With(("gloryMedals", own.Honor)))), Brotherhood.Kind);
        arena = new(world, () => Ranked(world.Players.Lines(world.Arena.Best(Shown)).Select(Entry)), ["arenaOffer", .. people]);
        holders = new(world, () => OfPlayers(world.CityIndex.BestPlayers(Shown)), [Cities.Kind, .. people]);
        conquerors = new(world, () => OfBrotherhoods(world.CityIndex.BestBrotherhoods(Shown)), [Cities.Kind, .. people]);
    }

    /// <summary>The most honored players.</summary>
    public BSONObject Players => players.Tree;

    /// <summary>The most honored brotherhoods.</summary>
    public BSONObject Brotherhoods => brotherhoods.Tree;

    public BSONObject Arena => arena.Tree;

    /// <summary>The players whose cities are worth most.</summary>
    public BSONObject Holders => holders.Tree;

    /// <summary>The brotherhoods whose cities are worth most, each with a list of its cities.</summary>
    public BSONObject Conquerors => conquerors.Tree;

    /// <summary>All brotherhoods: first the hundred whose cities are worth most, then the others by honor.</summary>
    public IEnumerable<Brotherhood> Leading() => world.CityIndex.BestBrotherhoods(Shown).Select(own => world.Brotherhoods.Find(own.Id)).OfType<Brotherhood>()
        .Concat(world.Brotherhoods.All()).DistinctBy(brotherhood => brotherhood.Id);

    public BSONObject OfPlayers(List<Scored> best) => Listed(best, world.Players.Lines(best.Select(one => one.Id)).ToDictionary(player => player.Id, Entry));

    public BSONObject OfBrotherhoods(List<Scored> best) => Listed(best, world.Brotherhoods.Lines(best.Select(one => one.Id)).ToDictionary(own => own.Id, Entry));

    public static BSONObject OfNations(List<Scored> best) => Listed(best, best.ToDictionary(one => one.Id, one => Row.Of(("nation", one.Id))));

    private static BSONObject Entry(PlayerLine player)
    {
        var entry = Row.Of(("nation", player.Nation), ("username", player.Name));
        return player.Banner is var (name, icon) ? entry.With(("brotherhood", Row.Of(("brotherhoodName", name), ("brotherhoodIcon", icon)))) : entry;
    }

    private static BSONObject Entry(BrotherhoodLine own) =>
        Row.Of(("brotherhoodNation", own.Nation), ("brotherhoodIcon", own.Icon), ("brotherhoodName", own.Name));

    /// <summary>The entries with their scores, best first. Players and brotherhoods that no longer exist are left out.</summary>
    private static BSONObject Listed(List<Scored> best, Dictionary<string, BSONObject> entries)
    {
        var list = BSONObject.arr;
        foreach (var one in best)
            if (entries.TryGetValue(one.Id, out var entry)) list.Add(entry.With(("score", one.Score), ("occupied", one.Cities is null ? null : Row.List(one.Cities))));
        return list;
    }

    private static BSONObject Ranked(IEnumerable<BSONObject> best)
    {
        var list = BSONObject.arr;
        foreach (var entry in best) list.Add(entry.With(("rank", list.Count + 1)));
        return list;
    }
}

/// <summary>A player, brotherhood or nation in a ranking, with its score. Only brotherhoods can have a list of cities.</summary>
internal sealed record Scored(string Id, long Score)
{
    public string[]? Cities { get; init; }
}
