using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The server's rules in numbers, one file a theme. Players get them whole whenever <see cref="Version"/> is newer than theirs.
/// "th" and a number is a palace level, "v" and a number a VIP level, "lv" and a number a level of the thing itself.
/// </summary>
public static partial class GameSettings
{
    public const int Version = 1;

    public const int VipLevels = 10;

    public static BSONObject All => all.Value;

    private static readonly Lazy<BSONObject> all = new(() => Row.Of(
        ("version", Version),
        ("maxFreeWorldChat", 20), ("maxFreeNationChat", 50), ("worldChatPrice", 2), ("nationChatPrice", 1),
        ("policySlotPrice", 300), ("equipmentSlotPrice", 300),
        ("brotherhoodPirce", 20_000),
        ("messageTrim", 50),
        ("scrollSellRatio", 30), ("itemSellBase", 100), ("itemGemRatio", 400),
        ("spyTSRatio", 150), ("spyTSMax", 5000), ("wwTSRatio", 20),
        ("sceptreDownRatio", 4), ("sceptreUpRatio", 6),
        ("maxCouncilGem", 30),
        ("translationGem", 10), ("reviewGem", 20), ("reviewSceptre", 1), ("reviewSceptreWhite", 1), ("reviewSceptreGreen", 0),
        ("reviewSceptreBlue", 0), ("reviewSceptrePurple", 0), ("reviewSceptreOrange", 0), ("reviewValueRMB", 0), ("reviewValueDollar", 0),
        ("translationKey", ""), ("amplitudeKey", ""), ("musicList", Row.List()), ("hotfix", Row.List()),
        ("vip", Vip()),
        ("resControlv2", DailyLoot()),
        ("constControl", Constants()),
        ("pvpControl", Battles()),
        ("honorControl", Honor()),
        ("honorRewardControl", HonorRewards()),
        ("arenaControl", Arena()),
        ("resRobPercent", Row.Each("th", 1, GameTables.PalaceLevels, level => 22 - level)),
        ("civRobPercent", Row.Each("th", 1, GameTables.PalaceLevels, level => 12 - level / 2)),
        ("battleTS", Searches()),
        ("broControl", Brotherhood()),
        ("missionControl", Missions()),
        ("dailyTask", DailyTasks()),
        ("betControl", Casino()),
        ("dailyChestControl", Chests()),
        ("policyConfig", Policies()),
        ("equipmentConfig", Equipment()),
        ("kingLootConfig", KingLoot()),
        ("sceptreDailyControl", SceptresADay()),
        ("sceptreTotalMax", Row.Of(("White", 100_000), ("Green", 20_000), ("Blue", 4000), ("Purple", 800), ("Orange", 160))),
        ("itemControl", Items()),
        ("itemControlV2", Packages()),
        ("shopControl", Shop()),
        ("strategyControl", Row.Each(Names.Strategies, name => 1 + Array.IndexOf(Names.Strategies, name))),
        ("worldWarSettings", WorldWar()),
        ("worldDominationControl", Domination()),
        ("RTSControl", Arenas()),
        ("RTSLocations", Locations()),
        ("RTSPositions", Positions()),
        ("shareContent", Share()),
        ("shareContentTolvar", Share()),
        ("googlePlayRevControl", BSONObject.obj)));

    private static BSONObject ByPalace(Func<int, Row.Cell> row) => Row.Each("th", 1, GameTables.PalaceLevels, row);

    private static BSONObject AndByVip(this BSONObject byPalace, Func<int, Row.Cell> row)
    {
        var byVip = Row.Each("v", 0, VipLevels, row);
        foreach (var name in byVip.keys) byPalace.AddField(name, byVip[name]);
        return byPalace;
    }
}
