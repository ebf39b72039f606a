using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The server's rules in numbers. A running client gets all of them when their "version" is newer than its own. Numbers that follow a curve are calculated
/// here, all others are in the tables' files. In the names of fields, "th3" means palace level 3, and "v3" means VIP level 3.
/// </summary>
public static class GameSettings
{
    private const int HourSeconds = 3600;

    private static readonly string[] resources = ["money", "material"];

    /// <summary>About how much money a city of each palace level makes in an hour. It makes the same amount of material.</summary>
    private static readonly long[] income = [3_000, 5_000, 10_000, 100_000, 160_000, 230_000, 310_000, 400_000, 1_100_000, 3_000_000];

    public static BSONObject All => all.Value;

    private static readonly Lazy<BSONObject> all = new(() => Tables.Listed("gameSettings").Fill(Row.Of(
        ("hotfix", Row.List()),
        ("resControlv2", ByPalace(DailyLoot)),
        ("constControl", Numbered("BARRACK_", 0, DataEngine.LastBarrack, ("_VALID", _ => 33))),
        ("pvpControl", Numbered("s", 1, 9, ("RewardMin", stage => 2 * stage * stage)).Fill(Row.Each("maxHonor", 0, DataEngine.LastBarrack, barrack => 600 + 250 * barrack))),
        ("honorControl", Row.Each("", 1, DataEngine.HonorStages, HonorStage).Fill(Row.Each("group", 1, DataEngine.HonorGroups, HonorGroup))),
        ("honorRewardControl", Ranks(("Gem", "honorGem"))),
        ("arenaControl", Row.Of(("rewardControl", Ranks(("Coin", "arenaCoin"), ("Gem", "arenaGem"))))),
        // The higher the palace, the more there is to rob, so a smaller percentage is still a good prize.
        ("resRobPercent", ByPalace(palace => 22 - palace - 2 * Math.Max(0, palace - 8))),
        ("civRobPercent", ByPalace(palace => 12 - palace / 2)),
        ("battleTS", Numbered("th", 1, GameTables.PalaceLevels, ("", palace => 400 * palace), ("Match", SearchPrice))),
        ("dailyChestControl", Row.Of(("slotUnlockCondition", ByPalace(palace => 3 + palace / 3).Fill(ByVip(vip => vip / 3))))),
        ("policyConfig", KingsSlots("Pearl")),
        ("equipmentConfig", KingsSlots("Obsidian")),
        ("sceptreDailyControl", ByPalace(palace => Sceptres(40 + 4 * palace, palace == GameTables.PalaceLevels)).Fill(ByVip(vip => Sceptres(4 * vip, false)))),
        ("worldWarSettings", WorldWar()),
        ("worldDominationControl", Row.Of(("lvFactor", 90)).Fill(Numbered("st", 1, 5, ("", star => star), ("v2", star => star)))),
        ("RTSControl", Numbered("barrack", 0, DataEngine.LastBarrack, ("Honor", barrack => 5 * barrack), ("Req", barrack => 500 * barrack))),
        ("shareContentTolvar", Tables.Listed("gameSettings").Must("shareContent").Copy()),
        ("googlePlayRevControl", BSONObject.obj))));

    private static BSONObject ByPalace(Func<int, Row.Cell> row) => Row.Each("th", 1, GameTables.PalaceLevels, row);

    private static BSONObject ByVip(Func<int, Row.Cell> row) => Row.Each("v", 0, DataEngine.HighestVIPLevel, row);

    /// <summary>Fields like "th1Match", with the number in the middle.</summary>
    private static BSONObject Numbered(string prefix, int from, int to, params ReadOnlySpan<(string Suffix, Func<int, Row.Cell> Value)> fields)
    {
        var table = BSONObject.obj;
        for (var number = from; number <= to; number++)
            foreach (var (suffix, value) in fields) table.With((prefix + number + suffix, value(number)));
        return table;
    }

    /// <summary>
    /// How much time sand a search for an opponent costs. The price rises steeply with the palace, because players with a high palace have a lot of time sand.
    /// </summary>
    private static Row.Cell SearchPrice(int palace)
    {
        var grown = Math.Max(0, palace - 4);
        return 20 + 10 * palace + 120 * grown * grown * grown;
    }

    /// <summary>
    /// Each day, a player keeps all of his loot up to a limit, and only a share of what he loots after that. The limit is about as high as the price of the
    /// soldiers whom he loses in his raids.
    /// </summary>
    private static Row.Cell DailyLoot(int palace)
    {
        var row = BSONObject.obj;
        foreach (var resource in resources)
        {
            var limit = 300_000 + (resource == "money" ? 5_500L : 6_000L) * (palace * palace * palace - 1);
            row.With((resource + "Limit", limit), (resource + "Supress", 2 * limit), (resource + "SupressRatio", 60),
                (resource + "Max", 4 * limit), (resource + "MaxRatio", 20));
        }
        return row;
    }

    /// <summary>
    /// A stage of honor. Each is a little wider than the one before, and every third begins a new group. The last stage and the last group have no upper limit.
    /// </summary>
    private static Row.Cell HonorStage(int stage) => Row.Of(
        ("min", HonorFrom(stage)), ("max", stage == DataEngine.HonorStages ? DataEngine.OpenEnd : HonorFrom(stage + 1) - 1),
        ("limit", 15_000L * stage * stage * stage + 20_000), ("reward", 20L * stage * (stage + 4)));

    private static Row.Cell HonorGroup(int group) => Row.Of(
        ("min", HonorFrom(3 * group - 2)), ("max", group == DataEngine.HonorGroups ? 0 : HonorFrom(3 * group + 1) - 1));

    private static int HonorFrom(int stage) => 10 * (stage - 1) * (stage + 4) / 2;

    /// <summary>The prizes of a ranking. Neighboring places with the same prize form a band, and each band begins right after the one before.</summary>
    private static BSONObject Ranks(params ReadOnlySpan<(string Name, string Column)> prizes)
    {
        var (table, bands, from) = (BSONObject.obj, Tables.Listed("Ranks"), 1L);
        foreach (var name in bands.keys)
        {
            var band = bands.Must(name);
            table.With((name + "Min", from), (name + "Max", band.Must("to").n));
            foreach (var (prize, column) in prizes) table.With((name + prize, band.Must(column).n));
            from = band.Must("to").n + 1;
        }
        return table;
    }

    private static BSONObject KingsSlots(string special) => Row.Of(
        ("slotUnlockCondition", ByPalace(palace => 1 + palace / 3).Fill(ByVip(vip => vip / 4))),
        ("dailyLootControl", ByPalace(palace => 100 * palace)),
        (special + "DailyLootControl", ByPalace(palace => 5 + palace).Fill(ByVip(vip => vip))));

    /// <summary>
    /// How many scepters of each quality the king finds in a day before they become rarer. He finds orange ones only with the highest palace, because he has no
    /// use for them until then.
    /// </summary>
    private static Row.Cell Sceptres(int white, bool withOrange) => Row.Each(Names.Qualities, quality => quality == "Orange" && !withOrange ? 0 : white >> Array.IndexOf(Names.Qualities, quality));

    private static BSONObject WorldWar() =>
        Numbered("th", 1, GameTables.PalaceLevels,
            ("MaxValue", palace => income[palace - 1]), ("BoxValue", palace => income[palace - 1] / 4), ("MaxTS", palace => 40 * palace))
        .Fill(Row.Each("nationWarBonus", 1, GameTables.PalaceLevels, _ => 10))
        .Fill(Numbered("cityStar", 1, 5, ("AttackWindow", star => star <= 2 ? 2 * HourSeconds : HourSeconds), ("MaxOwner", star => 2 * star), ("Defense", star => Row.Of(("units", Troops.Shown(Garrisons.Of(star)))))));
}
