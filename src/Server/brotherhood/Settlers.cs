using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The brotherhoods of computer players. Each nation has two or three. When somebody first sees them, they look as if they had been there for a long time.
/// </summary>
internal sealed class Settlers(World world)
{
    private const string Kind = "settled";
    private const int Fewest = 6, Most = 15, Leading = 30;

    private static readonly string[] callings = ["Guard", "Lions", "Legion", "Shield", "Order", "Wolves", "Circle", "Watch"];

    private static readonly Lazy<ILookup<string, string>> cities = new(static () =>
        GeographyTables.Cities.list.Select(static city => (Nation: city.Text("co"), Name: city.Text("na"))).Where(static city => city.Name.Length is > 2 and < 12)
            .ToLookup(static city => city.Nation, static city => city.Name));

    /// <summary>Makes sure that the nation has all its brotherhoods, or at least the wanted number.</summary>
    public void Settle(string nation, int wanted = int.MaxValue)
    {
        if (GeographyTables.Capital(nation) is null) return;
        var settled = world.Store.Find(Kind, nation).Long("count");
        var random = new Random(nation.Aggregate(17, static (sum, letter) => 31 * sum + letter));
        var places = Places(random);
        if (settled >= Math.Min(wanted, places.Length)) return;
        for (var at = 0; at < places.Length; at++)
        {
            var size = random.Next(Fewest, Most + 1);
            if (at >= settled && at < wanted) Found(nation, at, size, places[at], random);
        }
        world.Store.Keep(Kind, nation, Row.Of(("count", Math.Min(wanted, places.Length))));
    }

    /// <summary>
    /// Makes sure that the world's best computer players aren't alone: each joins the most honored brotherhood of his nation that has a computer president
    /// and isn't full.
    /// </summary>
    public void Gather()
    {
        var loners = world.Players.Best(Leading).Where(static player => player.Banner is null).Select(player => world.Players.Of(player.Id));
        foreach (var loner in loners.Where(static player => player.IsComputer).ToList())
        {
            Settle(loner.Nation, 1);
            world.Brotherhoods.Known(loner.Nation).Find(static own => own.IsLedByComputer && !own.IsFull)?.Welcome([loner]);
        }
    }

    /// <summary>
    /// The average strength of the members in each of a nation's brotherhoods. The second brotherhood is weak enough for newcomers. The third, which some
    /// nations don't have, is usually the strongest.
    /// </summary>
    private static int[] Places(Random random)
    {
        int[] places = [random.Next(40, 150), random.Next(8, 25), random.Next(90, 160)];
        return random.Next(3) > 0 ? places : places[..2];
    }

    /// <summary>
    /// Founds a brotherhood with members of about the given strength, and gives it the funds, barracks and soldiers that such members would have gathered by now.
    /// </summary>
    private void Found(string nation, int at, int size, int strength, Random random)
    {
        var founder = Crowd.Newcomer(world, nation, strength, random);
        var own = world.Brotherhoods.Found(founder, Name(nation, at, random), "bro" + random.Next(1, CtlBroCreateUI.Emblems + 1), nation, "");
        own.Welcome([.. Enumerable.Range(1, size - 1).Select(_ => Crowd.Newcomer(world, nation, strength * random.Next(70, 130) / 100, random))]);
        foreach (var member in own.Computers)
            own.Credit(member.Id, BrotherhoodLife.Worth(member) * (3 + strength / 3 + strength * strength / 150) * random.Next(50, 150) / 100);

        var (tree, barracks) = (own.Tree, BrotherhoodTables.All.Must("Barrack"));
        var level = 1;
        while (level < strength / 12 && barracks["lv" + (level + 1)] is { } next && next.Long("unlockBrotherhoodLv") <= tree.Long("lv")) level++;
        var places = barracks.Must("lv" + level).Must("maxPopulation").n;
        tree.Set(("barrackLv", level), ("barrack", Row.Of(("currentLv", level), ("maxPopulation", places), ("currentPopulation", 0))), ("units", Troops.Make(level, places / 3)));
        own.CountSoldiers();
        own.Strengthen();
        tree.Set(("money", 5000L * level * level), ("material", 5000L * level * level), ("timeSand", 500L * level * level));
        own.Keep();
    }

    private string Name(string nation, int at, Random random)
    {
        var known = cities.Value[nation].Take(20).ToList();
        for (var turn = 0; turn < 20 && known.Count > 0; turn++)
        {
            var name = $"{(at + turn == 0 ? GeographyTables.Capital(nation).Text("na") : known[random.Next(known.Count)])} {callings[random.Next(callings.Length)]}";
            if (name.Length <= CtlRegisterUI.LongestName && world.Brotherhoods.IsFree(name)) return name;
        }
        return $"{nation} {callings[at]} {random.Next(100, 1000)}";
    }
}
