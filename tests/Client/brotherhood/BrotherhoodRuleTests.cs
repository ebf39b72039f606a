/*
 * Checks the brotherhood's rules on a bare game state, without screens or a server. The
 * constructor's record holds small numbers from which the expected results can be worked out by
 * hand. A test calls a method of the game, then looks at the stored values, at the commands
 * waiting in game.r, or at the toasts. Answer plays the server where a deed is settled only by its
 * reply.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>What a member may do, what it costs, and what the game sends to the server.</summary>
[Collection(ClientTrees.Name)]
public sealed class BrotherhoodRuleTests
{
    /// <summary>
    /// The tests count with these numbers, so a change here moves their results. Three members are
    /// listed: "me" is president, b is an officer and c is neither, and each of them leads the
    /// others in a different value or in none.
    /// </summary>
    private readonly GameState game = new("""
        {"interact":{"ubid":"b1"},
         "playerInfo":{"broCoin":0,"broDonation":0,"dailyTask":{},"maxPopulation":1000,
          "money":{"curPoints":1000,"maxPoints":5000},"material":{"curPoints":0,"maxPoints":9},"timeSand":{"curPoints":0},"civilizationRes":{"curPoints":7}},
         "gameSettings":{"broControl":{"borrowRatio":20,"moneyMulti":1,"materialMulti":1,"civResMulti":20,"timeSandMulti":5,"scrollMulti":100,"itemMulti":10,"donationPerCoin":100},"shopControl":{"brotherhood":{"sword":{"price":4}}}},
         "scrolls":{"scroll18":{"lv1Count":2}},"compoundScrolls":{},"items":{"item1":{"count":5}},
         "units":{"broArmy":{}},
         "Units":{"Archer":{"unitType":"lightInfantry","unitPhase":1,"population":1,"atk":10,"health":20},"Crossbowman":{"unitType":"lightInfantry","unitPhase":2,"population":1,"atk":5,"health":10}},
         "brotherhood":{"ubid":"b1","lv":2,"totalContribution":250,"money":12500,"material":100,"timeSand":1250,"civilizationRes":0,"barrackLv":1,
          "BrotherhoodLv":{"lv1":{"totalContribution":0},"lv2":{"totalContribution":200},"lv3":{"totalContribution":400}},
          "Barrack":{"lv1":{"maxPopulation":100},"lv2":{"buildMaterial":100,"buildTime":50,"unlockBrotherhoodLv":2,"maxPopulation":400,"unlockUnit":"Crossbowman"}},
          "Units":{"Archer":{"unitType":"lightInfantry","unitPhase":1},"Crossbowman":{"unitType":"lightInfantry","unitPhase":2}},
          "barrack":{"currentLv":1,"maxPopulation":100,"currentPopulation":20},
          "memberBuff":{"1":{"curLv":0,"maxLv":1,"factor":200,"resType":0,"unlockLv":1}},
          "members":{
           "me":{"memberID":"me","memberName":"anna","president":1,"officer":1,"contribution":1,"gloryMedals":1,"warPoints":1,"chanceLeft":1},
           "b":{"memberID":"b","memberName":"bo","president":0,"officer":1,"contribution":5,"gloryMedals":9,"warPoints":3,"chanceLeft":0},
           "c":{"memberID":"c","memberName":"cy","president":0,"officer":0,"contribution":8,"gloryMedals":3,"warPoints":2,"chanceLeft":0}},
          "units":{
           "lightInfantry":{"own":20,"unitPhase":1,"price":10,"trainTime":3,"atk":10,"health":20},"heavyInfantry":{"own":0,"unitPhase":0,"price":0,"trainTime":0,"atk":0,"health":0},
           "cavalry":{"own":0,"unitPhase":0,"price":0,"trainTime":0,"atk":0,"health":0},"longRange":{"own":0,"unitPhase":0,"price":0,"trainTime":0,"atk":0,"health":0},
           "airForce":{"own":0,"unitPhase":0,"price":0,"trainTime":0,"atk":0,"health":0},"navy":{"own":0,"unitPhase":0,"price":0,"trainTime":0,"atk":0,"health":0}}}}
        """);

    public BrotherhoodRuleTests()
    {
        game.d.uuid = "me";
        // Must be replaced before a test runs, because deeds such as gifts also count for daily
        // tasks and missions, which would otherwise be uploaded.
        game.sync = new Quiet();
        game.miss = new Mission { i = game, u = game.u };
    }

    /// <summary>Uploads nothing of what these tests change.</summary>
    private sealed class Quiet : Sync
    {
        public override void setDailyTaskData() { }
        public override void setMission() { }
        public override void hurry() { }
    }

    private XSONObject Own => game.d.db["brotherhood"];

    /// <summary>Members are found by their own name, or by the key under which the record lists them.</summary>
    [Theory]
    [InlineData("members", "bo", "b")]
    [InlineData("members", "c", "c")]
    [InlineData("members", "nobody", "")]
    [InlineData("applicants", "dan", "dan")]
    public void The_ministry_finds_members_and_applicants_by_name(string list, string name, string id)
    {
        // Dan's application holds no name, so he can be found by his key alone.
        Own.SetField("applicants", new XSONObject("""{"dan":{"status":0}}"""));
        game.d.username = "anna";
        var ministry = new ForeignMinistry { i = game };
        if (list == "members") ministry.kickMember(name);
        else ministry.acceptMember(name);
        // An unknown name must send nothing at all, which the test data writes as an empty id.
        Assert.Equal(id, game.r.cmds.Count == 0 ? "" : game.r.paramas[0][list == "members" ? "memberID" : "applicantID"].str);
        // Here the record lists the player under his user name instead of his id, and the ministry
        // must still find his ranks.
        Own.SetField("members", new XSONObject("""{"anna":{"president":1,"officer":0}}"""));
        Assert.Equal((true, false), (ministry.checkPresident(), ministry.checkOfficer()));
    }

    [Fact]
    public void The_level_bar_fills_up_and_the_president_heads_each_list_of_members()
    {
        Assert.True(game.isPlayerInBrotherhood() && game.isPresident() && game.isOfficer() && game.isOfficer("b") && !game.isPresident("b") && !game.isOfficer("nobody"));
        // The daily tasks start out empty, so the game itself has noted the membership by now.
        Assert.Equal(1, game["playerInfo.dailyTask.task8.current"]);
        // The president comes first although he has given least. Then c with a contribution of 8
        // stands before b with 5. The other list, checked next, puts b before c.
        Assert.Equal(["me", "c", "b"], game.getBrotherhoodMemberList().Select(member => member.Text("memberID")));
        Assert.Equal(["me", "b", "c"], game.getProBrotherhoodMemberList().Select(member => member.Text("memberID")));
        // Ranks start at 1, and -1 stands for somebody who isn't a member.
        Assert.Equal((1, 2, -1), (game.getBroMemberHonorRank("me"), game.getBroMemberHonorRank("b"), game.getBroMemberHonorRank("x")));
        // Level 2 begins at 200 and level 3 at 400, so 250 gives (250 - 200) / (400 - 200) = 0.25.
        // A level missing from the table counts as the top, and its bar is full.
        Assert.Equal(0.25f, game.getBrotherhoodLvProcess());
        Own.SetField("lv", 100);
        Assert.Equal(1, game.getBrotherhoodLvProcess());
    }

    /// <summary>When a player has just joined, his game knows of his membership a moment before it gets the brotherhood's record.</summary>
    [Theory]
    [InlineData("b1")]
    [InlineData("")]
    public void Without_the_brotherhoods_record_all_values_are_empty(string ubid)
    {
        game.d.db["interact"].SetField("ubid", ubid);
        // An empty text stands where the record would be, so each method has to cope with
        // something that has no fields.
        game.d.db.SetField("brotherhood", XSONObject.CreateStringObject(""));
        Assert.Equal((0, 0, 0, 0L, 0, -1), (game.getBroMemberCount(), game.getBrotherhoodLv(), game.getBroBarrackLv(), game.getBrotherhoodMoney(), game.getBroUnitOwnedByType("navy"), game.getBroMemberHonorRank("me")));
        Assert.Equal(("", "", 0f), (game.getOppBroUBID(), game.UI.getBrotherhoodName(), game.getBrotherhoodLvProcess()));
        Assert.False(game.isPresident() || game.isOfficer() || game.isBrotherhoodInWar() || game.checkBroWarChance() || game.broUpgradeBuff("1"));
        Assert.Empty(game.getOppBrotherhoodMemberList());
        // Without a record there is no barrack to upgrade, and no command may go to the server
        // either.
        game.upgradeBroBarrack();
        Assert.Empty(game.r.cmds);
    }

    [Fact]
    public void The_president_can_spend_all_that_the_brotherhood_has_but_no_more()
    {
        // The barrack holds 100 and 20 live there, so 80 places are free. With 81 soldiers the
        // training is refused, and nothing may be paid.
        var (wanted, cost) = (XSONObject.obj.With(("lightInfantryAmount", 81)), XSONObject.obj);
        game.getBroTrainCost(wanted, cost);
        Assert.False(game.broTrain(cost));
        wanted.SetField("lightInfantryAmount", 80);
        game.getBroTrainCost(wanted, cost);
        Assert.Equal("80/80", cost.Text("totalPopulationCostStr"));
        Assert.True(game.broTrain(cost));
        // 80 soldiers at 10 money and 3 time sand each cost 800 and 240: 12,500 - 800 = 11,700 and
        // 1250 - 240 = 1010. The population rises from 20 to 100.
        game.Holds("brotherhood.money=11700 brotherhood.timeSand=1010 brotherhood.barrack.currentPopulation=100 brotherhood.units.lightInfantry.own=100");

        // One coin short is refused, the exact price is enough. The second purchase fails because
        // nothing is left, and the buff has also reached its highest level, 1.
        Own.Set(("timeSand", 1250), ("money", 12_499));
        Assert.False(game.broUpgradeBuff("1"));
        Own.SetField("money", 12_500);
        Assert.True(game.broUpgradeBuff("1"));
        Assert.False(game.broUpgradeBuff("1"));
        game.Holds("brotherhood.money=0 brotherhood.timeSand=0 brotherhood.memberBuff.1.curLv=1");

        Own.SetField("timeSand", 50);
        Own["units"]["lightInfantry"].SetField("star", 5);
        // The first call uses up the 100 material and 50 time sand that level 2 costs. The second
        // finds neither these nor a level 3, so the list below holds a single barrack command. The
        // new unit phase starts again with one star.
        game.upgradeBroBarrack();
        game.upgradeBroBarrack();
        game.Holds("brotherhood.units.lightInfantry.star=1 brotherhood.material=0 brotherhood.barrackLv=2 brotherhood.barrack.maxPopulation=400 brotherhood.units.lightInfantry.unitPhase=2 brotherhood.units.lightInfantry.atk=15 brotherhood.units.lightInfantry.price=26");
        // More soldiers than places leave 400 - 405 = -5. Training is then refused even for an
        // empty order, whose missing amounts count as 0.
        Own["barrack"].SetField("currentPopulation", 405);
        game.getBroTrainCost(XSONObject.obj, cost);
        Assert.Equal(("0/-5", false), (cost.Text("totalPopulationCostStr"), game.broTrain(cost)));
        // The refused attempts have left no trace here, so the server is asked once for each deed
        // that was allowed.
        Assert.Equal(["brotherhoodTrain", "brotherhoodUpgradeBuff", "brotherhoodBarrackUpgrade"], game.r.cmds);
        Assert.Equal("""{"resType":"money","resNeeded":12500,"timeSandNeeded":1250,"buffIndex":"1"}""", game.r.paramas[1].ToString());
    }

    /// <summary>
    /// The coins that a player earns with a gift are shown at once, but he can't spend them until the server has accepted the gift. Only then does
    /// the gift count for quests and the daily task.
    /// </summary>
    [Fact]
    public void A_gift_never_exceeds_what_the_player_has_and_is_returned_if_the_server_refuses_it()
    {
        const string Before = "playerInfo.money.curPoints=1000 items.item1.count=5 playerInfo.broCoin=0 playerInfo.broDonation=0";
        // The refusal comes first. The loop then checks the starting values again, which proves
        // that everything was given back before the second gift is made.
        foreach (var answer in new[] { "\"request\":\"failed\",\"failReason\":\"verificationFailed\"", "\"request\":\"success\"" })
        {
            game.Holds(Before);
            game.donateToBrotherhood(new XSONObject("""{"resource":{"money":350,"material":10,"timeSand":0,"civilizationRes":-3},"scroll":{"scroll18":3},"compoundScroll":{},"item":{"item1":4}}"""));
            // Material can't be given because there is none, and a negative amount counts as 0.
            // Three scrolls are wanted but two exist, so they are left out altogether. 350 money
            // and 4 items worth 10 each make 390, and at 100 for a coin that rounds to 4 coins.
            game.Holds("playerInfo.money.curPoints=650 playerInfo.material.curPoints=0 playerInfo.civilizationRes.curPoints=7 scrolls.scroll18.lv1Count=2 items.item1.count=1 playerInfo.broCoin=4 playerInfo.broDonation=0");
            // The sword costs 4 coins and 4 are shown, but they aren't confirmed yet.
            Assert.False(new ShopTerms(game, "brotherhood", "sword").canPay);
            var request = Assert.Single(game.d.db["playerInfo"]["orders"].list)["request"];
            Assert.Equal("""{"money":350,"material":0,"timeSand":0,"civilizationRes":0}{}{"item1":4}""", $"{request["resource"]}{request["scroll"]}{request["item"]}");
            // The inner call runs first, and its result makes the outer one repeat the same
            // answer. An answer that arrives twice must neither return a gift twice nor count it
            // twice, and it shows a single toast.
            game.Answer("donateToBrotherhood", answer, again: game.Answer("donateToBrotherhood", answer));
        }
        game.Holds("playerInfo.money.curPoints=650 items.item1.count=1 playerInfo.broCoin=4 playerInfo.broDonation=1 playerInfo.dailyTask.task9.current=4");
        Assert.Equal(["red BroDonationRefused", "green BroDonationNotice"], game.UI.Toasts);
        Assert.True(new ShopTerms(game, "brotherhood", "sword").canPay);
    }

    /// <summary>Sometimes the server accepts a gift only after the council's mission has ended, or even during the next one.</summary>
    [Theory, InlineData(900, 1100, 3), InlineData(1100, 1200, 0), InlineData(900, 2100, 0)]
    public void A_gift_counts_only_for_the_mission_during_which_the_player_gave_it(long given, long answered, int points)
    {
        // One point for each full 100 money, so a gift of 350 brings 3 points.
        game.d.db["gameSettings"].SetField("missionControl", new XSONObject("""{"donate":{"money":100}}"""));
        game.d.db["playerInfo"].SetField("nation", "FR");
        game.d.db.SetField("missions", XSONObject.obj);
        Council(run: 1, start: 0);
        game.d.serverTime = given;
        game.donateToBrotherhood(new XSONObject("""{"resource":{"money":350},"scroll":{},"compoundScroll":{},"item":{}}"""));
        game.d.serverTime = answered;
        // The first mission runs from 0 to 1000. Only the answer at 2100 falls into a new run, and
        // the gift made at 900 must not count for that one.
        if (answered > 2000) Council(run: 2, start: 2000);
        game.Answer("donateToBrotherhood", "\"request\":\"success\"");
        Assert.Equal(points, game.getMissionPoints(4));

        // Sets up the council with a mission of 1000 time units. The run's number tells it apart
        // from the one before, although both belong to the same policy.
        void Council(int run, long start) => game.d.db.SetField("councils", XSONObject.obj.With(("current", XSONObject.obj.With(("policies", XSONObject.obj.With(
            ("policy4", XSONObject.obj.With(("status", 1), ("funcNum", run), ("funcStart", start), ("funcEnd", start + 1000)))))))));
    }

    [Fact]
    public void A_loan_that_the_server_refuses_brings_no_soldiers()
    {
        game.borrowBroUnits("lightInfantry", 5, 5);
        game.borrowBroUnits("lightInfantry", 3, 3);
        // The answers are given in the order of the requests, so the loan of 5 is granted and the
        // one of 3 refused.
        game.Answer("brotherhoodBorrowUnits", "\"request\":\"success\"");
        const string Refusal = "\"request\":\"failed\",\"failReason\":\"verificationFailed\"";
        game.Answer("brotherhoodBorrowUnits", Refusal, again: game.Answer("brotherhoodBorrowUnits", Refusal));
        // Five soldiers and one deed for the daily task remain. The repeated refusal takes nothing
        // away from the granted loan.
        game.Holds("units.broArmy.own=5 playerInfo.dailyTask.task10.current=1");
        Assert.Equal(["green BroBorowed", "red BorrowLate"], game.UI.Toasts);
    }

    [Fact]
    public void A_search_for_an_opponent_ends_at_once_if_the_list_is_empty()
    {
        // The list is still valid but names no opponent, so there is no reason to ask the server
        // for another. The search must end the waiting itself, since no answer will come to do it.
        game.broMatchList = XSONObject.obj.With(("validUntil", game.d.serverTime + 1000));
        game.u.waiting = true;
        game.getBroMemberMatch("");
        Assert.Equal((false, 0), (game.u.waiting, game.r.cmds.Count));
    }

    /// <summary>
    /// The game ignores the brotherhood's record from the server while one of the player's commands is unanswered, and after he has left the brotherhood.
    /// </summary>
    [Fact]
    public void A_late_record_undoes_none_of_the_players_changes()
    {
        // This record belongs to another brotherhood, so it is ignored even though no command is
        // waiting.
        game.replaceBroData(new XSONObject("""{"ubid":"b2","money":1}"""));
        foreach (var deed in (Action[])[() => game.r.brotherhoodAnnounce(Row.Of(("announcement", "hi"))), () => game.r.donateCivToCouncil(Row.Of(("count", 1)))])
        {
            deed();
            game.replaceBroData(new XSONObject("""{"ubid":"b1","money":1}"""));
            game.Holds("brotherhood.money=12500");
            // Clearing the commands takes the place of the server's answer, so that the next deed
            // is tested alone.
            game.r.cmds.Clear();
        }
        game.replaceBroData(new XSONObject("""{"ubid":"b1","money":1,"Barrack":{}}"""));
        // Now the record is taken over, but its empty table of barrack levels doesn't wipe out the
        // one the game has.
        game.Holds("brotherhood.money=1 brotherhood.Barrack.lv2.maxPopulation=400");

        game.leaveBrotherhood();
        game.replaceBroData(new XSONObject("""{"ubid":"b1","money":1}"""));
        Assert.Equal(("", ""), (game.getUBID(), game.d.db["brotherhood"].str));
    }

    [Fact]
    public void A_player_pays_only_for_a_brotherhood_that_was_really_founded()
    {
        // The founding costs 5 and the player has 8, so he keeps 8 after each failure and has 3
        // after the success.
        game.d.db["gameSettings"].SetField("brotherhoodPirce", 5);
        game.d.db["playerInfo"]["material"].SetField("curPoints", 8);
        foreach (var (answer, left, ubid) in new[]
        {
            ("\"request\":\"failed\",\"failReason\":\"usernameTaken\"", 8, "b1"), ("\"request\":\"failed\",\"failReason\":\"serviceUnavailable\"", 8, "b1"),
            ("\"request\":\"success\",\"brotherhoodData\":{\"ubid\":\"b9\",\"members\":{}}", 3, "b9"),
        })
        {
            game.createBrotherhood("Oak", "bro1", "FR", "");
            // The second call, made while the first is unanswered, must not place another order,
            // or he could pay twice.
            game.createBrotherhood("Oak", "bro1", "FR", "");
            Assert.Single(game.d.db["playerInfo"]["orders"].list);
            game.Answer("brotherhoodCreate", answer);
            Assert.Equal((left, ubid), (game["playerInfo.material.curPoints"], game.getUBID()));
        }
        Assert.Equal(["red BroNameTaken", "red serviceUnavailable", "green BroCreated"], game.UI.Toasts);

        // checkBrotherhoodCreateResult is for callers that have sent the request on their own. It deducts the price as soon as the brotherhood has been founded.
        game.d.db["playerInfo"]["material"].SetField("curPoints", 9);
        // The check starts before there is a result, and must wait for it. The steps below give it
        // time to find the result and take the price: 9 - 5 = 4.
        game.Run(game.checkBrotherhoodCreateResult());
        game.r.broCreaetResult = new BSONObject("""{"request":"success","brotherhoodData":{"ubid":"b7","members":{}}}""");
        for (var step = 0; step < 3; step++) game.Stage.Advance(0.1);
        Assert.Equal((4, "b7"), (game["playerInfo.material.curPoints"], game.getUBID()));
    }
}
