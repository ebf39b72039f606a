/*
 * Builds a brotherhood from fixed texts and from numbers computed out of each entry's index.
 * Record puts it together as a BSONObject and returns it as an XSONObject, which the caller has to
 * store under "brotherhood" in the game's database, as SampleCity.LoadCity does. RankIn and
 * GoToWar change that stored record in place, so they can only be called afterwards. Members makes
 * the lists of both the player's brotherhood and the enemy's, and List fills the arrays of reports
 * and histories. Times are counted from the server's time, so that the entries keep their age
 * whenever a test runs.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>
/// A flourishing brotherhood for the sample city, as a member's device stores it. The player is one of its officers, and there is no war. Tests that need
/// something else call <see cref="RankIn"/> or <see cref="GoToWar"/>, or change the record.
/// </summary>
public static class SampleBrotherhood
{
    private const int Level = 22, BarrackLevel = 10;
    private const long Hour = 3_600_000;

    /// <summary>
    /// The 29 other members; with the player they fill all 30 places. The first one is the
    /// president. Other entries pick names by index, up to names[22] in the borrow history, so a
    /// shorter list would break them.
    /// </summary>
    private static readonly string[] names =
    [
        "Konstantin", "花子", "Old Miller", "Iron Duchess", "Silent Fox", "Владимир", "Großmütterchen Ilse", "ليلى", "Capitaine Lumière", "João", "李明", "Ragnar", "Night Owl", "Señora Pólvora", "Wandering Tom",
        "Bruno", "Анастасия", "Le Petit Corse", "Drummer Boy", "Mei", "Saltbeard", "Frostbite", "Hans im Glück", "Marguerite", "Tall Oak", "Quill", "Дед Мороз", "Red Baroness", "Zed",
    ];

    /// <summary>
    /// The wanted list reads this from the end, beginning with nations[10], so it needs at least
    /// eleven entries.
    /// </summary>
    private static readonly string[] nations = ["FR", "JP", "US", "UK", "IT", "RU", "DE", "SA", "FR", "BR", "CN"];

    /// <summary>
    /// The brotherhood's record. Its thirty members are sorted by what they have given to the brotherhood: the player is fourth, and the last one has
    /// given nothing.
    /// </summary>
    public static XSONObject Record(DataEngine game)
    {
        var (now, record) = (game.d.serverTime, BSONObject.obj);
        record.With(
            ("ubid", "b1"), ("brotherhoodName", "Keepers of the Lantern"), ("brotherhoodIcon", "bro4"), ("brotherhoodNation", "FR"), ("president", names[0]),
            ("brotherhoodDesc", "The war ends tonight. Who has soldiers left, please fight once more!"),
            ("lv", Level), ("totalContribution", 34_800_000), ("gloryMedals", 12_840), ("proPoints", 0), ("currentMember", names.Length + 1), ("maxMember", 30),
            ("money", 18_452_300), ("material", 4_120_000), ("timeSand", 96_400), ("civilizationRes", 21_750),
            ("barrackLv", BarrackLevel), ("inventoryV2", 1), ("strategy", BSONObject.obj), ("buff", BSONObject.obj), ("warStatus", 0), ("warUntil", 0));
        record.AddField("members", Members(game, names, 420_000));
        record.AddField("applicants", Row.Each("a", 1, 6, at => Row.Of(
            ("applicantNation", nations[at]), ("applicantName", ((string[])["Newcomer", "Hopeful Heidi", "桜", "Sir Reginald the Patient", "Łukasz", "Vasco"])[at - 1]), ("applicantPrestige", 9_000 * at * at), ("applicantGloryMedals", 75 * at))));

        var units = Troops.Make(BarrackLevel, 6000);
        record.AddField("units", units);
        // The population is summed from the units made above, own number times population for each
        // type, so that the barrack and its units agree.
        record.AddField("barrack", Row.Of(("currentLv", BarrackLevel), ("maxPopulation", 10_000), ("currentPopulation", Names.Units.Sum(type => units[type]["own"].n * GameTables.Population(type)))));
        // The levels fall from 9 at index 1 to 0 at index 10, and Math.Max keeps later ones from
        // going below zero.
        record.AddField("memberBuff", Row.Each("", 1, 13, at => Row.Of(("curLv", Math.Max(0, 10 - at)))));
        // The division drops the remainder: scrolls 1 and 2 have no copy of level 2, while scroll
        // 9 has three.
        record.AddField("scrolls", Row.Each("scroll", 1, 9, at => Row.Of(("power", 0), ("scrollStatus", 0), ("scrollUpgraded", true), ("activating", false), ("activatingUntil", 0),
            ("lv1Count", at), ("lv2Count", at / 3), ("lv3Count", 0), ("lv4Count", 0), ("lv5Count", 0), ("lv1Used", 0), ("lv2Used", 0), ("lv3Used", 0), ("lv4Used", 0), ("lv5Used", 0))));
        record.AddField("compoundScrolls", BSONObject.obj);
        record.AddField("items", Row.Each("item", 1, 6, at => Row.Of(("count", at * 7))));

        record.AddField("oppBro", Row.Of(("ubid", "")));
        // The oldest report comes first: the entry at 0 is 8 * 48 hours old, the one at 7 is 48
        // hours old. The 8 in the time must match the count given to List, or the last report
        // would lie at the wrong distance from now.
        record.AddField("warReports", List(8, at => Row.Of(
            ("warResult", 1 + at % 3), ("proBro", Row.Of(("proPoints", 61 - at * 4))),
            ("oppBro", Row.Of(("brotherhoodNation", nations[at + 1]), ("brotherhoodIcon", "bro" + (at + 5)), ("brotherhoodName", ((string[])["Washington Guard", "Wölfe des Nordens", "東京"])[at % 3]))),
            ("rewards", Row.Of(("moneyRewards", 250_000 - at * 9000), ("materialRewards", 90_000 - at * 4000), ("civResRewards", 300))), ("timeStamp", now - (8 - at) * 48 * Hour))));
        // Attacks are 18 to 3 hours old, the oldest first. Only attackers at even indexes have a
        // brotherhood, and only the entries at 1 and 4 are revenged, so a list shows each of these
        // cases.
        record.AddField("wantedList", List(7, at => Row.Of(
            ("urid", "wanted" + at), ("attackerName", ((string[])["Black Tide", "Grimjaw", "ثعلب الصحراء", "Lady Vex"])[at % 4]), ("defenderName", names[at * 3]),
            ("attackerPlayerInfo", Row.Of(("uuid", "raider" + at), ("nation", nations[10 - at])).With(at % 2 == 0 ? [("brotherhoodName", "Washington Guard"), ("brotherhoodIcon", "bro7")] : [])),
            ("validTimestamp", now - (7 - at) * 3 * Hour), ("broRevenged", at is 1 or 4), ("revenger", at is 1 or 4 ? names[at] : ""))));
        record.AddField("borrowHistory", List(12, at => Row.Of(("username", names[at * 2]), ("unitType", Names.Units[at % 6]), ("amount", 5 + at * 11), ("ts", now - (12 - at) * 2 * Hour))));
        return BrotherhoodRecord.Whole(record, withTables: true).ToXSONObject();
    }

    /// <summary>Sets the player's own rank: "president", "officer" or "member".</summary>
    public static void RankIn(this DataEngine game, string rank)
    {
        // A president also keeps the officer's flag, as the first member in Members has both.
        // Becoming president takes that flag from all others, so that there is only one, and the
        // name in the record must follow. Any text besides "president" and "member" makes the
        // player an officer.
        foreach (var member in game.d.db["brotherhood"]["members"].list)
            if (member.Text("memberID") == game.d.uuid) member.Set(("president", rank == "president" ? 1 : 0), ("officer", rank == "member" ? 0 : 1));
            else if (rank == "president") member.SetField("president", 0);
        if (rank == "president") game.d.db["brotherhood"].SetField("president", game.u.getPlayerName());
    }

    /// <summary>Puts the brotherhood into the middle of a war, which began five hours ago.</summary>
    public static void GoToWar(this DataEngine game)
    {
        // The enemy's members are the same names in reverse with " II" added, so its president is
        // "Zed II". Passing null leaves the player out, which makes 29 members.
        var enemy = Row.Of(("ubid", "b2"), ("lv", 19), ("totalContribution", 25_000_000), ("brotherhoodName", "Washington Guard"), ("brotherhoodIcon", "bro7"), ("brotherhoodNation", "US"), ("gloryMedals", 13_110), ("proPoints", 27));
        enemy.AddField("members", Members(null, [.. names.Reverse().Select(name => name + " II")], 300_000));
        game.d.db["brotherhood"].SetField("oppBro", enemy.ToXSONObject());
        game.d.db["brotherhood"].Set(("warStatus", 2), ("warUntil", game.d.serverTime + 19 * Hour), ("proPoints", 31));
        // Gives 0 to 3 chances: a member with 7 war points gets 3 - 7 % 4 = 0, one with 4 points
        // gets 3.
        foreach (var member in game.d.db["brotherhood"]["members"].list) member.SetField("chanceLeft", 3 - member.Int("warPoints") % 4);
        // This has to follow the loop, which would otherwise turn the player's 3 war points into
        // no chances left.
        game.d.db["brotherhood"]["members"][game.d.uuid].Set(("chanceLeft", 2), ("warPoints", 3));
    }

    private static BSONObject Members(DataEngine player, string[] others, long most)
    {
        var members = BSONObject.obj;
        // Ids are numbered before the player is inserted at index 3, so "m3" stands at index 4.
        // The prefixes keep the ids of the two sides apart.
        var list = others.Select((name, at) => ((player is null ? "e" : "m") + at, name)).ToList();
        if (player is not null) list.Insert(3, (player.d.uuid, player.u.getPlayerName()));
        for (var at = 0; at < list.Count; at++)
        {
            // Multiplies before dividing, since the fraction alone would be cut to zero. With 30
            // members and a most of 420,000, the first has given 406,000, the player at index 3
            // 364,000 and the last one 0.
            var given = most * (list.Count - 1 - at) / list.Count;
            members.AddField(list[at].Item1, Row.Of(
                ("memberID", list[at].Item1), ("memberName", list[at].Item2), ("president", at == 0 ? 1 : 0), ("officer", at is 0 or 2 or 3 ? 1 : 0), ("contribution", given), ("totalContribution", given * 5),
                ("lv", 1 + (list.Count - at) / 3), ("gloryMedals", 1240 - at * 37), ("warPoints", at * 7 % 10), ("chanceLeft", 0)));
        }
        return members;
    }

    private static BSONObject List(int count, Func<int, BSONObject> entry)
    {
        var list = BSONObject.arr;
        for (var at = 0; at < count; at++) list.Add(entry(at));
        return list;
    }
}
