using Quorvel.Client;

namespace Quorvel.Server;

public static partial class GameTables
{
    private const int Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;

    /// <summary>Seconds to reach each level of an ordinary building: the first ones while the player looks on, the last ones over a weekend.</summary>
    private static readonly int[] BuildTimes =
    [
        3, 12, 45, 2 * Minute, 5 * Minute, 12 * Minute, 25 * Minute, 50 * Minute, 80 * Minute, 2 * Hour, 3 * Hour,
        4 * Hour, 6 * Hour, 8 * Hour, 11 * Hour, 14 * Hour, 18 * Hour, 22 * Hour, 27 * Hour, 33 * Hour, 40 * Hour, 48 * Hour,
    ];

    private static readonly int[] PalaceTimes = [5, 20, 4 * Minute, 30 * Minute, 2 * Hour, 6 * Hour, 14 * Hour, 26 * Hour, 42 * Hour, 3 * Day];
    private static readonly int[] PalaceUnlocks = [0, 1, 3, 6, 10, 15, 20, 26, 33, 41];

    private static BSONObject Buildings() => Row.Of(
        ("Palace", Row.Each("lv", 0, PalaceLevels, Palace)),
        ("EvolutionLab", Row.Each("lv", 1, 20, level => Building(level, 1.2, 1.2)
            .With(("auto", Round(30 * Math.Pow(level, 1.3))), ("maxCivRes", Round(1500 * Math.Pow(level, 1.6)))))),
        ("Bank", Row.Each("lv", 1, 20, level => Building(level, 1, 1)
            .With(("auto", Income(level)), ("print", Round(Income(level) * 120)), ("unlockCiv", After(level, (5, 12), (9, 19), (13, 26), (17, 31)))))),
        ("Treasury", Row.Each("lv", 1, 20, level => Building(level, 0.8, 0.8).With(("maxMoney", Store(level))))),
        ("Factory", Row.Each("lv", 1, 20, level => Building(level, 1, 1)
            .With(("auto", 2 * Income(level)), ("unlockCiv", After(level, (5, 9), (9, 17), (13, 25), (17, 33)))))),
        ("Warehouse", Row.Each("lv", 1, 20, level => Building(level, 0.8, 0.8).With(("maxMaterial", Store(level))))),
        ("Barrack", Row.Each("lv", 1, Army.Length, level => Building(level, 1.5, 1.2).With(
            ("unlockUnit", Army[level - 1].Name),
            ("starNeed", level < 4 ? 1 : level < 6 ? 2 : level < 10 ? 3 : level < 15 ? 4 : 5),
            ("maxUnitQuene", 20 * level),
            ("unlockCiv", After(level, (5, 4), (6, 10), (8, 14), (10, 16), (11, 21), (14, 23), (16, 27), (18, 34), (19, 35), (21, 37)))))),
        ("Camp", Row.Each("lv", 1, 20, level => Building(level, 0.9, 0.9).With(("maxPopulation", Round(100 * Math.Pow(level, 1.1)))))),
        ("BlackSuite", Row.Each("lv", 1, 10, level => Building(level, 2, 2, 2).With(
            ("maxSpies", 10 * level), ("trainMaterial", Round(300 * Math.Pow(level, 1.5))), ("trainTime", 40 + 20 * level),
            ("name", "spy" + level), ("unlockCiv", After(level, (3, 11), (5, 18), (7, 24), (9, 32)))))),
        ("Cemetery", Row.Each("lv", 1, 20, level => Building(level, 1, 1.2))),
        ("ForeignMinistry", Row.Each("lv", 1, 20, level => Building(level, 1, 1))),
        ("Intelligence", Row.Each("lv", 1, 10, level => Building(level, 2, 2, 2))));

    /// <param name="step">How many ordinary levels one of this building counts for.</param>
    private static BSONObject Building(int level, double time, double price, int step = 1)
    {
        var age = Math.Min(level * step, BuildTimes.Length);
        return Row.Of(
            ("buildTime", Round(BuildTimes[age - 1] * time)),
            ("buildMaterial", Round(Price(age) * price)),
            ("unlockPalaceLv", Math.Min((age + 1) / 2, PalaceLevels)),
            ("expGained", Round(40 * Math.Pow(age, 1.5))));
    }

    private static Row.Cell Palace(int level) => Row.Of(
        ("buildTime", PalaceTimes[Math.Max(level - 1, 0)]),
        ("buildMaterial", level < 2 ? 0 : Round(Price(2 * level - 2) * 1.6)),
        ("unlockPres", PalaceUnlocks[Math.Max(level - 1, 0)]),
        ("expGained", Round(100 * Math.Pow(level, 1.6))),
        ("auto", level == 0 ? 0 : TimeSand(level)),
        ("maxTimeSand", TimeSandStore(Math.Max(level, 1))),
        ("maxAtkTimes", 4 + level),
        ("maxBank", level / 2 + Math.Min(level, 1)),
        ("maxFactory", level / 2 + Math.Min(level, 1)),
        ("maxTreasury", (level + 1) / 2),
        ("maxWarehouse", (level + 1) / 2),
        ("maxCamp", level == 0 ? 0 : 1 + level / 2),
        ("maxBarrack", Math.Min(level, 1)),
        ("maxBlackSuite", level < 3 ? 0 : 1),
        ("maxEvolutionLab", level < 2 ? 0 : 1),
        ("maxCemetery", level < 4 ? 0 : 1),
        ("maxForeignMinistry", level < 2 ? 0 : 1),
        ("maxIntelligence", level < 3 ? 0 : 1));

    /// <summary>Material for a level of an ordinary building.</summary>
    private static double Price(int level) => 600 * Math.Pow(level, 2.8);

    /// <summary>What one building brings a minute: a multiple of 20, since it comes in twenty parts.</summary>
    private static long Income(int level) => 20 * (long)Math.Round(10 * Math.Pow(level, 1.25));

    /// <summary>Time sand a second: after a battle it brings back the fallen before the stamina for the next one is there.</summary>
    private static long TimeSand(int palace) => Round(6 * Math.Pow(palace, 1.3));

    /// <summary>From one hour's sand up to a whole night's.</summary>
    private static long TimeSandStore(int palace) => Round(TimeSand(palace) * 3600 * (0.3 + 0.7 * palace));

    private static long Store(int level) => Round(25_000 * Math.Pow(level, 1.75));

    /// <summary>The civilization that a level waits for; it goes on holding for the levels after it.</summary>
    private static int After(int level, params ReadOnlySpan<(int Level, int Civilization)> steps)
    {
        var needed = 0;
        foreach (var (from, civilization) in steps)
            if (level >= from) needed = civilization;
        return needed;
    }
}
