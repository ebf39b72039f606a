/*
 * Builds the table of civilizations, one row for each entry of a fixed list. An entry's number is
 * its position, counted from 1: prerequisites refer to it, and the required level, cost, time and
 * experience are computed from it. Inserting an entry therefore renumbers those after it, and the
 * prerequisites that name them must change too.
 */
using Quorvel.Client;

namespace Quorvel.Server;

public static partial class GameTables
{
    /// <summary>What mankind learned, in an order in which it can be learned, each after the numbers beside it.</summary>
    private static readonly (string Name, string After)[] History =
    [
        ("Agriculture", ""), ("Animal Husbandry", "1"), ("Mining", "1"), ("Archery", "2"), ("Pottery", "1"), ("The Wheel", "2"),
        ("Masonry", "3"), ("Writing", "5"), ("Bronze Working", "3"), ("Mathematics", "6$8"), ("Sailing", "5"), ("Currency", "8$9"),
        ("Iron Working", "9"), ("Shipbuilding", "11$10"), ("Construction", "7$10"), ("Horseback Riding", "6$13"), ("Engineering", "15"),
        ("Philosophy", "8"), ("Guilds", "12"), ("Compass", "14"), ("Gunpowder", "13$17"), ("Education", "18"), ("Navigation", "20"),
        ("Printing Press", "22"), ("Mechanics", "17$22"), ("Banking", "19$24"), ("Rifling", "21$25"), ("Chemistry", "21$24"),
        ("Economics", "26"), ("Steam Power", "25$28"), ("Stock Exchange", "29$30"), ("Telegraph", "24$30"), ("Industry", "29$30"),
        ("Combustion", "28$33"), ("Flight", "34"), ("Radio", "32$34"), ("Computers", "35$36"),
    ];

    /// <summary>
    /// Integer division lets two neighbours share an evolutionLabLv: numbers 1 and 2 need level 1,
    /// 3 and 4 level 2, and the last, 37, level 19. Number 10, Mathematics, has "6$8", which means
    /// The Wheel and Writing.
    /// </summary>
    private static BSONObject Civilizations() => Row.Each("civilization", 1, History.Length, number => Row.Of(
        ("civName", History[number - 1].Name),
        ("evolutionLabLv", (number + 1) / 2),
        ("preID", History[number - 1].After),
        ("civilizationRes", Round(40 * Math.Pow(number, 2.2))),
        ("time", Round(15 * Math.Pow(number, 2.4))),
        ("expGained", Round(25 * Math.Pow(number, 1.3)))));
}
