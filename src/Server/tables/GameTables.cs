using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The static sections of every player's database, and the formulas for what soldiers are worth, from which all armies are calculated.</summary>
public static class GameTables
{
    public const int PalaceLevels = 10;

    private static readonly string[] names = ["Strategies", "CompoundScrolls", "Civilizations", "Tasks", "Units", "Campaigns", "Scrolls", "Buildings"];

    private readonly record struct Unit(string Name, string Type, int Phase);

    public static BSONObject Sections => sections.Value;

    private static readonly Lazy<BSONObject> sections = new(() => Row.Each(names, name => name switch
    {
        "Units" => Units(),
        "Campaigns" => WithArmies(Tables.Listed(name)),
        "Scrolls" or "CompoundScrolls" => WithGains(Tables.Listed(name)),
        _ => Tables.Listed(name),
    }));

    /// <summary>Every item that a scroll asks for, in the order of the players' item records.</summary>
    public static string[] Items => field ??= [.. Tables.Listed("Items").keys];

    /// <summary>All units in the order in which the barracks unlock them, one per level.</summary>
    private static Unit[] Army => field ??=
        [.. Tables.Listed("Army").keys.Zip(Tables.Listed("Army").list, (name, row) => new Unit(name, row.Text("unitType"), (int)row.Must("unitPhase").n))];

    /// <summary>How many places in the camps a soldier takes up. He is as strong as this many soldiers who take up one place each.</summary>
    public static int Population(string unitType) => (int)Tables.Listed("UnitTypes").Must(unitType).n;

    /// <summary>The price of a new soldier who takes up one place in the camps. It depends on the barracks level that unlocks him.</summary>
    public static double Worth(int barrackLevel) => 100 * Math.Pow(barrackLevel, 1.3);

    /// <summary>How many places the camps usually have in a city whose barracks have the given level.</summary>
    public static double Places(int barrackLevel)
    {
        var palace = Math.Min((barrackLevel + 1) / 2, PalaceLevels);
        return (1 + palace / 2) * 100 * Math.Pow(Math.Min(barrackLevel, 2 * palace), 1.1);
    }

    /// <summary>An army of all types that a barracks level has unlocked. Each type takes up the same number of places.</summary>
    public static IEnumerable<(string Type, (int Phase, long Own, long Atk, long Health) Unit)> Soldiers(int barrackLevel, double places)
    {
        var known = Army.Take(barrackLevel).GroupBy(unit => unit.Type).ToDictionary(units => units.Key, units => units.ToArray());
        foreach (var type in Names.Units)
        {
            if (!known.TryGetValue(type, out var units))
            {
                yield return (type, default);
                continue;
            }
            var half = Worth(Array.IndexOf(Army, units[^1]) + 1) * Population(type) / 2;
            yield return (type, (units[^1].Phase, (long)(places / known.Count / Population(type)), (long)Math.Round(half), (long)Math.Round(half * 2.76)));
        }
    }

    /// <summary>
    /// The highest palace level that a city can have at the given age (in milliseconds). Players shorten the work with time sand and gems, but nobody gets
    /// enough of these to save more than nine tenths of the time.
    /// </summary>
    public static int PalaceAt(long age)
    {
        var level = 1;
        while (level < PalaceLevels && palaceAges[level] <= age) level++;
        return level;
    }

    /// <summary>How old a city must be for its next palace level. The index is the present palace level.</summary>
    private static long[] palaceAges
    {
        get
        {
            if (field is not null) return field;
            var (ages, palace) = (new long[PalaceLevels], Tables.Of("Buildings").Must("Palace"));
            for (var level = 1; level < PalaceLevels; level++) ages[level] = ages[level - 1] + palace.Must("lv" + (level + 1)).Must("buildTime").n * 100;
            return field = ages;
        }
    }

    private static BSONObject Units()
    {
        var units = BSONObject.obj;
        var reached = new Dictionary<string, double>();
        for (var level = 1; level <= Army.Length; level++)
        {
            var unit = Army[level - 1];
            // A unit's attack and health say only how much stronger it is than the type's previous unit. Half of the price is for attack, half for health;
            // a point of attack costs as much as 2.76 points of health.
            var half = (Worth(level) - reached.GetValueOrDefault(unit.Type)) * Population(unit.Type) / 2;
            reached[unit.Type] = Worth(level);
            units.AddField(unit.Name, Row.Of(
                ("unitType", unit.Type), ("unitPhase", unit.Phase), ("population", Population(unit.Type)),
                ("atk", (long)Math.Round(half)), ("health", (long)Math.Round(half * 2.76)), ("unlock", false)));
        }
        return units;
    }

    /// <summary>Each barracks level unlocks up to three battles of the campaign. These numbers say how full the enemy's camps are in each of them.</summary>
    private static readonly double[] crowding = [0.2, 0.35, 0.27];

    private static BSONObject WithArmies(BSONObject battles)
    {
        foreach (var (level, alike) in battles.list.GroupBy(battle => (int)battle.Must("unlockBarrackLv").n).ToDictionary(group => group.Key, group => group.Index()))
            foreach (var (at, battle) in alike)
                foreach (var (type, unit) in Soldiers(level, Places(level) * crowding[Math.Min(at, crowding.Length - 1)]))
                    battle.With((type + "Phase", unit.Phase), (type + "Own", unit.Own), (type + "Atk", unit.Atk), (type + "Health", unit.Health), (type + "Armor", 2 * level));
        return battles;
    }

    /// <summary>
    /// Gives the scrolls a field for each stat, as in players' databases, although a scroll raises only one. A scroll that makes critical strikes stronger is the
    /// exception: it also makes them more likely. Otherwise, it would be worth nothing to soldiers who never make any.
    /// </summary>
    private static BSONObject WithGains(BSONObject scrolls)
    {
        foreach (var scroll in scrolls.list)
        {
            var (stat, gain) = (scroll["stat"]?.str, scroll.Long("gain"));
            scroll.RemoveField("stat");
            scroll.RemoveField("gain");
            foreach (var name in Names.Stats) scroll.With((name, name == stat || (stat, name) == ("atkCriticalTimes", "atkCriticalOdd") ? gain : 0));
        }
        return scrolls;
    }
}
