using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// Makes the world's computer players and lets them grow. Each is made with a strength from 0 to <see cref="Size"/> - 1: the higher it is, the greater are his
/// palace, his army and his honor.
/// </summary>
internal static class Crowd
{
    public const int Size = 300;

    private const int HonorPerStrength = 12;

    /// <summary>For each strength, what the army of a computer player is usually worth.</summary>
    private static long[] worths => field ??= [.. Enumerable.Range(0, Size).Select(static strength => Troops.Value(Army(strength, 100)))];

    private static readonly long fewest = Troops.Value(Troops.Make(1, 6));

    private static readonly string[] First =
    [
        "Iron", "Silent", "Golden", "Northern", "Grim", "Swift", "Crimson", "Old", "Stone", "Lucky", "Wandering", "Bold", "Winter", "Thunder", "Copper",
        "Proud", "Hidden", "Salt", "Amber", "Last",
    ];

    private static readonly string[] Second =
    [
        "Wolf", "Baron", "Lancer", "Falcon", "Mason", "Admiral", "Viper", "Sentinel", "Miller", "Tiger", "Smith", "Raven", "Captain", "Fox", "Duchess",
    ];

    /// <summary>Fills a new world with computer players, the same ones in every world.</summary>
    public static void Settle(World world)
    {
        var random = new Random(7);
        var nations = GeographyTables.Nations;
        for (var at = 0; at < Size; at++)
            Make(world, Name(at), nations[random.Next(nations.Count)], at, random);
    }

    /// <summary>A computer player's name. No two names are alike, and players of about the same strength have completely different ones.</summary>
    private static string Name(int strength) => First[strength % First.Length] + Second[(strength + strength / 60) % Second.Length];

    /// <summary>The experience that a player usually has by the time he has an army of these soldiers: at least 200, which is level 1.</summary>
    public static long Prestige(BSONObject units) => 200 + (long)(5000 * Math.Pow(Troops.Value(units) / 59_000.0, 0.8));

    /// <summary>
    /// Lets the computer players grow a little each day until their camps are full, but slowly enough for people to overtake them. Each call lets only some of
    /// them grow, because players' requests have to wait meanwhile.
    /// </summary>
    public static void GrowWhenDue(World world)
    {
        const int AtOnce = 100;
        if (world.Store.Find("setting", "crowd") is not { } crowd) return;
        var last = crowd["last"]?.str;
        if (last is null)
        {
            if (world.Now < crowd.Long("grown") + Day) return;
            last = crowd.HasField("grown") ? "" : null;
            crowd.SetField("grown", world.Now);
            world.Brotherhoods.GatherLeaders();
        }
        var (growing, leader) = (last is null ? [] : world.Players.ComputersAfter(last, AtOnce), world.Players.Leader);
        foreach (var player in growing.Select(world.Players.Of))
        {
            Train(player);
            player.Honor += Random.Shared.Next(-2, 6);
            // The best player should find somebody to win honor from, so computer players who have reached his palace level catch up with him.
            if (leader is not null && player.Honor < leader.Honor && player.PalaceLevel >= leader.Palace) player.Honor += (leader.Honor - player.Honor) * Random.Shared.Next(20) / 100;
            world.Brotherhoods.Find(player.Brotherhood)?.NoteHonor(player);
        }
        if (growing.Count == AtOnce) crowd.SetField("last", growing[^1]);
        else crowd.RemoveField("last");
        world.Store.Keep("setting", "crowd", crowd);
    }

    private static void Train(Player player)
    {
        var units = player["units"];
        if (Corps.Of(units).Places >= GameTables.Places(2 * player.PalaceLevel)) return;
        foreach (var name in Names.Units) units.Must(name).SetField("own", units.Long(name, "own") * 101 / 100);
        player.Keep("units");
    }

    private static readonly string[] begins =
        ["Al", "Ba", "Be", "Bo", "Ca", "Co", "Da", "De", "Do", "El", "Fa", "Ga", "Ha", "Ja", "Ka", "Ko", "La", "Le", "Ma", "Mi", "Na", "No", "Pa", "Ra", "Ro", "Sa", "Ta", "To", "Va", "Ze"];
    private static readonly string[] middles = ["la", "li", "lo", "ma", "mi", "na", "ne", "ni", "ra", "re", "ri", "ro", "sa", "ta", "ti", "vi"];
    private static readonly string[] ends = ["bert", "dan", "dor", "gan", "kin", "lan", "lin", "mar", "mir", "nor", "ran", "rek", "rik", "ron", "san", "tan", "ton", "var", "vin", "zan"];

    /// <summary>Adds one more computer player of the given nation, with a name that nobody has yet.</summary>
    public static Player Newcomer(World world, string nation, int strength, Random random)
    {
        string name;
        do name = begins[random.Next(begins.Length)] + middles[random.Next(middles.Length)] + ends[random.Next(ends.Length)] + (random.Next(4) == 0 ? random.Next(2, 100) : "");
        while (world.Players.Named(name) is not null);
        return Make(world, name, nation, Math.Clamp(strength, 0, Size - 1), random);
    }

    /// <summary>The strength of a computer player who has this much honor.</summary>
    public static int Strength(long honor) => (int)Math.Clamp(honor / HonorPerStrength, 0, Size - 1);

    /// <summary>What a player's army is worth when opponents are chosen for him: at least as much as the first few soldiers of a newcomer.</summary>
    public static long Measure(Player player) => Measure(player.ArmyWorth);

    public static long Measure(long army) => Math.Max(army, fewest);

    /// <summary>
    /// Adds a computer player with an army of the given worth, as an opponent for a player. The computer player gets no more honor than that player has, because
    /// nobody should fall in the ranks by looking for opponents.
    /// </summary>
    /// <param name="rival">The player who needs an opponent.</param>
    public static Player Match(World world, Player rival, long worth)
    {
        var strength = Array.FindIndex(worths, usual => usual >= worth) is >= 0 and var found ? found : Size - 1;
        var player = Newcomer(world, GeographyTables.Nations[Random.Shared.Next(GeographyTables.Nations.Count)], strength, Random.Shared);
        player.Honor = Math.Min(player.Honor, rival.Honor);
        var (units, share) = (player["units"], (double)worth / player.ArmyWorth);
        foreach (var unit in Names.Units.Select(units.Must).Where(static unit => unit.Long("own") > 0)) unit.SetField("own", Math.Max(1, (long)Math.Round(unit.Long("own") * share)));
        player.Keep("units");
        // If the army had to be enlarged, there is more to rob, too, so that a greater fight always pays more.
        if (share > 1)
        {
            foreach (var resource in new[] { "money", "material" })
                player["playerInfo"].Must(resource).SetField("curPoints", (long)(player["playerInfo"].Long(resource, "curPoints") * Math.Sqrt(share)));
            player.Keep("playerInfo");
        }
        return player;
    }

    private static Player Make(World world, string name, string nation, int strength, Random random)
    {
        var (palace, army) = (1 + strength * GameTables.PalaceLevels / Size, Army(strength, random.Next(80, 120)));
        var player = world.Players.AddComputer(name, nation);
        player.Replace("playerInfo", Row.Of(
            ("palaceLv", palace), ("militaryReduce", 0),
            ("money", Purse(palace, random)), ("material", Purse(palace, random, 0.7)), ("civilizationRes", Row.Of(("curPoints", 80L * palace * palace)))));
        player.Replace("battles", Row.Of(
            ("gloryMedals", HonorPerStrength * strength + random.Next(30)), ("protected", false), ("protectUntil", 0)));
        player.Replace("units", army);
        player.Replace("interact", Row.Of(("ubid", "")));
        return player;
    }

    /// <summary>A computer player's army. The weakest armies can be beaten by the first few soldiers that a newcomer trains.</summary>
    /// <param name="percent">The size of the army, compared with the usual one for this strength.</param>
    private static BSONObject Army(int strength, int percent)
    {
        var barrack = 1 + 2 * strength * GameTables.PalaceLevels / Size;
        return Troops.Make(barrack, (long)Math.Max(4, GameTables.Places(barrack) * Math.Min(0.04 + 0.006 * strength, 0.7) * percent / 100));
    }

    /// <summary>
    /// What a computer player can be robbed of. It grows more slowly than the armies: whoever wins an even fight gets back only part of what the fight has cost
    /// him, and raids bring in about a third of what a player earns by playing.
    /// </summary>
    private static BSONObject Purse(int palace, Random random, double share = 1) =>
        Row.Of(("curPoints", (long)(share * 150 * palace * palace * Math.Pow(Math.Max(3, palace) / 3.0, 1.65) * random.Next(60, 140))));
}
