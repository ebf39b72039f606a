using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The tables of brotherhoods: their levels, barracks and buffs.</summary>
internal static class BrotherhoodTables
{
    private static readonly BSONObject levels = Tables.Listed("BrotherhoodLevels"), barracks = Tables.Listed("BrotherhoodBarrack");

    /// <summary>The highest levels of the barracks unlock no new units. Instead, each makes one of these units stronger, in this order.</summary>
    private static readonly string[] drilled = ["ModernLight", "ModernHeavy", "Tank", "Artillery", "AirForce", "Battleship", "ModernLight", "ModernHeavy"];

    private static readonly Lazy<BSONObject> all = new(() => Row.Of(
        ("BrotherhoodLv", Row.Each(levels.keys, level => Row.Of(("totalContribution", levels.Must(level).n)))),
        ("Barrack", Row.Each("lv", 1, barracks.Count, level => barracks.Must("lv" + level).Copy().With(("unlockUnit", Unlocked(level))))),
        ("Units", Row.Each(Tables.Of("Units").keys, name => Row.Of(
            ("unitType", Tables.Of("Units").Must(name).Must("unitType").str), ("unitPhase", Tables.Of("Units").Must(name).Must("unitPhase").n))))));

    /// <summary>The tables that members' devices need. They are sent only to devices that don't have them yet.</summary>
    public static BSONObject All => all.Value;

    /// <summary>The buffs that a brotherhood can give its members. The keys are the buffs' numbers.</summary>
    public static BSONObject Buffs { get; } = Tables.Listed("BrotherhoodBuffs");

    /// <summary>The level that a brotherhood or a member has with this much contribution.</summary>
    public static int Level(long contribution)
    {
        var level = 1;
        while (level < levels.Count && contribution >= Begin(level + 1)) level++;
        return level;
    }

    /// <summary>The contribution with which a level begins.</summary>
    public static long Begin(long level) => levels.Must("lv" + level).n;

    /// <summary>
    /// The usual level of a buff in a brotherhood whose president is a computer player: 1 when the buff is unlocked, and one more for every ten
    /// levels that the brotherhood has gained since then.
    /// </summary>
    public static long UsualBuff(string index, long level) =>
        level < Buffs.Long(index, "unlockLv") ? 0 : Math.Min(Buffs.Long(index, "maxLv"), 1 + (level - Buffs.Long(index, "unlockLv")) / 10);

    private static string Unlocked(int level)
    {
        var city = Tables.Of("Buildings").Must("Barrack");
        return city["lv" + level] is { } row ? row.Text("unlockUnit") : drilled[(level - city.Count - 1) % drilled.Length];
    }
}
