/*
 * Builds the table of quests as one tree, keyed "task" plus a number. Tasks goes through the
 * families in turn, and its local function Add writes each entry: what unlocks it, what it asks
 * for, and rewards worked out from a single size. The guide, Victories and Medals arrays supply
 * steps, while buildings, strategies and scrolls follow from other game tables. Numbers come from
 * positions in these lists, so inserting an entry in the middle renumbers those after it.
 */
using Quorvel.Client;

namespace Quorvel.Server;

public static partial class GameTables
{
    /// <summary>Training and battle are told by the client's buttons.</summary>
    private static readonly (string Target, int Level)[] Guide =
    [
        ("campLv", 1), ("train", 1), ("battle", 1), ("bankLv", 1), ("factoryLv", 1), ("warehouseLv", 1), ("treasuryLv", 1), ("palaceLv", 2),
        ("evolutionLabLv", 1), ("campLv", 2), ("bankLv", 2), ("palaceLv", 3),
    ];

    /// <summary>
    /// Neighbours form a quest: the earlier total unlocks it, the later one completes it. The
    /// leading 0 is only the first quest's unlock level, so eleven totals give ten quests.
    /// </summary>
    private static readonly int[] Victories = [0, 1, 3, 10, 25, 50, 100, 200, 400, 800, 1500];
    private static readonly int[] Medals = [0, 50, 150, 300, 500, 800, 1200, 1800, 2500, 3500, 5000];

    /// <summary>The guide, the daily reward, then each family of quests from a hundred of its own.</summary>
    private static BSONObject Tasks()
    {
        var tasks = BSONObject.obj;
        // The guide's twelve entries take 1 to 12; a thirteenth would collide with the daily
        // reward's number.
        for (var number = 1; number <= Guide.Length; number++)
            Add(number, "guide", "palaceLv", 1, Guide[number - 1].Target, Guide[number - 1].Level, number);
        Add(13, "daily", "palaceLv", 1, "palaceLv", 1, 5);

        var next = 100;
        // Each palace level takes seven numbers, so level 2 starts at 107 with a bank of level 4.
        // Up to 15 palace levels fit before the civilizations begin at 201.
        for (var palace = 1; palace < PalaceLevels; palace++)
        {
            foreach (var building in new[] { "bank", "factory", "camp", "barrack", "treasury", "warehouse" })
                Add(next++, "buildings", "palaceLv", palace, building + "Lv", 2 * palace, 3 * palace);
            Add(next++, "buildings", "palaceLv", palace, "palaceLv", palace + 1, 5 * palace);
        }
        for (var number = 1; number <= History.Length; number++)
            Add(200 + number, "civilizations", "civUnlocked", number, number.ToString(), 1, number);
        next = 300;
        // Campaign quests take 300 to 309 and match quests 310 to 319. Number 302, for example,
        // unlocks at 3 campaign victories, asks for 10 and has size 9.
        foreach (var kind in new[] { "campaign", "match" })
            for (var step = 1; step < Victories.Length; step++)
                Add(next++, "battles", kind + "BattleWon", Victories[step - 1], kind + "BattleWon", Victories[step], 3 * step);
        for (var step = 1; step < Medals.Length; step++)
            Add(400 + step, "gloryMedals", "gloryMedals", Medals[step - 1], "gloryMedals", Medals[step], 3 * step);
        for (var index = 0; index < Names.Strategies.Length; index++)
            Add(501 + index, "strategy", "intelligenceLv", index + 1, Names.Strategies[index], StrategyStep * (index + 1), 3 * (index + 1));
        Add(601, "interact", "foreignMinistryLv", 1, "ubid", 1, 5);
        Add(602, "interact", "ubid", 1, "broDonation", 1, 5);
        Add(603, "interact", "ubid", 1, "broBattleWon", 1, 10);
        AddScrolls(700, "scrolls", Scrolls());
        AddScrolls(800, "compoundScrolls", CompoundScrolls());
        Add(901, "council", "foreignMinistryLv", 2, "ubid", 1, 5);
        return tasks;

        // Experience and time sand grow faster than size. Gems use whole-number division: size 5
        // gives 2 + 1 = 3.
        void Add(int number, string category, string unlock, int from, string target, int to, int size) =>
            tasks.AddField("task" + number, Row.Of(
                ("category", category), ("unlockObj", unlock), ("unlockLv", from), ("targetObj", target), ("targetLv", to),
                ("expGained", Round(20 * Math.Pow(size, 1.4))), ("gem", 2 + size / 3), ("timeSand", Round(300 * Math.Pow(size, 1.2)))));

        // Each unit's first scroll of a kind, to the second colour.
        void AddScrolls(int first, string category, BSONObject scrolls)
        {
            // A unit without a matching scroll leaves its number unused, so the others keep
            // theirs. The target is all digits of the scroll's id, joined.
            foreach (var level in Enumerable.Range(1, Army.Length))
                if (scrolls.keys.FirstOrDefault(id => scrolls[id]["unlockUnit"].str == Army[level - 1].Name) is { } id)
                    Add(first + level, category, Army[level - 1].Name, 1, new string([.. id.Where(char.IsDigit)]), 2, level);
        }
    }
}
