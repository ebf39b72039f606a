/*
 * Builds two tables of scrolls from Army and the lists below. Scrolls puts the magic scrolls first
 * and numbers on through the units by barrack level, while CompoundScrolls counts from 1 under its
 * own prefix and names two plain scrolls of the same unit as ingredients. Both take their unit
 * rows from Scroll, and Technique alone picks the fighting value from level and place, so a
 * scroll's name and its gain agree. Keys are running numbers, so a changed count shifts the keys
 * of later scrolls.
 */
using Quorvel.Client;

namespace Quorvel.Server;

public static partial class GameTables
{
    /// <summary>
    /// One more than the number of MagicTexts, whose rows take scroll1 to scroll17. A new text
    /// needs this raised, or two rows share a key.
    /// </summary>
    private const int FirstUnitScroll = 18;

    private static readonly string[] MagicItems = ["Incense", "Crystal"];

    /// <summary>Every item that a scroll asks for, in the order of the players' item records.</summary>
    public static string[] Items => field ??= [.. Army.SelectMany(unit => unit.Items), .. MagicItems];

    private static readonly (string Name, string Text)[] MagicTexts =
    [
        ("Dark Power", "Time sand flows twice as fast for 4 hours. Only in the dark of night."),
        ("Power of Apollo", "Time sand flows twice as fast for 4 hours. Only in daylight."),
        ("Golden Era", "Loyal citizens do their best for your throne for 4 hours."),
        ("Earth Shake", "30% more splash attack for all your units, 4 hours."),
        ("Intrepid Assault", "30% more critical strikes for all your units, 4 hours."),
        ("Agile Rage", "30% more attack speed for all your units, 4 hours."),
        ("Battle Trance", "30% more accuracy for all your units, 4 hours."),
        ("War of God", "30% more attack for all your units, 4 hours."),
        ("Fanatics' Armor", "30% more armor for all your units, 4 hours."),
        ("Winter's Coming", "30% less attack speed for all enemies, 4 hours."),
        ("Fog of War", "30% less accuracy for all enemies, 4 hours."),
        ("Primal Roar", "30% less attack for all enemies, 4 hours."),
        ("Shadow of Fear", "30% less armor for all enemies, 4 hours."),
        ("Luna's Blessing", "30% more attack against an enemy in the dark, 4 hours."),
        ("Son of Sun", "30% more attack against an enemy in the sun, 4 hours."),
        ("Vengeful Spirit", "30% chance that your units strike back what strikes them, 4 hours."),
        ("Requiem of Souls", "30% chance that the fallen take their killers with them, 4 hours."),
    ];

    /// <summary>What a scroll teaches: a name for each fighting value, in the order of the values.</summary>
    private static readonly string[] Techniques =
        ["Endurance", "Strength", "Speed", "Aim", "Sweep", "Luck", "Fury", "Evasion", "Armor", "Morale", "Rage", "Unity"];

    /// <summary>How many scrolls and compound scrolls each unit has, by barrack level: the first soldiers are soon masters.</summary>
    private static readonly int[] ScrollCounts = [1, 1, 2, 2, 2, 3, 3, 3, 3, 4, 4, 4, 4, 4, 5, 5, 5, 5, 5, 5, 6, 6];
    /// <summary>
    /// Both lists hold 22 entries, read at level - 1, so a longer Army needs longer lists.
    /// Compounds begin at level 5, where there are two plain scrolls to combine, and stay fewer
    /// than the plain ones.
    /// </summary>
    private static readonly int[] CompoundCounts = [0, 0, 0, 0, 1, 1, 1, 2, 2, 2, 2, 2, 3, 3, 3, 3, 4, 4, 4, 4, 4, 5];

    private static BSONObject Scrolls()
    {
        // The value -1 matches no index in Gains, so a magic scroll raises no fighting value; its
        // effect stands here only as text.
        var table = Row.Each("scroll", 1, MagicTexts.Length, number => Row.Of(
            ("scrollName", MagicTexts[number - 1].Name), ("scrollDes", MagicTexts[number - 1].Text), ("unlockUnit", "null"),
            ("part1", MagicItems[0]), ("part2", MagicItems[1]), ("money", 1000), ("timeSand", 60)).With(Gains(0, 0, -1)));
        var next = FirstUnitScroll;
        for (var level = 1; level <= Army.Length; level++)
            for (var place = 0; place < ScrollCounts[level - 1]; place++)
                table.AddField("scroll" + next++, Scroll(level, place, 1));
        return table;
    }

    private static BSONObject CompoundScrolls()
    {
        var table = BSONObject.obj;
        var next = 1;
        for (var level = 1; level <= Army.Length; level++)
            for (var place = 0; place < CompoundCounts[level - 1]; place++)
            {
                // Places go on after the plain scrolls, so a compound teaches a technique that
                // none of them has. At level 5 plain is 2: the single compound takes place 2,
                // Luck, and is made from places 0 and 1, Evasion and Endurance.
                var plain = ScrollCounts[level - 1];
                table.AddField("compoundScroll" + next++, Scroll(level, plain + place, 2).With(
                    ("com1", ScrollName(level, place % plain)), ("com2", ScrollName(level, (place + 1) % plain))));
            }
        return table;
    }

    /// <summary>
    /// Strength is 1 for a plain scroll and 2 for a compound. The worth of the soldiers counts only
    /// for techniques 0 and 1; the others gain just the strength in points.
    /// </summary>
    private static BSONObject Scroll(int level, int place, int strength)
    {
        var unit = Army[level - 1];
        var half = Worth(level) * Population(unit.Type) / 2;
        return Row.Of(
            ("scrollName", ScrollName(level, place)), ("scrollDes", ""), ("unlockUnit", unit.Name),
            ("part1", unit.Items[place % 3]), ("part2", unit.Items[(place + 1) % 3]),
            ("money", Round(150 * strength * Math.Pow(level, 1.6))), ("timeSand", strength * (5 + 5 * level)))
            .With(Gains((long)(strength * Math.Max(1, half / 120)), strength, Technique(level, place)));
    }

    /// <summary>
    /// Compounds refer to their ingredients by this name, not by key, so it must stay unique within
    /// a unit. It does, as no level has more than 11 places for the 12 techniques.
    /// </summary>
    private static string ScrollName(int level, int place) => Army[level - 1].Name + Techniques[Technique(level, place)];

    // Steps of five pass all twelve techniques before one comes again; archers begin with their aim.
    private static int Technique(int level, int place) => (3 + 7 * (level - 1) + 5 * place) % Techniques.Length;

    /// <summary>A scroll gives one value alone; health and attack count in proportion to the soldier.</summary>
    private static (string, Row.Cell)[] Gains(long power, int points, int value) =>
        [.. Names.Stats.Select((name, index) => (name, (Row.Cell)(index != value ? 0 : index switch { 0 => (long)(power * 2.76), 1 => power, _ => points })))];
}
