/*
 * Follows an attack from the player's press to the server's answer and the report, and checks what
 * it costs and brings at each step. The constructor prepares a game with 100 soldiers, several
 * opponents and a Requests object in place of the server connection. An attack leaves an order in
 * playerInfo.orders, game.Answer or Refuse settles it, and checkAttackReports books the loot of
 * finished battles. Tests move the clock by setting d.serverTime, which counts milliseconds. Other
 * tests cover searching for opponents, loot, daily limits and training.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class AttackTests
{
    /// <summary>
    /// The names are in the order in which the fields are sent, because the test compares the
    /// joined keys as one text.
    /// </summary>
    private const string Common = "moneyReduce materialReduce isNationWarTarget honorStage isBroRevenge";
    private const string Estimates = "estimateScrolls1 estimateItems1 estimateScrolls2 estimateItems2 estimateScrolls3 estimateItems3";

    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so no case sees another's game
    /// or requests.
    /// </summary>
    private readonly GameState game = BattleWorld.Game();
    private readonly Requests server = new();

    public AttackTests()
    {
        (game.r, game.lng) = (server, new GameState.Keys());
        // The link goes both ways: the game sends through server, and server needs the game it
        // belongs to.
        server.i = game;
        game.u.ctlBattleUI = new Opponents();
        game.d.db.Arm(1, 100);
        game.d.db["buildings"].SetField("barrackLv", 1);
        // Loot is drawn from this cache, so it's built once the game's data is there. A test that
        // changes the scrolls afterwards has to build it again.
        game.buildScrollItemCacheThread();
        game.playerMatchList = XSONObject.obj;
        game.playerMatchList.AddField("validUntil", game.d.serverTime);
        game.playerMatchList.AddField("rival", game.Opponent(1, 50));
        game.playerMatchList.AddField("bazinga1", game.Opponent(1, 50));
        game.targetPlayer = game.Opponent(1, 50);
        game.targetPlayer.AddField("isBroRevenge", true);
        // These two fields mark a revenge for a brotherhood, and broURID then appears in the
        // request of a target attack.
        game.targetPlayer.AddField("broURID", "report");
        game.generateAIPlayer();
    }

    /// <summary>The battles that wait for the server's answer.</summary>
    private IEnumerable<XSONObject> Ordered => game.d.db["playerInfo"]["orders"].list.Select(static order => order["request"]);

    /// <summary>
    /// Answers the waiting battle with a refusal. The text holds the fields without the outer
    /// braces.
    /// </summary>
    private void Refuse(string reason = "verificationFailed") => game.Answer("normalBattle", $"\"request\":\"failed\",\"failReason\":\"{reason}\"");

    [Theory]
    [InlineData("normal", "rival", "mode attackerID defenderID " + Common + " " + Estimates, "matchBattleCount", "task3")]
    [InlineData("normal", "bazinga1", "mode bazinga defenderRaw attackerID defenderID " + Common + " " + Estimates, "matchBattleCount", "task3")]
    [InlineData("campaign", "ai", "mode attackerID defenderID defenderRaw " + Common + " " + Estimates, "campaignBattleCount", "task4")]
    [InlineData("arena", "rival", "mode attackerID defenderID " + Common + " " + Estimates, "", "task5")]
    [InlineData("target", "rival", "mode attackerID defenderID " + Common + " broURID " + Estimates, "", "task19")]
    [InlineData("broWar", "rival", "mode attackerID defenderID " + Common + " " + Estimates, "broBattleCount", "")]
    [InlineData("worldWar", "rival", "", "", "")] // Armies set out for the world's cities in a different way.
    public void Each_kind_of_attack_sends_what_the_server_needs(string mode, string id, string fields, string counter, string task)
    {
        // With a battle already behind him, the player is no newcomer. A newcomer's first battle
        // is decided at once and would send no order.
        game.d.db["battles"].SetField("battleCount", 1);
        game.addAttackTarget(mode, id);
        // This comes while the first target is still waiting and must not lead to a second order.
        // The repeated check below must not send the first one twice either.
        game.addAttackTarget("normal", "a second press");
        game.checkAttackTargets();
        game.checkAttackTargets();

        // An empty list of fields means that no order is expected. Otherwise there is exactly one,
        // and syncKey comes last.
        Assert.Equal(fields == "" ? [] : [fields + " syncKey"], Ordered.Select(battle => string.Join(" ", battle.keys)));
        Assert.Equal(fields != "", game.d.db.Flag("battles", "matchBattling"));
        Assert.Empty(game.UI.Toasts);
        if (fields != "") game.Answer("normalBattle", $"\"request\":\"success\",\"battleFinale\":{{\"mode\":\"{mode}\",\"stars\":0}}");
        Assert.Empty(Ordered);
        // The message that the army sets out comes with the server's answer and not with the
        // press, as the check for no messages above shows.
        Assert.Equal(fields == "" ? null : "normal ArmySetsOut", game.UI.Toasts.FirstOrDefault());
        if (counter != "") Assert.Equal(1, game["playerInfo." + counter]);
        if (task != "") Assert.Equal(1, game[$"playerInfo.dailyTask.{task}.current"]);
        // This holds for each case, even the one that sent nothing, so the player can go on to
        // another attack.
        Assert.True(game.u.canBattle && !game.attacking);
    }

    /// <summary>Here, the losses and loot of the previous battle aren't counted yet, because its report came late. A report by spies arrives, too.</summary>
    [Fact]
    public void A_battle_under_way_is_never_shown_with_another_battles_report()
    {
        // Not handled and an end in the future: by these two values alone, the report looks like a
        // battle under way.
        var late = $"\"handled\":false,\"validTimestamp\":{game.d.serverTime + 9000}";
        game.d.db["battles"].Set(("battleCount", 1), ("attackReports", new XSONObject($$"""[{"urid":"before","mode":"normal",{{late}}}]""")));
        game.addAttackTarget("normal", "rival");
        game.checkAttackTargets();
        // The order has no answer yet, so there is no report to show, and the older one must not
        // be taken for it.
        Assert.Null(game.getRunningReport());
        game.Answer("normalBattle", $$"""
            "request":"success","battleFinale":{"urid":"now","mode":"normal","stars":1,{{late}}}
            """);
        // Three unhandled reports with the same end now exist, so neither the flag nor the time
        // can tell which one belongs to the battle.
        game.d.db["battles"]["attackReports"].Add(new XSONObject($$"""{"urid":"spies","mode":"spyMarch",{{late}}}"""));
        Assert.Equal("now", game.getRunningReport().Text("urid"));
    }

    [Fact]
    public void A_newcomer_wins_his_first_battle_and_gets_its_loot_only_once()
    {
        game.addAttackTarget("normal", "rival");
        game.checkAttackTargets();
        // The first battle is decided on the device, so nothing waits for the server and no
        // opponent has to be released.
        Assert.Empty(Ordered);
        Assert.Empty(server.Unlocked);

        Assert.Equal((1, 1), (game["playerInfo.matchBattleCount"], game["playerInfo.dailyTask.task3.current"]));
        Assert.False(game.d.db.Flag("battles", "matchBattling"), "The battle is still shown as under way, although it took no time");
        var report = game.getAttackReportByIndex(0);
        Assert.Equal((3, "rival", false), (report.Int("stars"), report.Text("oppID"), report.Flag("handled")));
        // The report is built from a battle against another player's record, and these keys must
        // not get into it.
        foreach (var secret in new[] { "password", "permKey", "memKey", "syncKeys" })
            Assert.DoesNotContain($"\"{secret}\"", report.ToString());

        var money = game["playerInfo.money.curPoints"];
        game.checkAttackReports();
        var richer = game["playerInfo.money.curPoints"];
        Assert.True(richer > money);
        // The losses are booked together with the loot: the army had 100 soldiers, and the report
        // says how many fell.
        Assert.Equal(100 - report.Long("unitsLost", "lightInfantry"), game["units.lightInfantry.own"]);
        // The report is marked as handled by now, so a second check has to change nothing.
        game.checkAttackReports();
        Assert.Equal(richer, game["playerInfo.money.curPoints"]);

        // If the game is killed after storing the loot, but before storing the reports, the report still counts as new at the next start.
        report.SetField("handled", false);
        // The flag alone would let the loot be paid again. The game has to recognize the battle by
        // something it stored with the loot, and then set the flag once more.
        game.checkAttackReports();
        Assert.Equal((richer, true), (game["playerInfo.money.curPoints"], report.Flag("handled")));
    }

    /// <summary>Gems can fill the stores beyond their limit. Loot doesn't take this surplus away, and the report says how much of the loot fit in.</summary>
    [Fact]
    public void A_victory_takes_away_nothing_that_was_bought()
    {
        var player = game.d.db["playerInfo"];
        // Money is far above its limit, so none of the loot fits. Material has space for 10 of the
        // 50.
        player["money"].Set(("curPoints", 5000), ("maxPoints", 1000));
        player["material"].Set(("curPoints", 990), ("maxPoints", 1000));
        var looted = game["playerInfo.dailyResourceControl.materialLoot"];
        game.d.db["battles"]["attackReports"].Add(new XSONObject("""
            {"urid":"won","validTimestamp":0,"handled":false,"mode":"normal","stars":1,"oppLootMoney":300,"oppLootMoneyWithReward":350,"oppLootMaterial":40,"oppLootMaterialWithReward":50}
            """));
        game.checkAttackReports();
        var report = game.getAttackReportByIndex(0);
        Assert.Equal((5000, 1000), (game["playerInfo.money.curPoints"], game["playerInfo.material.curPoints"]));
        // The report is rewritten to what was really added, so 40 and 50 both become 10.
        Assert.Equal((0, 0, 10, 10), (report.Long("oppLootMoney"), report.Long("oppLootMoneyWithReward"), report.Long("oppLootMaterial"), report.Long("oppLootMaterialWithReward")));
        // Money is left out of the text, because its amount is 0 now.
        Assert.Equal("WIN: +10 Material", game.getBattleKind("normal").tellVictory(report));
        Assert.StartsWith("LOST: +10 Material\n", game.getBattleKind("normal").tellDefeat(report));
        // The daily count grows by the full 50, although only 10 fit into the store.
        Assert.Equal(looted + 50, game["playerInfo.dailyResourceControl.materialLoot"]);
    }

    [Fact]
    public void Unknown_scrolls_and_items_dont_keep_the_player_from_getting_the_others()
    {
        // The unknown names come first in both lists, so an early exit at one of them would lose
        // the scroll or item behind it.
        game.d.db["battles"]["attackReports"].Add(new XSONObject("""{"validTimestamp":0,"handled":false,"mode":"","oppLootMoneyWithReward":5,"lootScrolls":["scroll999","scroll20"],"lootItems":["item999","item1"]}"""));
        var (scrolls, items) = (game["scrolls.scroll20.lv1Count"], game["items.item1.count"]);
        game.checkAttackReports();
        Assert.Equal((scrolls + 1, items + 1), (game["scrolls.scroll20.lv1Count"], game["items.item1.count"]));
    }

    [Fact]
    public void A_refused_search_is_paid_back_unless_it_was_a_free_refill_of_the_list()
    {
        // getMatchTS is the price of one search, and this refusal is used for both searches.
        var refused = new BSONObject("""{"request":"failed"}""");
        game.d.db["playerInfo"]["timeSand"].SetField("curPoints", 0);
        game.getPlayerMatch("nobody");
        game.randomMatchCallback(refused);
        // The purse was empty and getPlayerMatch takes nothing itself, so the balance now is
        // exactly the one price that was paid back. An opponent who isn't in the list makes this
        // an ordinary search.
        Assert.Equal((false, game.getMatchTS()), (game.rematching, game["playerInfo.timeSand.curPoints"]));

        // The list is about to expire, so the game asks for a new one although rival is still in
        // it. This search is free, and its refusal must not add a second refund.
        game.playerMatchList.SetField("validUntil", game.d.serverTime + 1);
        game.getPlayerMatch("rival");
        Assert.True(game.rematching);
        game.u.waiting = true;
        game.randomMatchCallback(refused);
        // A free refill runs in the background, so its refusal must not end a wait that belongs to
        // something else.
        Assert.True(game.u.waiting);
        // The balance still holds one price, and the player has moved on to the next opponent in
        // the list.
        Assert.Equal((false, game.getMatchTS(), "bazinga1"), (game.rematching, game["playerInfo.timeSand.curPoints"], game.u.ctlBattleUI.oppID));
    }

    [Theory]
    [InlineData("normal")]
    [InlineData("arena")]
    [InlineData("campaign")]
    public void An_attack_that_the_server_refuses_or_cant_handle_costs_nothing(string mode)
    {
        game.d.db["battles"].SetField("battleCount", 1);
        game.d.db["playerInfo"]["pvpData"].SetField("currentStamina", 50);
        var before = Wealth();
        foreach (var reason in new[] { "verificationFailed", "serviceUnavailable" })
        {
            // Stamina and the price of an arena attack are taken before attack is called. A
            // campaign attack is counted by attack itself.
            if (mode == "normal") game.decAttackStamina();
            if (mode == "arena") game.decArenaAttackCost();
            game.attack(mode, mode == "campaign" ? "ai" : "rival");
            // Makes sure that the attack did cost something, or the comparison below would prove
            // nothing.
            Assert.NotEqual(before, Wealth());
            // The same refusal may arrive twice, and the second one must not pay back again.
            for (var times = 0; times < 2; times++)
            {
                Refuse(reason);
                Assert.Equal((before, false, false), (Wealth(), game.isAttackUnderWay(), game.d.db.Flag("battles", "matchBattling")));
            }
            // The next round attacks rival again, so he is put back into the list.
            game.playerMatchList.AddField("rival", game.Opponent(1, 50));
        }

        // Joins the values that an attack can change into one text, so that a single comparison
        // covers them.
        string Wealth() => string.Join(" ", new[]
        {
            "playerInfo.pvpData.currentStamina", "playerInfo.pvpData.usedStamina", "playerInfo.timeSand.curPoints", "playerInfo.gem",
            "playerInfo.arena.attackTimes", "battles.aiBattleCount", "battles.aiNextAvaiable",
        }.Select(path => game[path]));
    }

    [Fact]
    public void A_refused_revenge_can_be_tried_again()
    {
        game.d.db["battles"].SetField("defenseReports", new XSONObject("""[{"urid":"raid","canRevenge":true}]"""));
        game.getTargetMatchCallback(Row.Of(
            ("request", "success"), ("urid", "raid"), ("targetPlayer", Row.Of(("isPlayerAttackable", true), ("targetUUID", "rival"), ("validUntil", game.d.serverTime + 1000)))));
        // The revenge is used up as soon as the opponent is handed over, before anything is paid
        // or ordered. That's why a refusal has to restore it.
        Assert.False(game.getDefenseReportByURID("raid").Flag("canRevenge"));
        game.getBattleKind("target").pay();
        game.attack("target", "rival");
        Refuse();
        Assert.True(game.getDefenseReportByURID("raid").Flag("canRevenge"));
    }

    /// <summary>
    /// Here, the player ordered the revenge on another device, where the game was killed before the answer came. This device loaded the reports before
    /// the server had fought the battle.
    /// </summary>
    [Fact]
    public void A_revenge_that_another_device_has_ordered_is_used_up_here_too()
    {
        // The attack takes the report's urid from the opponent, and the answer later has to find
        // the report by it.
        game.targetPlayer = game.Opponent(1, 50).With(("urid", "raid"));
        game.getBattleKind("target").pay();
        game.attack("target", "rival");
        // The list is replaced after the order, so it still offers the revenge. The server's
        // success has to turn that off.
        game.d.db["battles"].SetField("defenseReports", new XSONObject("""[{"urid":"raid","canRevenge":true}]"""));
        game.Answer("normalBattle", "\"request\":\"success\",\"battleFinale\":{\"mode\":\"target\",\"stars\":0}");
        Assert.False(game.getDefenseReportByURID("raid").Flag("canRevenge"));
    }

    /// <summary>A refused attack is given back. If that happens a day later, the player already has all his attacks again, and must not get one more.</summary>
    [Fact]
    public void Whoever_comes_back_a_day_later_has_all_attacks_again()
    {
        var all = game.getAICampaignChanceLeft();
        // One attack is left, and the next line uses it.
        game.d.db["battles"].SetField("aiBattleCount", all - 1);
        game.attack("campaign", "ai");
        game.d.serverTime += 25 * 3_600_000;
        // The refusal comes after the day has passed, but before checkAICD renews the attacks. The
        // result has to be exactly the full number, not one more.
        Refuse();
        game.checkAICD();
        Assert.Equal((true, all), (game.isAICampaignAvaiable(), game.getAICampaignChanceLeft()));

        game.checkArenaReset();
        game.decArenaAttackCost();
        game.attack("arena", "rival");
        game.d.serverTime += 25 * 3_600_000;
        // In the arena the order is reversed: the count is already back at 0 when the refusal
        // comes, and it must not drop to -1.
        game.checkArenaReset();
        Refuse();
        Assert.Equal(0, game.getArenaAttacks().Made);
    }

    [Fact]
    public void Refusing_yesterdays_arena_attack_doesnt_make_todays_attacks_cheaper()
    {
        game.decArenaAttackCost();
        game.attack("arena", "rival");
        // The reset is made due without moving the clock, so the refund can't go by the hours
        // passed. It has to notice that the count was reset since the attack.
        game.d.db["playerInfo"]["arena"].SetField("nextReset", 0);
        game.checkArenaReset();
        // This is the price of today's first attack, taken after the reset and before the late
        // refusal.
        var price = game.getArenaAttackCost().Long("cost");
        Refuse();
        Assert.Equal(price, game.getArenaAttackCost().Long("cost"));
    }

    [Fact]
    public void Opponents_who_are_found_too_late_cost_nothing_and_are_released_for_other_players()
    {
        game.d.db["playerInfo"]["timeSand"].SetField("curPoints", 1000);
        game.searchMatch();
        // A second search while the first is running costs nothing, so just one price is missing
        // afterwards.
        game.searchMatch();
        Assert.Equal(1000 - game.getMatchTS(), game["playerInfo.timeSand.curPoints"]);
        // The list expired long ago, as validUntil is far behind the server's time. The opponents
        // can't be used, so the price comes back and both are released. validUntil lies among
        // them, but isn't an opponent and must not be released.
        game.randomMatchCallback(new BSONObject("""{"request":"success","oppPlayers":{"late1":{},"late2":{},"validUntil":5}}"""));
        Assert.Equal(1000, game["playerInfo.timeSand.curPoints"]);
        Assert.Equal(["late1", "late2"], server.Unlocked);
    }

    [Fact]
    public void A_scroll_with_an_unknown_part_is_never_found_as_loot()
    {
        game.d.db["CompoundScrolls"]["compoundScroll1"].SetField("com1", "nobody's scroll");
        // The constructor has already built the cache from intact data, so the changed scroll has
        // no effect until it's built again.
        game.buildScrollItemCacheThread();
        // An unknown part would show up as an empty ID. The check for scroll20 makes sure that the
        // lists weren't simply emptied.
        Assert.All(game.scrollLootCache.Values, ids => Assert.DoesNotContain("", ids));
        Assert.Contains("scroll20", game.scrollLootCache["allCandidates"]);
    }

    [Fact]
    public void A_test_battle_against_a_copy_of_the_players_army_costs_no_soldiers()
    {
        game.d.uuid = "me";
        game.d.db["playerInfo"].SetField("militaryReduce", 50);
        new BtnBattleTest { i = game }.testSelfAttack();
        // The army still has its 100 soldiers, while the battles are counted and their results
        // reported, four of each.
        Assert.Equal((100, 4, 4), (game["units.lightInfantry.own"], game["battles.battleCount"], server.Results));
    }

    /// <summary>
    /// A normal victory brings one scroll and one item for each star, and a campaign adds three: 3
    /// stars give 3 + 3 = 6. The arena and an unknown kind bring none, whatever the stars.
    /// </summary>
    [Theory]
    [InlineData("normal", 1, 1)]
    [InlineData("normal", 3, 3)]
    [InlineData("campaign", 1, 4)]
    [InlineData("campaign", 3, 6)]
    [InlineData("arena", 0, 0)]
    [InlineData("", 4, 0)]
    public void The_kind_of_battle_and_its_stars_decide_how_many_scrolls_and_items_are_found(string mode, int stars, int count) =>
        Assert.Equal((count, count), (game.getScroll(mode, stars).Count, game.getItem(mode, stars).Count));

    [Fact]
    public void A_player_can_attack_the_computer_a_limited_number_of_times_a_day()
    {
        var most = game.getAICampaignChanceLeft();
        for (var battle = 0; battle < most; battle++) game.attack("campaign", "ai");
        Assert.False(game.isAICampaignAvaiable());
        // The clock stood still during the attacks, so the whole day is left.
        Assert.Equal(24 * 3_600_000, game.getAICampaignCountdown());
        game.d.serverTime += 24 * 3_600_000;
        // The attacks come back when checkAICD runs after the countdown, not by the passing of
        // time alone.
        game.checkAICD();
        Assert.Equal((true, most), (game.isAICampaignAvaiable(), game.getAICampaignChanceLeft()));
    }

    [Fact]
    public void The_more_a_player_has_looted_today_the_smaller_his_next_loot_is()
    {
        var day = game.d.db["playerInfo"]["dailyResourceControl"];
        foreach (var (name, value) in new[] { ("moneyLimit", 1000), ("moneySupress", 3000), ("moneySupressRatio", 60), ("moneyMax", 5000), ("moneyMaxRatio", 20) }) day.SetField(name, value);
        // Up to 1000 the loot is whole. From there it falls evenly to 60% at 3000, so 2000 gives
        // 0.8, and then to 20% at 5000, so 4000 gives 0.4.
        foreach (var (looted, left) in new[] { (999, 1f), (2000, 0.8f), (4000, 0.4f), (5000, 0.2f) })
        {
            day.SetField("moneyLoot", looted);
            Assert.Equal(left, game.getMoneyReduce(), 5);
        }
        game.d.serverTime = day.Long("nextRefresh");
        // The order in the tuple matters: getMoneyReduce starts the new day and clears the count,
        // which is read after it.
        Assert.Equal((1f, 0), (game.getMoneyReduce(), game["playerInfo.dailyResourceControl.moneyLoot"]));
    }

    [Fact]
    public void Training_soldiers_costs_their_price_and_is_refused_when_the_camp_is_full()
    {
        // The army fills 100 of these 150 places, so exactly 50 more soldiers fit.
        game.d.db["playerInfo"].SetField("maxPopulation", 150);
        // Population, prices and training times have to be up to date first, because getTrainCost
        // works with them.
        game.updateCurrentPopulation();
        game.updateUnitPrice();
        game.updateUnitTrainTime();
        var (wanted, cost) = (XSONObject.obj, XSONObject.obj);
        wanted.AddField("lightInfantryAmount", 50);
        // The result is written into cost, which train then takes. The second text shows the
        // places needed and the places free.
        game.getTrainCost(wanted, cost, false);
        Assert.Equal(("5,000", "50/50"), (cost.Text("totalResourceCostStr"), cost.Text("totalPopulationCostStr")));
        Assert.True(game.train(cost));
        Assert.Equal((150, 15_000, 150), (game["units.lightInfantry.own"], game["playerInfo.money.curPoints"], game["playerInfo.currentPopulation"]));

        // The same order has to be calculated again after the training, because cost still
        // describes the camp with 50 free places.
        game.getTrainCost(wanted, cost, false);
        Assert.False(game.train(cost));
        Assert.Equal("50/0", cost.Text("totalPopulationCostStr"));
    }

    /// <summary>
    /// Lets the game pick opponents without a screen to draw them on.
    /// </summary>
    private sealed class Opponents : CtlBattleUI
    {
        public override void refreshOppInfo() { }
    }

    /// <summary>
    /// Takes the place of the connection to the server: requests are noted or dropped, and the
    /// tests deliver the answers themselves.
    /// </summary>
    private sealed class Requests : RemoteDatabaseX
    {
        public readonly List<string> Unlocked = [];
        public int Results;

        public override void updateBattleResult(BSONObject par) => Results++;
        public override void getRandomMatch(BSONObject par) { }
        /// <summary>
        /// The parameter is a plain list of IDs, kept in the order in which they were released.
        /// </summary>
        public override void unlockPlayers(BSONObject par) => Unlocked.AddRange(par.list.Select(id => id.str));
        public override void uploadSingularSample(BSONObject par) { }
    }
}
