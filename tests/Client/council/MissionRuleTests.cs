/*
 * Checks the rules for missions, nation prizes and the council on a bare GameState, without a
 * screen or a server. The constructor sets the player, the clock and a Sync that merely counts its
 * calls, and then connects Mission to the game. The tests change the JSON record and call the
 * rules directly, so a result depends on that record and on serverTime. Mission turns deeds into
 * points and orders, while GameState decides about runs, rewards and the council's rights.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class MissionRuleTests
{
    /// <summary>
    /// The fixed clock of these tests. In the record below, policy4 ends at exactly this moment and
    /// policy8 one millisecond later.
    /// </summary>
    private const long Now = 1_800_000_000_000;

    private readonly GameState game = new("""
        {"playerInfo":{"nation":"FR","gem":0,"activeNationToken":"old","material":{"curPoints":0,"maxPoints":1000},"money":{"curPoints":0,"maxPoints":250}},
         "interact":{"ubid":"b1","messages":[]},"brotherhood":{"members":{"me":{"president":1}}},
         "missions":{"policy4":{"funcNum":2,"curPoints":250,"s1Claimed":true,"s2Claimed":false,"s3Claimed":false,"inc":0}},
         "gameSettings":{"maxCouncilGem":30,"shopControl":{"vipBonus":5,"firstPurchaseBonus":100},
          "constControl":{"MISSION_NATION_REWARD":"gem","MISSION_NATION_1ST":20,"MISSION_NATION_2ND":5,"COUNCIL_TRIBUTE_CD":23},
          "missionControl":{"bet":{"gold":2},"battle":{"pvp":10},"donate":{"money":100,"material":100,"timeSand":0},
           "policy4":{"s1":{"neededPoints":100,"rewardType":2,"rewardNumber":7},"s2":{"neededPoints":250,"rewardType":1,"rewardNumber":5},"s3":{"neededPoints":300,"rewardType":4,"rewardNumber":9}}}},
         "councils":{"history":[],"current":{"respect":50,"civPoints":4000,"shopBuff":50,"brotherhoods":[{"ubid":"b1","buff":1550},{"ubid":"b2","buff":900}],
          "policies":{"policy1":{"status":1,"requireType":1,"requireNum":25},"policy2":{"status":0,"requireType":1,"requireNum":50},"policy3":{"status":0,"requireType":1,"requireNum":50},
           "policy4":{"status":1,"funcNum":2,"funcStart":1799999000000,"funcEnd":1800000000000,"requireType":2,"requireNum":4000},"policy8":{"status":0,"funcNum":1,"funcEnd":1800000000001},
           "nationMission":{"1":"US","2":"FR","3":"","FRToken":"old","USToken":"u"}}}}}
        """);

    private readonly Mission miss = new();

    public MissionRuleTests()
    {
        (game.d.uuid, game.d.serverTime, game.sync) = ("me", Now, new Quiet());
        miss.init(game);
    }

    /// <summary>
    /// Takes the place of the real synchronisation. Told shows how often the game wanted to report
    /// a change in the missions, including calls that should have been left out.
    /// </summary>
    private sealed class Quiet : Sync
    {
        public int Told;
        public override void setMission() => Told++;
    }

    private int told => ((Quiet)game.sync).Told;

    private XSONObject mission => game.d.db["missions"]["policy4"];

    [Fact]
    public void Each_stage_of_a_mission_fills_a_third_of_the_progress_bar()
    {
        // The stages end at 100, 250 and 300 points, and progress within a stage is linear. 175 is
        // halfway from 100 to 250, so the bar shows 0.333 + 0.333 / 2 = 0.4995. Beyond 300 the bar
        // stays full, and -1 gives 1 as well.
        foreach (var (points, share) in new[] { (0, 0), (50, 0.1665f), (100, 0.333f), (175, 0.4995f), (250, 0.666f), (275, 0.8335f), (300, 1), (301, 1), (-1, 1) })
        {
            mission.SetField("curPoints", points);
            Assert.Equal(share, game.getMissionProcess(4), 0.0001f);
        }
    }

    /// <summary>
    /// When a mission runs for the second time, its rewards are one and a half times as large: 7.5 gems instead of 5, rounded to 8. A stage with
    /// an unknown type of reward gives nothing, but counts as claimed.
    /// </summary>
    [Fact]
    public void The_reward_of_each_stage_is_what_the_screen_shows_and_is_given_only_once()
    {
        // Exactly 250 points are enough for the second stage.
        Assert.Equal((8, true), (game.getMissionPhase2RewardNr(4), game.isMissionClaimable(4)));
        game.claimMissionRewards(4);
        game.claimMissionRewards(4);
        // The second claim adds no gems. The material stays at 0, since the first stage was
        // already claimed in the record. Both calls are reported, also the one that found nothing
        // to give.
        Assert.Equal((8, 0, false, 2), (game["playerInfo.gem"], game["playerInfo.material.curPoints"], game.isMissionClaimable(4), told));
        mission.SetField("curPoints", 300);
        game.claimMissionRewards(4);
        Assert.Equal((8, true), (game["playerInfo.gem"], mission["s3Claimed"].b));
    }

    [Fact]
    public void A_missions_points_are_reset_when_it_runs_again_but_not_while_the_councils_record_is_missing()
    {
        var council = game.d.db["councils"]["current"];
        game.d.db["councils"].RemoveField("current");
        // Without the council's record the current run is unknown. Taking that for a new run would
        // wipe the player's 250 points.
        game.checkMissionFuncNum();
        game.checkNationMissionReward();
        Assert.Equal((250, 0), (game.getMissionPoints(4), told));
        game.d.db["councils"].SetField("current", council);
        game.checkMissionFuncNum();
        // Policy 4 is still in run 2 and keeps its points. Policy 8 had no entry among the
        // player's missions, so one is created, and this is the one reported change.
        Assert.Equal((250, 1, 1), (game.getMissionPoints(4), game["missions.policy8.funcNum"], told));
        council["policies"]["policy4"].SetField("funcNum", 3);
        game.checkMissionFuncNum();
        // The second check finds the run already taken over and reports nothing more.
        game.checkMissionFuncNum();
        Assert.Equal("""{"funcNum":3,"curPoints":0,"s1Claimed":false,"s2Claimed":false,"s3Claimed":false,"inc":0}""", mission.ToBSONObject().ToString());
        // The ratio grows by a half with each run: 1.5 in the second, 2 in the third.
        Assert.Equal((2, 2f), (told, game.getMissionRewardRatio(4)));
    }

    [Fact]
    public void Deeds_count_for_all_running_missions()
    {
        // This is the last moment of the mission, and deeds still count.
        miss.bet("gold", 10);
        miss.battle("pvp");
        // A hundred of one resource earns a point, so 250 money earns two points and 90 material earns none. In this test's settings, time sand earns none.
        miss.donate(new XSONObject("""{"money":250,"material":90,"timeSand":500}"""));
        miss.donate(new XSONObject("""{"money":99}"""));
        // 250 + 10 bets of 2 + 10 for the battle + 2 for the donation = 282. The gift of 99 money
        // earns no point and isn't reported, so three reports remain.
        Assert.Equal((282, 3), (game.getMissionPoints(4), told));
        game.d.db["councils"]["current"]["policies"]["policy8"].SetField("status", 1);
        miss.battle("pvp");
        Assert.Equal((292, 10), (game.getMissionPoints(4), game.getMissionPoints(8)));
        Assert.StartsWith("""{"deed":"battle","kind":"pvp","times":1,"playerMission":1,"uuid":"me","points":10,"brotherhoodMission":1,"ubid":"b1","time":""", game.d.db["playerInfo"]["orders"].list.Last()["request"].ToString());
        // Two milliseconds later both missions are over. The battle then adds no points, no report
        // and no order.
        game.d.serverTime += 2;
        miss.battle("pvp");
        Assert.Equal((292, 10, 4, 4), (game.getMissionPoints(4), game.getMissionPoints(8), told, game.d.db["playerInfo"]["orders"].Count));
    }

    [Fact]
    public void Deeds_of_one_kind_are_sent_to_the_server_as_one_order_as_long_as_they_count_for_the_same_missions()
    {
        var orders = game.d.db["playerInfo"]["orders"];
        miss.battle("pvp");
        // The clock moves between the two battles, yet they still share an order: the time of a
        // deed doesn't separate it from others of its kind.
        game.d.serverTime -= 1000;
        miss.donate(new XSONObject("""{"money":250}"""));
        miss.bet("gold", 10);
        miss.bet("gold", 3);
        miss.donate(new XSONObject("""{"money":100,"material":100}"""));
        miss.battle("pvp");
        // The orders stand in the sequence of their first deeds. The donations earn 2 points for
        // 250 money, then 1 for 100 money and 1 for 100 material. What an order takes is the
        // negative of its points.
        Assert.Equal(["battle 2 20 -20", "donate 0 4 -4", "bet 13 26 -26"], Told());
        Assert.Equal("""{"money":350,"material":100}""", orders[1]["request"]["resource"].ToString());

        // Each of these three deeds needs an order of its own. Before the first, the mission has begun again; before the second, another mission
        // has begun; before the third, the player has moved to another brotherhood.
        game.d.serverTime = Now + 1;
        // The new run starts at this very millisecond, and a deed in its first moment already
        // counts.
        game.d.db["councils"]["current"]["policies"]["policy4"].Set(("funcNum", 3), ("funcStart", Now + 1), ("funcEnd", Now + 1000));
        miss.battle("pvp");
        game.d.db["councils"]["current"]["policies"]["policy8"].Set(("status", 1), ("funcStart", Now));
        miss.battle("pvp");
        game.d.db["interact"].SetField("ubid", "b2");
        miss.battle("pvp");
        // The first three orders are left as they were, although the later battles are of a kind
        // that is already in the list.
        Assert.Equal(["battle 1 10 -10", "battle 1 10 -10", "battle 1 10 -10"], Told().Skip(3));

        IEnumerable<string> Told() => orders.list.Select(static order =>
            $"{order["request"].Text("deed")} {order["request"].Long("times")} {order["request"].Long("points")} {order.Long("takes", "mission", "policy4")}");
    }

    /// <summary>This gift is one short of its last point. Client and server both count in single precision.</summary>
    [Fact]
    public void A_very_large_gift_may_earn_the_point_that_it_just_misses() => Assert.Equal(167_773, Mission.pointsOf(16_777_299, least: 100, share: 0, room: 0));

    /// <summary>
    /// Players who donate everything from a full warehouse earn the same points, however large it is. A stage's reward is a percentage of what the
    /// warehouse can hold. For small warehouses, the fixed numbers in the settings apply.
    /// </summary>
    [Fact]
    public void The_price_of_a_point_and_the_rewards_grow_with_the_size_of_the_players_warehouse()
    {
        // A point now costs a tenth of the warehouse, but at least 100. With room for 50,000, that
        // is 5000 for a point, so a full warehouse gives 10. With room for 20, the whole stock is
        // too little for one.
        game.d.db["gameSettings"]["missionControl"].SetField("donateShare", 10);
        // The reward is the larger of 20% of the room and the fixed 7, times 1.5 for the second
        // run. A room of 500 gives 100 * 1.5 = 150; a room of 20 gives 7 * 1.5 = 10.5, rounded to
        // 10.
        game.d.db["gameSettings"]["missionControl"]["policy4"]["s1"].SetField("share", 20);
        // The fifth donation comes from a warehouse that was filled far beyond its limit.
        foreach (var (room, gift, points, reward) in new[] { (500, 500, 5, 150), (1000, 1000, 10, 300), (50_000, 50_000, 10, 15_000), (20, 20, 0, 10), (1000, 50_000, 10, 300) })
        {
            game.d.db["playerInfo"]["material"].SetField("maxPoints", room);
            // The points add up over the loop, so each case is measured by its difference.
            var before = game.getMissionPoints(4);
            miss.donate(new XSONObject($"{{\"material\":{gift}}}"));
            Assert.Equal((points, reward), (game.getMissionPoints(4) - before, game.getMissionPhase1RewardNr(4)));
        }
    }

    [Fact]
    public void Each_victory_of_a_nation_is_rewarded_once()
    {
        // The nation's token equals the one the player already holds, so this victory has been
        // dealt with.
        game.checkNationMissionReward();
        Assert.Equal(0, game.getAllMessages().Count);
        game.d.db["councils"]["current"]["policies"]["nationMission"].SetField("FRToken", "new");
        // The nation is in second place, which is worth 5 gems. In the second run that makes 7.5,
        // rounded to 8.
        game.d.db["missions"].SetField("policy14", new XSONObject("""{"funcNum":2}"""));
        game.checkNationMissionReward();
        // The first check has taken over the new token, which keeps the second from adding another
        // message.
        game.checkNationMissionReward();
        var message = Assert.Single(game.getAllMessages().list);
        Assert.Equal(("NationMission", 8, "new", true), (message.Text("msgType"), message.Int("rewards", "gem"), game.getPlayerNationToken(), game.getWaitingNationPrize() is not null));
        message.SetField("rewardClaimed", true);
        Assert.Null(game.getWaitingNationPrize());
    }

    [Fact]
    public void Looking_for_new_missions_and_prizes_in_each_frame_allocates_nothing()
    {
        // Covers a complete record, an empty one and none at all, for which null stands here.
        foreach (var councils in new[] { game.d.db["councils"], new XSONObject("{}"), null })
        {
            if (councils is null) game.d.db.RemoveField("councils");
            else game.d.db.SetField("councils", councils);
            Assert.Equal(0, Garbage.Of(() =>
            {
                game.checkMissionFuncNum();
                game.checkNationMissionReward();
            }));
        }
    }

    [Fact]
    public void The_councils_record_decides_what_the_player_may_do()
    {
        // The player presides over the brotherhood on the first seat, and this makes him the
        // council's president. The buff of 1550 counts as 0.15, without the half percent.
        Assert.Equal((true, true, 0.15f), (game.isCouncilPresident(), game.isBrotherhoodInCouncil(), game.getCouncilWWBuff()));
        // Policy 2 needs exactly the 50 respect that the council has. Policy 3 needs no more, but
        // policy 2 isn't active yet, and policy 4 waits for policy 3 in the same way.
        Assert.Equal([true, true, false, false], new[] { 1, 2, 3, 4 }.Select(game.getCouncilPolicyRequireCheck));
        Assert.Equal((true, false), (game.getCouncilMissionStatus(4), game.getCouncilMissionStatus(8)));
        // The tuple is evaluated from left to right, so the first value is read before Bought
        // marks the package as purchased. After that, the council's shopBuff of 50 applies.
        Assert.Equal((1f, 0.5f), (game.getCouncilShopBuff("small", false), Bought()));
        game.d.db["interact"].SetField("ubid", "b2");
        Assert.Equal((false, true, 0.09f), (game.isCouncilPresident(), game.isBrotherhoodInCouncil(), game.getCouncilWWBuff()));

        // With an empty record, the answers are no and 0, and none of the calls may throw.
        game.d.db.SetField("councils", XSONObject.obj);
        Assert.Equal((false, false, 0f, false), (game.isCouncilPresident(), game.isBrotherhoodInCouncil(), game.getCouncilWWBuff(), game.getCouncilPolicyRequireCheck(1)));

        float Bought()
        {
            game.d.db["playerInfo"].SetField("smallPurchased", true);
            return game.getCouncilShopBuff("small", false);
        }
    }

    [Fact]
    public void A_tribute_costs_a_hundredth_of_what_the_treasury_can_hold_and_can_be_paid_again_23_hours_later()
    {
        // Halves go to the even number: 2.5 becomes 2, 3.5 becomes 4 and 0.5 becomes 0. The price
        // stops at 20,000, where a hundredth would be 50,000, and is 10 when the treasury has no
        // size.
        foreach (var (room, price) in new[] { (0, 10), (250, 2), (350, 4), (50, 0), (12_345, 123), (5_000_000, 20_000) })
        {
            game.d.db["playerInfo"]["money"].SetField("maxPoints", room);
            Assert.Equal(price, game.getCouncilRespectPrice());
        }
        Assert.InRange(game.getCouncilRespectGemReward(), 5, 30);
        Assert.True(game.checkCouncilRespectTime());
        game.incCouncilRespectTime();
        // One millisecond before the 23 hours are over, the tribute is still refused. The next
        // millisecond allows it.
        game.d.serverTime += 23 * 3_600_000 - 1;
        Assert.False(game.checkCouncilRespectTime());
        game.d.serverTime++;
        Assert.True(game.checkCouncilRespectTime());
    }

    [Fact]
    public void The_councils_record_is_replaced_only_by_a_successful_answer_that_contains_a_new_one()
    {
        // The first answer failed, although it carries a council, and the second succeeded without
        // one. Taking over either would lose the respect of 50.
        game.payRespectToCouncilCallback(new BSONObject("""{"request":"failed","councils":{}}"""));
        game.payRespectToCouncilCallback(new BSONObject("""{"request":"success"}"""));
        Assert.Equal(50, game.getCouncilRespect());
        game.payRespectToCouncilCallback(new BSONObject("""{"request":"success","councils":{"current":{"respect":51}}}"""));
        Assert.Equal(51, game.getCouncilRespect());
    }
}
