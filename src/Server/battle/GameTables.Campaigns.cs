/*
 * Generates the campaign's battles and the computer-made armies in them. Campaigns turns a
 * battle's number into a barrack level, takes a share of the places that Places gives for it, and
 * has Soldiers fill them with the units unlocked by then. No state is kept, so the same level and
 * places yield the same army again.
 */
using Quorvel.Client;

namespace Quorvel.Server;

public static partial class GameTables
{
    /// <summary>The years of the campaign's battles, two for each barrack level up to the twentieth.</summary>
    private static readonly (string Name, string Year)[] Battles =
    [
        ("Kadesh", "1274 BC"), ("Marathon", "490 BC"), ("Thermopylae", "480 BC"), ("Salamis", "480 BC"), ("Leuctra", "371 BC"),
        ("Gaugamela", "331 BC"), ("Cannae", "216 BC"), ("Zama", "202 BC"), ("Gaixia", "202 BC"), ("Alesia", "52 BC"),
        ("Red Cliffs", "208 AD"), ("Adrianople", "378 AD"), ("Tours", "732 AD"), ("Hastings", "1066 AD"), ("Hattin", "1187 AD"),
        ("Ain Jalut", "1260 AD"), ("Crécy", "1346 AD"), ("Agincourt", "1415 AD"), ("Constantinople", "1453 AD"), ("Pavia", "1525 AD"),
        ("Panipat", "1526 AD"), ("Lepanto", "1571 AD"), ("Sekigahara", "1600 AD"), ("Breitenfeld", "1631 AD"), ("Vienna", "1683 AD"),
        ("Blenheim", "1704 AD"), ("Poltava", "1709 AD"), ("Quebec", "1759 AD"), ("Saratoga", "1777 AD"), ("Trafalgar", "1805 AD"),
        ("Austerlitz", "1805 AD"), ("Borodino", "1812 AD"), ("Waterloo", "1815 AD"), ("Gettysburg", "1863 AD"), ("Königgrätz", "1866 AD"),
        ("Tsushima", "1905 AD"), ("Marne", "1914 AD"), ("Verdun", "1916 AD"), ("Midway", "1942 AD"), ("Stalingrad", "1942 AD"),
    ];

    /// <summary>
    /// Numbers start at 0 and index Battles directly, so inserting a battle shifts the level and
    /// strength of those after it.
    /// </summary>
    private static BSONObject Campaigns() => Row.Each("battle", 0, Battles.Length - 1, number =>
    {
        // Battles 0 and 1 belong to level 1, battles 38 and 39 to level 20.
        var level = 1 + number / 2;
        var row = Row.Of(("unlockBarrackLv", level), ("battleName", Battles[number].Name), ("battleTime", Battles[number].Year), ("battleDes", ""));
        // The second battle of a level is the harder one.
        foreach (var (type, unit) in Soldiers(level, Places(level) * (number % 2 == 0 ? 0.2 : 0.35)))
            row.With((type + "Phase", unit.Phase), (type + "Own", unit.Own), (type + "Atk", unit.Atk), (type + "Health", unit.Health), (type + "Armor", 2 * level));
        return row;
    });

    /// <summary>How many places the camps of a city have that fits a barrack level.</summary>
    public static double Places(int barrackLevel)
    {
        // Two barrack levels share a palace level, rounded up: 3 and 4 both give 2. Once the
        // palace is capped, the barrack level counts only up to twice the cap.
        var palace = Math.Min((barrackLevel + 1) / 2, PalaceLevels);
        return (1 + palace / 2) * 100 * Math.Pow(Math.Min(barrackLevel, 2 * palace), 1.1);
    }

    /// <summary>An army of all types that a barrack level has unlocked, sharing the places evenly.</summary>
    public static IEnumerable<(string Type, (int Phase, long Own, long Atk, long Health) Unit)> Soldiers(int barrackLevel, double places)
    {
        // Army must be in the order of unlocking, one unit per barrack level, because the level is
        // used as a count.
        var known = Army.Take(barrackLevel).GroupBy(unit => unit.Type).ToDictionary(units => units.Key, units => units.ToArray());
        foreach (var type in Names.Units)
        {
            if (!known.TryGetValue(type, out var units))
            {
                // A locked type still appears, with zeros, so that every row has the same keys.
                yield return (type, default);
                continue;
            }
            // The last unit of a type is the newest one unlocked. Its position, counted from 1,
            // sets its worth.
            var half = Worth(Array.IndexOf(Army, units[^1]) + 1) * Population(type) / 2;
            // With 300 places, three known types and a population of 2, a type gets 50 soldiers;
            // fractions are cut off.
            yield return (type, (units[^1].Phase, (long)(places / known.Count / Population(type)), (long)Math.Round(half), (long)Math.Round(half * 2.76)));
        }
    }
}
