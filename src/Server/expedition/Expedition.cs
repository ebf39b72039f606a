using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The opponents of an expedition: ten computer players, each with a stronger army than the one before. How strong these armies are depends on
/// what the player's own camps could hold.
/// </summary>
internal static class Expedition
{
    private const string Kind = "expedition";
    private const int Fights = 10;

    /// <summary>How much the armies' worth rises from one opponent to the next, as a fraction of what the player's full camps would be worth.</summary>
    private const double Step = 0.05;

    /// <summary>The player's opponents. They stay the same until his expedition against them is over.</summary>
    public static BSONObject? Offer(World world, Player player)
    {
        var expedition = player["playerInfo"]["expedition"];
        var next = expedition.Long("nextAvailable");
        if (world.Store.Find(Kind, player.Id) is { } kept && (kept.Long("next") == next || expedition?["run"] is not null)) return kept["opponents"];
        var opponents = Choose(world, player);
        world.Store.Keep(Kind, player.Id, Row.Of(("next", next), ("opponents", opponents)));
        return opponents;
    }

    private static BSONObject Choose(World world, Player player)
    {
        var (full, opponents) = (FullCamps(player), BSONObject.obj);
        var near = world.Players.SomeComputers().Select(world.Players.Of).OrderBy(other => Math.Abs(other.Honor - player.Honor))
            .Where(other => !other.IsInBrotherhoodOf(player)).Take(Fights);
        foreach (var (at, other) in near.Index())
        {
            var opponent = Opponent.Of(world, other);
            Scale(opponent.Must("units"), (at + 1) * Step * full);
            opponent.Must("playerInfo").SetField("prestige", Crowd.Prestige(opponent.Must("units")));
            opponents.AddField(other.Id, opponent);
        }
        return opponents;
    }

    /// <summary>What the player's army would be worth if his camps were full of soldiers like those he has now.</summary>
    private static double FullCamps(Player player)
    {
        var (units, places) = (Troops.Whole(player["units"]), Math.Max(1, player["playerInfo"].Long("maxPopulation")));
        var taken = Corps.Of(units).Places;
        return taken > 0
            ? Troops.Value(units) * (double)places / taken
            : Troops.Value(Troops.Make((int)Math.Max(1, player["buildings"]["barrackLv"]?.n ?? 1), places));
    }

    private static void Scale(BSONObject units, double value)
    {
        var factor = value / Math.Max(1, Troops.Value(units));
        foreach (var name in Names.Units) units.Must(name).SetField("own", (long)Math.Round(units.Long(name, "own") * factor));
        if (Names.Units.Any(name => units.Long(name, "own") > 0)) return;
        units.Must(Names.Units.OrderBy(name => units.Long(name, "price") is > 0 and var price ? price : long.MaxValue).First()).SetField("own", 1);
    }
}
