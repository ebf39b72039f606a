/*
 * Plays battles through the game's own screens and checks what each one costs, what it brings and
 * when it is refused. Most tests take a client that is already in its city, write the starting
 * situation straight into its rows, open a screen with setPopupUI and let Advance run the game
 * before they click or read. Until is for results that take longer, such as an answer from the
 * server. Values to be compared, such as stamina, time sand or the opponent's ID, are read before
 * the click that may change them. One test needs no screen and calls the game's methods directly.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// xUnit runs the tests of one collection one after another, so this class never runs at the same
/// time as another class with the same collection name.
/// </summary>
[Collection(ClientTrees.Name)]
public class FirstBattleTests
{
    /// <summary>
    /// Clicks through the game's main path, from the first soldiers to the report of a won battle. This test has a server of its own. On the shared
    /// one, the newcomer could meet players to whom other tests have given strong armies.
    /// </summary>
    [Fact]
    public void A_newcomer_wins_a_battle_with_his_first_soldiers_and_can_read_its_report()
    {
        // Locals declared with using are disposed in reverse order, so the client is gone before
        // the server that it talks to.
        using var server = new TestServer();
        using var client = new TestClient(server: server);
        client.PlayAsGuest();
        var (game, db) = (client.Game, client.Game.d.db);
        client.Until(() => game.itemCacheBuilt, 10);
        // Without barracks and soldiers, the button must not open the battle entrance. The same
        // click is repeated after the training and then has to work.
        client.Click("mainUI/battleButtonInner");
        Assert.False(client.Shows("battleEntranceUI"));

        // The barracks and the room for 50 people are written straight into the rows, which spares
        // the test the building. Prices and training times are then worked out again before the
        // training screen opens.
        db.Arm(1, 0)["buildings"].SetField("barrackLv", 1);
        db["playerInfo"].SetField("maxPopulation", 50);
        game.updateUnitPrice();
        game.updateUnitTrainTime();
        client.UI.setPopupUI(client.UI.barrackTrainUI, "");
        client.Advance(0.1);
        client.Click("barrackTrainUI/btnTrain");
        // The slider at 1 asks for as many soldiers as fit. With a maxPopulation of 50, that is 50
        // soldiers, a population of 50, and a training screen that closes by itself.
        client.Find("barrackTrainUI/lightInfantryRow/sliderItem").Get<Slider>().Value = 1;
        client.Advance(0.1);
        client.Click("barrackTrainUI/btnTrain");
        Assert.Equal((50, 50, false), (db.Int("units", "lightInfantry", "own"), db.Int("playerInfo", "currentPopulation"), client.Shows("barrackTrainUI")));

        client.Click("mainUI/battleButtonInner");
        client.Click("battleEntranceUI/matchTile");
        client.Until(() => client.Shows("battleUI/tsAttackButton"), 30);
        // The second search has to cost time sand and bring somebody else, so both the sand and
        // the first opponent's ID are kept from before the click.
        var sand = db.Long("playerInfo", "timeSand", "curPoints");
        var first = client.UI.ctlBattleUI.oppID;
        client.Click("battleUI/tsMatchButton");
        client.Until(() => client.Shows("battleUI/matchedUI"), 30);
        Assert.NotEqual(first, client.UI.ctlBattleUI.oppID);
        Assert.True(db.Long("playerInfo", "timeSand", "curPoints") < sand);

        var money = db.Long("playerInfo", "money", "curPoints");
        Assert.False(client.Shows("battleUI/oppPlayerETANr"), "The first battle takes no time, so no time should be shown");
        client.Click("battleUI/tsAttackButton");
        // A report can be in the list before its results are booked on the device. Only the flag
        // "handled" tells that money, losses and stamina can be checked.
        client.Until(() => game.getAllAttackReports().Count == 1 && game.getAttackReportByIndex(0).Flag("handled"), 30);
        Assert.True(db.Long("playerInfo", "money", "curPoints") > money);
        Assert.InRange(db.Int("units", "lightInfantry", "own"), 1, 50);
        // The number is exact, so a battle that is charged twice fails here.
        Assert.Equal(98, db.Int("playerInfo", "pvpData", "currentStamina"));
        // Enough enemies have fallen for three stars.
        var report = game.getAttackReportByIndex(0);
        // The cast keeps the fraction. If 80 of 100 points of war value have fallen, this gives
        // 0.8, while a division of whole numbers would give 0.
        Assert.InRange((double)report.Long("defenderWarValue") / report.Long("defenderTotalValue"), 0.7, 1);

        client.Click("mainUI/btnMsg/(Button)");
        // The test's clock runs ahead of the server's. When the client corrects its time, the end of the battle may be in the future again. The report then
        // stays hidden until the battle is over.
        client.Until(() => client.Shows("messageUI/attackReportList/infoButton"), 60);
        client.Click("messageUI/attackReportList/infoButton");
        Assert.True(client.Shows("attackReportUI/won3"));
        client.Click("attackReportUI/closeButton");
        client.Click("messageUI/closeButton");
        client.Until(() => !client.UI.isMatchBattling(), 60);
        client.Click("mainUI/battleButtonInner");
        Assert.True(client.Shows("battleEntranceUI"));

        // After the next log-in, the device has the server's copy of the report.
        client.Beat();
        // The client logs in again while it keeps running. The test must first see initFinished
        // drop: otherwise, the second wait could end at once on the value from the old log-in.
        game.needReLogin = true;
        client.Until(() => !client.UI.initFinished, 30);
        client.Until(() => client.UI.initFinished, 60);
        // The urid shows that it is the same battle. The flag must have survived as well, or the
        // client would take the report for one that it still has to book.
        Assert.Equal((report.Text("urid"), true), (game.getAttackReportByIndex(0)?.Text("urid"), game.getAttackReportByIndex(0).Flag("handled")));
    }

    [Fact]
    public void A_player_who_finds_no_opponent_gets_his_time_sand_back_and_can_search_again()
    {
        using var client = TestClient.InCity();
        client.Game.MeetOpponents();
        client.UI.setPopupUI(client.UI.battleUI, "");
        // This makes the search come back without an opponent. It has to be set before the click
        // that starts the search.
        client.UI.ctlBattleUI.emptyTest = true;
        client.Advance(0.1);
        var sand = client.Game.d.db.Long("playerInfo", "timeSand", "curPoints");
        client.Click("battleUI/tsMatchButton");
        client.Until(() => client.Shows("battleUI/searchButton"), 30);
        // More sand than before is accepted too, so sand that the player gains during the wait
        // doesn't fail the test.
        Assert.True(client.Game.d.db.Long("playerInfo", "timeSand", "curPoints") >= sand);

        // With opponents available again, the failed search must not have left anything behind
        // that blocks the next one.
        client.UI.ctlBattleUI.emptyTest = false;
        client.Click("battleUI/searchButton");
        client.Until(() => client.Shows("battleUI/tsAttackButton"), 30);
    }

    [Fact]
    public void Players_without_a_brotherhood_can_join_one_from_the_list_of_battles()
    {
        using var client = TestClient.InCity();
        client.Game.d.db["buildings"].Set(("palaceLv", 5), ("foreignMinistryNr", 0));
        // Here, the guide's first task is done, so a press on the guide's banner would buy a building at once.
        // The join button must not do that: it only shows the foreign ministry in the shop.
        client.Game.d.db["tasks"]["task1"].SetField("done", 1);
        client.Game.d.db["playerInfo"]["material"].SetField("curPoints", 100_000_000);
        // A ministry that already stands is put at level 0, so it doesn't count as built and the
        // first press has to lead to the shop.
        if (client.Game.bestBuilding("ForeignMinistry") is { } standing) standing.SetField("lv", 0);
        Join();
        Assert.True(client.Shows("shopBuildingUI/ForeignMinistry"));
        // With a ministry of level 1 in the rows, the same button must now lead to the screen for
        // joining or founding a brotherhood.
        client.Game.d.db["buildings"].AddField("ministry", Row.Of(("type", "ForeignMinistry"), ("lv", 1)).ToXSONObject());
        Join();
        Assert.True(client.Shows("broInitUI"));

        void Join()
        {
            // A press on the button leads to another screen, so the entrance is opened afresh for
            // each try.
            client.UI.setPopupUI(client.UI.battleEntranceUI, "");
            client.Advance(0.1);
            client.Click("battleEntranceUI/broWarJoin");
            client.Advance(0.1);
        }
    }

    [Fact]
    public void Each_search_for_a_historical_battle_offers_a_different_one()
    {
        using var client = TestClient.InCity();
        client.Game.MeetOpponents();
        client.Game.getCampaignMatch();
        // Each press compares only the names just before and just after it. A battle may come back
        // later in the twelve presses, but never twice in a row.
        for (var press = 0; press < 12; press++)
        {
            client.Advance(0.1);
            var shown = client.Text("battleUI/campaignName");
            client.Click("battleUI/normalMatchButton");
            client.Advance(0.1);
            Assert.NotEqual(shown, client.Text("battleUI/campaignName"));
        }
    }

    /// <summary>After the player has won all the battles that his barracks offer, the same ones come again.</summary>
    [Fact]
    public void Historical_battles_that_the_player_hasnt_won_yet_come_first()
    {
        var game = BattleWorld.Game();
        game.d.db["buildings"].SetField("barrackLv", 2);
        // Add returns false for an ID that is already in the set, so the check in the loop fails
        // as soon as a battle is offered a second time.
        var won = new HashSet<string>();
        for (var battle = 0; battle < 3; battle++)
        {
            // Clearing the ID makes generateAIPlayer choose a battle anew instead of keeping the
            // current one.
            game.campaignBattleID = null;
            game.generateAIPlayer();
            Assert.Equal((true, 0, false), (won.Add(game.campaignBattleID), game.getCampaignStars(), game.hasWonCampaigns));
            // The win is booked by handing over a reply as if the server had sent it, with 2 stars
            // for the battle on offer. That is what keeps this battle from being chosen in the
            // next round.
            game.getBattleKind("campaign").takeReply(XSONObject.obj.With(("battleID", game.campaignBattleID), ("stars", 2)), null);
        }
        // Barracks of level 2 offer three battles. hasWonCampaigns must stay false in all three
        // rounds, where zero, one and two battles are won, and turn true only after the third win.
        Assert.Equal((2, true), (game.getCampaignStars(), game.hasWonCampaigns));
        game.generateAIPlayer();
        Assert.Contains(game.campaignBattleID, won);
    }

    [Fact]
    public void A_second_attack_is_refused_before_it_costs_anything()
    {
        using var client = TestClient.InCity();
        client.Game.MeetOpponents();
        // Older requests must be gone first. Then enableRUpdate is switched off, so the first
        // attack is still unanswered when the second one is tried.
        client.Until(() => client.Game.r.cmds.Count == 0, 60);
        client.Game.enableRUpdate = false;
        var before = client.Game.getAICampaignChanceLeft();
        for (var press = 0; press < 2; press++)
        {
            client.Game.getCampaignMatch();
            client.Advance(0.1);
            // The first attack is started by key and the second by button, so the refusal is
            // tested across both ways of attacking.
            if (press == 0) client.Press(Key.Enter);
            else client.Click("battleUI/normalAttackButton");
            client.Advance(0.1);
        }
        Assert.Equal(before - 1, client.Game.getAICampaignChanceLeft());
        // Assert.Single fails unless there is exactly one order, and returns it for the check of
        // its command. Together with the single chance used, this shows that the second press left
        // no trace.
        Assert.Equal("normalBattle", Assert.Single(client.Game.d.db["playerInfo"]["orders"].list).Text("command"));
        Assert.True(client.Shows("battleUI"));
    }

    /// <summary>A player who has lost his whole army, or sent it away, can still use his daily battles and his revenge when he has soldiers again.</summary>
    [Fact]
    public void Without_soldiers_nothing_is_spent_on_a_battle()
    {
        using var client = TestClient.InCity();
        var game = client.Game;
        game.FightBattles();
        // The battles from the line above have to be over and their requests answered. Otherwise,
        // a late result could change the soldiers after they are set to 0.
        client.Until(() => !client.UI.isMatchBattling() && game.r.cmds.Count == 0, 60);
        foreach (var type in Names.Units) game.d.db["units"][type].SetField("own", 0);
        var left = game.getAICampaignChanceLeft();
        game.getCampaignMatch();
        client.Advance(0.1);
        Assert.Equal("Train some soldiers first.", client.Text("battleUI/armyReason/words"));
        client.Click("battleUI/normalAttackButton");
        client.Advance(0.1);
        // The press leaves the number of chances, the open screen and canBattle as they were, so
        // the player can attack as soon as he has soldiers.
        Assert.Equal((left, true, true), (game.getAICampaignChanceLeft(), client.Shows("battleUI"), client.UI.canBattle));

        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(0.1);
        client.Click("messageUI/defenseTab");
        client.Click("messageUI/defenseReportList/revengeButton");
        // The refusal happens on the device: nothing is being waited for, and the right to revenge
        // is still there.
        Assert.Equal((false, true), (client.UI.waiting, game.getAllDefenseReports()[1].Flag("canRevenge")));
        client.Until(() => client.UI.toastMsg.currentToast == "Train some soldiers first.", 10);
        // The player still has no soldiers at home, but now 300 cavalry belong to an army
        // elsewhere. The same press must give the other reason, since training isn't what he
        // needs.
        game.ownArmies = new XSONObject("""{"rome":{"cavalry":{"own":300} } }""");
        client.Click("messageUI/defenseReportList/revengeButton");
        client.Until(() => client.UI.toastMsg.currentToast == "All your soldiers are away", 10);
    }

    [Fact]
    public void A_paid_search_shows_a_new_opponent_even_after_the_stamina_chest_was_opened()
    {
        using var client = TestClient.InCity();
        client.Until(() => client.Game.itemCacheBuilt, 10);
        // The lock keeps other code that takes Database.gate from seeing the rows half changed.
        lock (Database.gate) client.Game.d.db.Arm(4, 150);
        client.UI.setPopupUI(client.UI.battleEntranceUI, "");
        client.Advance(0.1);
        client.Click("battleEntranceUI/matchTile");
        client.Until(() => client.Shows("battleUI/matchedUI"), 30);
        var first = client.UI.ctlBattleUI.oppID;
        // Enough stamina counts as used for the chest to be claimed. Claiming it closes the battle
        // screen while the first opponent is still on offer, which is the situation that this test
        // is about.
        client.Game.d.db["playerInfo"]["pvpData"].SetField("usedStamina", 1000);
        client.Game.claimPvPRewards();
        client.Advance(0.1);
        Assert.False(client.Shows("battleUI"));
        // The reward screen is put away by hand, so it doesn't lie over the next clicks.
        client.Find("rewardUI").Active = false;

        client.UI.setPopupUI(client.UI.battleEntranceUI, "");
        client.Advance(0.1);
        client.Click("battleEntranceUI/matchTile");
        client.Until(() => client.Shows("battleUI/matchedUI"), 30);
        // The second search must not simply show the opponent from before the chest again.
        Assert.NotEqual(first, client.UI.ctlBattleUI.oppID);
    }

    [Fact]
    public void Waiting_for_an_answer_ends_by_itself_if_none_comes()
    {
        using var client = TestClient.InCity();
        // Without heartbeats and with an empty queue, no answer can arrive and end the waiting.
        // Only the time limit is left to do it.
        client.Game.enableHeartbeat = false;
        client.Until(() => client.Game.r.cmds.Count == 0, 60);
        client.UI.waiting = true;
        // The two steps stop one second before the limit and one second after it, so a limit that
        // is too short fails as well as one that is too long.
        client.Advance(client.UI.maxWaitTime - 1);
        Assert.True(client.UI.waiting);
        client.Advance(2);
        Assert.False(client.UI.waiting);
    }

    /// <param name="left">The percentage of further loot that the player keeps. It is below 100 if he has already looted a lot that day.</param>
    [Theory]
    [InlineData("", 100, "What you can win")]
    [InlineData("money", 100, "<color=#A12727>No room for more: Gold</color>")]
    [InlineData("money material", 100, "<color=#A12727>No room for more: Gold, Material</color>")]
    [InlineData("money material civilizationRes", 100, "What you can win  <color=#A12727>There is no room for more.</color>")]
    [InlineData("money", 60, "You looted a lot today: lowered to 60%")]
    public void The_heading_says_what_becomes_of_the_loot(string full, int left, string told)
    {
        using var client = TestClient.InCity();
        var player = client.Game.d.db["playerInfo"];
        // A store is full when curPoints equals maxPoints; the others are emptied. For an empty
        // text, Split returns one empty string, which matches no store, so all three have room.
        foreach (var store in new[] { "money", "material", "civilizationRes" })
            player[store].SetField("curPoints", full.Split(' ').Contains(store) ? player.Long(store, "maxPoints") : 0);
        // With nextRefresh at the largest possible value, the daily counters can't be reset during
        // the test. If left is 60, 3000 of material count as looted against a limit of 1000, and
        // the heading must speak of the 60% even though the store of money is full.
        player["dailyResourceControl"].Set(("nextRefresh", long.MaxValue), ("materialLoot", left < 100 ? 3000 : 0), ("materialLimit", 1000), ("materialSupress", 3000), ("materialSupressRatio", left), ("materialMax", 5000));
        client.Game.MeetOpponents();
        // The rival needs some of this resource, so that there is loot for the third store too.
        client.Game.playerMatchList["rival"]["playerInfo"]["civilizationRes"].SetField("curPoints", 1000);
        client.Game.Offer("normal");
        client.UI.setPopupUI(client.UI.battleUI, "");
        client.Advance(0.1);
        Assert.Equal(told, client.Text("battleUI/lootTitle"));
    }

    [Theory]
    [InlineData("normal", "staminaUI maxedHonor tsAttackButton tsMatchPanel oppPlayerInfoUI oppPlayerHonorUI lootMoneyUI councilBuffPanel")]
    [InlineData("target", "staminaUI tsAttackButton oppPlayerInfoUI oppPlayerHonorUI lootMoneyUI councilBuffPanel")]
    [InlineData("arena", "tsAttackButton oppPlayerInfoUI broWarNotice councilBuffPanel")]
    [InlineData("campaign", "normalAttackUI campaignInfoUI lootMoneyUI")]
    [InlineData("broWar", "normalAttackUI oppBroInfoUI broWarNotice lootMoneyUI")]
    [InlineData("worldWar", "")]
    public void Each_kind_of_battle_shows_its_own_parts_of_the_screen(string mode, string shown)
    {
        using var client = TestClient.InCity();
        client.Game.bm.worldWar.Set(("active", true), ("matchBuff", 250));
        client.Game.MeetOpponents();
        client.Game.d.db["playerInfo"].SetField("arena", new XSONObject("""{"attackTimes":1}"""));
        client.UI.setPopupUI(client.UI.battleUI, "");
        // Mode and opponent are set by hand, without a search, so refreshOppInfo has to be called
        // to bring the screen in line with them.
        var screen = client.UI.ctlBattleUI;
        (screen.mode, screen.oppID) = (mode, mode == "campaign" ? "ai" : "rival");
        screen.refreshOppInfo();
        client.Advance(0.1);
        var parts = "staminaUI maxedHonor normalAttackUI tsAttackButton tsRefillButton tsMatchPanel oppPlayerInfoUI oppPlayerHonorUI campaignInfoUI oppBroInfoUI broWarNotice lootMoneyUI councilBuffPanel";
        // Both lists are sorted, so the order of the names in the test data doesn't matter. For
        // "worldWar", only parts whose names end in "AttackUI" are looked at, which leaves
        // normalAttackUI: that case checks just that this part is hidden.
        Assert.Equal(shown.Split(' ', StringSplitOptions.RemoveEmptyEntries).Order(), parts.Split(' ').Where(part => mode != "worldWar" ? client.Shows("battleUI/" + part) : part.EndsWith("AttackUI") && client.Shows("battleUI/" + part)).Order());

        // An opponent who is no longer on offer can't be attacked, and the press costs nothing.
        client.Game.playerMatchList.SetField("validUntil", client.Game.d.serverTime - 1);
        // Both offers, from the list and for a chosen target, ended one millisecond ago by the
        // server's time.
        client.Game.targetPlayer.SetField("validUntil", client.Game.d.serverTime - 1);
        var stamina = client.Game.d.db.Long("playerInfo", "pvpData", "currentStamina");
        // The expired offer is tried only in these two modes. For the other modes, the test ends
        // here.
        if (mode is not ("normal" or "target")) return;
        screen.OnAttackPointerDown();
        // Stamina is unchanged, no target is noted as attacked, and canBattle is still true, so
        // the refused press doesn't block the next attack.
        Assert.Equal((stamina, 0, true), (client.Game.d.db.Long("playerInfo", "pvpData", "currentStamina"), client.Game.attackTargets.Count, client.UI.canBattle));
    }
}
