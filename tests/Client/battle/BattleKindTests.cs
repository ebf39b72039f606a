using Quorvel.Client;

namespace Quorvel.Tests;

public class BattleKindTests
{
    private const string Honor = "attackerHonorInc defenderHonorInc ";

    private readonly GameState game = BattleWorld.Game();

    public BattleKindTests()
    {
        game.d.db.Arm(1, 100);
        game.buildScrollItemCacheThread();
        game.d.db["interact"].SetField("ubid", "own");
        game.d.db["brotherhood"].Set(("warStatus", 2), ("oppBro", XSONObject.obj.With(("ubid", "enemy"))));
        game.playerMatchList = XSONObject.obj.With(("rival", Rival("Random")));
        game.broMatchList = XSONObject.obj.With(("rival", Rival("Member")));
        game.arenaMatchData = XSONObject.obj.With(("matchData", XSONObject.obj.With(("rival", Rival("Champion")))));
        game.targetPlayer = Rival("Target").With(("targetUUID", "rival"));
        game.generateAIPlayer();
    }

    /// <summary>Other devices and the server rely on this order of fields. Each kind of battle can add fields of its own in three places.</summary>
    [Theory]
    [InlineData("normal", Honor, "canRevenge broRevengeRequested ", "")]
    [InlineData("target", Honor, "canRevenge ", "")]
    [InlineData("target wanted", Honor, "canRevenge attackerUBID isBroRevenge broURID ", "")]
    [InlineData("campaign", "battleID ", "canRevenge ", "")]
    [InlineData("arena", "", "canRevenge ", "")]
    [InlineData("broWar", Honor, "canRevenge ", "ubid oppUBID ")]
    [InlineData("realTime", "", "canRevenge ", "")]
    public void Reports_keep_the_order_of_their_fields(string mode, string first, string second, string third)
    {
        var defender = game.targetPlayer;
        if (mode == "target wanted") defender.With(("isBroRevenge", false), ("broURID", "wanted"));
        game.f.initNormalPVP(game.d.db, defender, mode.Split(' ')[0], mode == "campaign" ? "ai" : "rival", false);
        game.f.toBattle();
        var report = game.f.generateBattleFinale(10, true);
        Assert.Equal(
            "attackerTotalValue defenderTotalValue attackerLostPercentage defenderLostPercentage bazinga validTimestamp urid stars " + first
            + "oppLootMoney oppLootMoneyWithReward moneyLootReduce oppLootMaterial oppLootMaterialWithReward materialLootReduce oppLootCivRes civResLootReduce "
            + "oppLootTimeSand oppLootGem expGained lootScrolls lootItems warValue populationRelease unitsLost defenderWarValue defenderPopulationRelease "
            + "defenderUnitsLost handled " + second + "rawRevenue relativeRevenue revenueRatio defenderName attackerName defenderPlayerInfo attackerPlayerInfo "
            + "attackerUnits defenderUnits mode oppID " + third + "councilAtkBuff", string.Join(" ", report.keys));
        Assert.Equal(mode is "arena" or "realTime", report.Long("oppLootMoneyWithReward") + report["lootScrolls"].Count + report["lootItems"].Count == 0);
    }

    /// <summary>A victory over a weak enemy brings little loot. Otherwise, players would do best to attack the weakest.</summary>
    [Fact]
    public void The_loot_in_a_war_of_brotherhoods_depends_on_the_value_of_the_weaker_army()
    {
        var whole = Loot();
        foreach (var soldiers in game.broMatchList["rival"]["units"].list) soldiers.SetField("own", soldiers.Long("own") / 10);
        Assert.InRange(Loot(), whole / 11, whole / 9);

        long Loot() => game.getBattleLootInfo("broWar", "rival", 3).Long("oppLootMoney");
    }

    /// <summary>
    /// The field "civResLootReduce" has two meanings. For an opponent from a search, it is the percentage that he protects, though a tenth can always be
    /// taken. For the target of a revenge, it is the percentage that can be taken.
    /// </summary>
    [Theory]
    [InlineData("normal", 10)]
    [InlineData("target", 95)]
    public void Protection_reduces_the_loot(string mode, int percent)
    {
        var rival = mode == "normal" ? game.playerMatchList["rival"] : game.targetPlayer;
        rival["playerInfo"]["civilizationRes"].SetField("curPoints", 1_000_000);
        var whole = Loot();
        rival["playerInfo"].SetField("civResLootReduce", 95);
        Assert.Equal((true, whole * percent / 100), (whole > 1000, Loot()));

        long Loot() => game.getBattleLootInfo(mode, "rival", 3).Long("oppLootCivRes");
    }

    /// <summary>
    /// In a revenge, the target's name is returned for any id, but his army only for his own id. Opponents in campaign battles have no name.
    /// </summary>
    [Theory]
    [InlineData("normal", "rival", "Random", 100)]
    [InlineData("normal", "stranger", "", 0)]
    [InlineData("broWar", "rival", "Member", 100)]
    [InlineData("arena", "rival", "Champion", 100)]
    [InlineData("target", "rival", "Target", 100)]
    [InlineData("target", "stranger", "Target", 0)]
    [InlineData("campaign", "ai", "", 1)]
    [InlineData("nonsense", "rival", "", 0)]
    public void Each_kind_of_battle_knows_its_opponents(string mode, string id, string name, int least)
    {
        Assert.Equal(name, game.u.getOppNameText(mode, id));
        var army = game.getBattleUnitsInfo(mode, id);
        Assert.Equal(least > 0, Names.Units.Sum(type => army.Long(type + "Nr")) >= Math.Max(1, least));
    }

    [Theory]
    [InlineData(0, 169, 1000, 16, 17)]
    [InlineData(0, 0, 0, 0, 17)]
    [InlineData(1, 25, 100, 25, 40)]
    // Two stars need 40 percent. The report counts only 10, because most of the fallen were borrowed soldiers.
    [InlineData(2, 10, 100, 40, 70)]
    public void A_report_says_how_much_was_destroyed_and_how_much_the_next_star_needed(int stars, long lost, long whole, int destroyed, int needed) =>
        Assert.Equal((destroyed, needed), game.getMissedStar(XSONObject.obj.With(("stars", stars), ("defenderWarValue", lost), ("defenderTotalValue", whole))));

    private XSONObject Rival(string name)
    {
        var record = game.Opponent(1, 100);
        record["playerInfo"].SetField("username", name);
        foreach (var resource in new[] { "money", "material" }) record["playerInfo"][resource].SetField("curPoints", 100_000);
        return record;
    }
}
