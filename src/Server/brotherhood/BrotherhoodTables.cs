using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The levels of brotherhoods and their barracks. They go to members once, when they join or log in.</summary>
internal static class BrotherhoodTables
{
    private const int Levels = 100, BarrackLevels = 30;

    /// <summary>Beyond the last new unit, the strongest ones are drilled again.</summary>
    private static readonly string[] drilled = ["ModernLight", "ModernHeavy", "Tank", "Artillery", "AirForce", "Battleship", "ModernLight", "ModernHeavy"];

    private static readonly Lazy<BSONObject> all = new(() => Row.Of(
        ("BrotherhoodLv", Row.Each("lv", 1, Levels, level => Row.Of(("totalContribution", LevelStart(level))))),
        ("Barrack", Row.Each("lv", 1, BarrackLevels, Barrack)),
        ("Units", Row.Each(Tables.Of("Units").keys, name => Row.Of(
            ("unitType", Tables.Of("Units")[name]["unitType"].str), ("unitPhase", Tables.Of("Units")[name]["unitPhase"].n))))));

    public static BSONObject All => all.Value;

    /// <summary>The level that so much contribution has reached.</summary>
    public static int Level(long contribution)
    {
        var level = 1;
        while (level < Levels && contribution >= LevelStart(level + 1)) level++;
        return level;
    }

    private static long LevelStart(int level) => 20_000L * (level - 1) * level;

    private static Row.Cell Barrack(int level)
    {
        var barracks = Tables.Of("Buildings")["Barrack"];
        return Row.Of(
            ("buildMaterial", 40_000L * level * level), ("buildTime", 4000L * level), ("unlockBrotherhoodLv", 3 * level - 2),
            ("maxPopulation", 100L * level * level),
            ("unlockUnit", barracks["lv" + level] is { } row ? row["unlockUnit"].str : drilled[level - (int)barracks.Count - 1]));
    }
}
