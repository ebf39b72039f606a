/*
 * Opens the mail, report, reward and battle screens of a test client and compares what they show
 * with the game's records. Most tests call FightBattles for a stock of reports, change a few
 * fields, open a screen and advance the client a little before reading it. Records are stored
 * oldest first but listed newest first, so a row's index runs against the index of its record.
 * Each test creates and disposes of its own client.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class ReportScreenTests
{
    [Fact]
    public void The_newest_mail_comes_first_and_its_reward_is_paid_only_once()
    {
        using var client = TestClient.InCity();
        client.Game.ReceiveMail();
        // Two letters are left, so the third row has nothing to show and must be inactive.
        client.Game.deleteMessageByUMID("3");
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(0.1);
        client.Click("messageUI/mailTab");
        var (screen, player) = (client.UI.ctlMessageUI, client.Game.d.db["playerInfo"]);
        Assert.Equal(("2", "1", false), (screen.messageItemList[0].umid, screen.messageItemList[1].umid, screen.messageItemList[2].Object.Active));
        Assert.Equal((true, false), (screen.messageItemList[0].claimButton.Active, screen.messageItemList[1].claimButton.Active));

        // While the reward of letter 2 is unclaimed, the delete button only opens a question, and
        // answering no keeps the letter. Once the reward is claimed, the same button deletes at
        // once, as the clicks further down show.
        client.Click("messageUI/messageList/delButton");
        client.Click("confirmUI/noButton");
        Assert.Equal("2", screen.messageItemList[0].umid);

        var gems = player.Long("gem");
        screen.messageItemList[0].claimRewards();
        // The second claim follows immediately and must not pay again: the total stays at 30 gems
        // more.
        screen.messageItemList[0].claimRewards();
        Assert.Equal((gems + 30, false), (player.Long("gem"), screen.messageItemList[0].claimButton.Active));

        // A double click deletes only one letter.
        client.Advance(1);
        // Letter 1 moves up into the first row when letter 2 is gone, so a second click that
        // counted would delete it as well.
        for (var click = 0; click < 2; click++) client.Click("messageUI/messageList/delButton");
        Assert.Equal(["1"], client.Game.getAllMessages().list.Select(static message => message.Text("umid")));
        Assert.Equal(("1", false), (screen.messageItemList[0].umid, screen.messageItemList[1].Object.Active));
    }

    [Fact]
    public void The_report_of_a_battle_stays_hidden_until_the_battle_is_over()
    {
        using var client = TestClient.InCity();
        client.Game.FightBattles();
        var reports = client.Game.getAllAttackReports();
        // The last of the three reports becomes valid five seconds from now. It is the newest and
        // belongs to row 0, which keeps its place while hidden, so rows 1 and 2 show the older
        // two.
        reports[2].SetField("validTimestamp", client.Game.d.serverTime + 5000);
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(0.1);
        var rows = client.UI.ctlMessageUI.attackReportItemList;
        Assert.Equal([false, true, true, false, false], rows.Select(row => row.Object.Active));
        client.Advance(9);
        Assert.True(rows[0].Object.Active);

        rows[1].btnReportInfo.OnPointerDown(null);
        client.Advance(0.1);
        Assert.True(client.Shows("attackReportUI/won0"));
        // Row 1 shows reports[1]. Deleting it leaves two reports, and reports[0] moves up from row
        // 2 into row 1; if the second press counted too, only one report would be left.
        for (var click = 0; click < 2; click++) rows[1].btnReportDel.OnPointerDown(null);
        Assert.Equal((2, reports[0].Text("urid")), (reports.Count, rows[1].urid));
    }

    [Theory]
    [InlineData("normal", "NoLootItems")]
    [InlineData("arena", "NoLootAtAll")]
    public void A_report_promises_more_loot_for_more_stars_only_where_that_is_true(string mode, string told)
    {
        using var client = TestClient.InCity();
        client.Game.FightBattles();
        // Both loot lists are emptied so that the report has to show its text for missing loot,
        // which depends on the mode.
        client.Game.getAllAttackReports()[0].Set(("mode", mode), ("lootScrolls", XSONObject.arr), ("lootItems", XSONObject.arr));
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.UI.ctlMessageUI.attackReportUI.Active = true;
        client.Advance(0.1);
        Assert.Equal(client.Game.lng.getText(told), client.Text("attackReportUI/lootNothing"));
    }

    [Fact]
    public void After_a_defeat_the_report_says_what_would_help()
    {
        using var client = TestClient.InCity();
        var (game, player) = (client.Game, client.Game.d.db["playerInfo"]);
        game.FightBattles();
        client.UI.setPopupUI(client.UI.messageUI, "");
        // Report 1 is the defeat and report 0 the victory. The loot of the defeat is emptied
        // because the advice appears in the place of missing loot.
        client.UI.ctlMessageUI.activeAttackURID = game.getAllAttackReports()[1].Set(("lootScrolls", XSONObject.arr), ("lootItems", XSONObject.arr)).Text("urid");
        // 400 - 150 leaves room for 250 more. With 400 of 400 there is no room left, so the advice
        // has to change to another subject.
        player.Set(("maxPopulation", 400), ("currentPopulation", 150));
        Assert.Contains("room for 250", Read());
        player.SetField("currentPopulation", 400);
        Assert.Contains("bar is mostly blue", Read());
        // A victory needs no advice.
        client.UI.ctlMessageUI.activeAttackURID = game.getAllAttackReports()[0].Text("urid");
        Assert.DoesNotContain("blue", Read());
        Assert.Contains("strength destroyed", client.Text("attackReportUI/missedStar"));

        // Switching the report off and on makes it build its text anew from the current player
        // data and the active report.
        string Read()
        {
            client.UI.ctlMessageUI.attackReportUI.Active = false;
            client.UI.ctlMessageUI.attackReportUI.Active = true;
            client.Advance(0.1);
            return client.Text("attackReportUI/lootNothing");
        }
    }

    [Theory]
    [InlineData(0, 500, true)]
    [InlineData(0, 0, false)]
    [InlineData(1, 500, false)]
    public void A_player_who_repels_an_attack_but_loses_goods_is_told_why(int stars, int taken, bool told)
    {
        using var client = TestClient.InCity();
        client.Game.FightBattles();
        // The other two kinds of loot are set to zero, so "taken" alone decides whether the
        // attacker got anything. The notice needs both conditions: 0 stars with 500 taken gives
        // it, while 0 taken or 1 star doesn't.
        var report = client.Game.getAllDefenseReports()[1].Set(("stars", stars), ("oppLootMoney", taken), ("oppLootMaterial", 0), ("oppLootCivRes", 0));
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.UI.ctlMessageUI.activeDefenseURID = report.Text("urid");
        client.UI.ctlMessageUI.defenseReportUI.Active = true;
        client.Advance(0.1);
        // Comparing with true makes a missing text count as "not told" instead of failing on null.
        Assert.Equal(told, client.Find("defenseReportUI").Get<CtlDefenseReportUI>().notice.Instead?.Contains("tenth") == true);
    }

    [Fact]
    public void Losses_are_reported_for_both_sides()
    {
        using var client = TestClient.InCity();
        client.Game.FightBattles();
        // For every unit type, the losses must lie between zero and the number that side brought
        // into the battle.
        foreach (var report in client.Game.getAllAttackReports().list)
            foreach (var (lost, army) in new[] { ("unitsLost", "attackerUnits"), ("defenderUnitsLost", "defenderUnits") })
                foreach (var type in Names.Units) Assert.InRange(report.Long(lost, type), 0, report.Long(army, type, "own"));
    }

    [Fact]
    public void Whoever_has_spent_enough_stamina_can_open_a_chest()
    {
        using var client = TestClient.InCity();
        client.Game.MeetOpponents();
        // The chest is filled in advance with known items, so its contents can be compared without
        // asking the server.
        client.Game.pvpRewards = client.Game.getScrollItems();
        client.UI.ctlRewardUI.rewardSourece = "PVP";
        client.UI.setPopupUI(client.UI.battleUI, "");
        client.Advance(0.1);
        client.Game.d.db["playerInfo"]["pvpData"].SetField("currentStamina", 7);
        client.Advance(0.3);
        Assert.StartsWith("7/", client.Text("battleUI/staminaInfo"));
        client.Click("battleUI/staminaHint");
        client.Until(() => client.UI.toastMsg.currentToast.Contains(client.Game.getStaminaToReward().ToString()), 10);
        // The counter on the screen shows currentStamina, but the chest depends on usedStamina.
        // Exactly the required amount is enough.
        client.Game.d.db["playerInfo"]["pvpData"].SetField("usedStamina", client.Game.getStaminaToReward());
        client.UI.ctlBattleUI.updateStaminaUI();
        client.Advance(0.1);
        client.Click("battleUI/staminaReward");
        var rewards = client.UI.ctlRewardUI.rewardItemList.Where(item => item.Object.ActiveInScene).ToList();
        // Each row shows a number, and the sum must match the item count, so it doesn't matter
        // whether equal items share a row.
        Assert.Equal((client.Game.pvpRewards.Count, false), (rewards.Sum(item => int.Parse(item.rewardNrText.Value)), rewards.Count == 0));
        Assert.DoesNotContain(rewards, item => item.rewardNameText.Value == "" || item.rewardIconImage.SpriteName == "none");
        client.Click("rewardUI/okButton");
        Assert.False(client.Game.isPvPRewardReady());
    }

    [Fact]
    public void A_player_who_closes_the_battle_screen_can_still_take_his_revenge_later()
    {
        using var client = TestClient.InCity();
        client.Game.FightBattles();
        // With no list and no opponent, the match tile has to start a real search, and a non-empty
        // oppID shows that it has finished.
        client.Game.playerMatchList = XSONObject.obj;
        client.UI.ctlBattleUI.oppID = "";
        client.UI.setPopupUI(client.UI.battleEntranceUI, "");
        client.Advance(0.1);
        client.Click("battleEntranceUI/matchTile");
        client.Until(() => client.UI.ctlBattleUI.oppID != "", 30);
        var report = client.Game.getAllDefenseReports()[1];
        // The raid is pinned on the opponent just found because he is a player whom the server
        // knows and can load for the revenge.
        report["attackerPlayerInfo"].SetField("uuid", client.UI.ctlBattleUI.oppID);
        report.SetField("urid", "raid");
        // The server must know of the raid, too.
        var world = TestWorld.Server.World;
        world.Do(() => world.Players.Find(client.Game.d.uuid).Report(Row.Of(("urid", "raid"), ("mode", "normal"), ("canRevenge", true), ("attackerPlayerInfo", Row.Of(("uuid", client.UI.ctlBattleUI.oppID))))));

        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(0.1);
        client.Click("messageUI/defenseTab");
        // The match found above can still count as running after its screen has closed, so the
        // revenge button is pressed only when that is over.
        client.Until(() => !client.UI.isMatchBattling(), 30);
        client.Click("messageUI/defenseReportList/revengeButton");
        client.Until(() => client.Shows("battleUI"), 30);
        // Opening the battle screen in "target" mode already clears canRevenge, before any attack.
        // The rest of the test checks that this isn't final.
        Assert.Equal(("target", false, false), (client.UI.ctlBattleUI.mode, report.Flag("canRevenge"), client.UI.waiting));
        // Before attacking, the player opens the chest that he has earned by spending stamina. Afterwards, he must still be able to take his revenge.
        client.Game.d.db["playerInfo"]["pvpData"].SetField("usedStamina", client.Game.getStaminaToReward());
        client.UI.ctlBattleUI.updateStaminaUI();
        var opponent = client.Text("battleUI/oppPlayerName");
        client.Click("battleUI/staminaReward");
        client.Click("rewardUI/okButton");
        // The reward screen must lead back to the same revenge, with the same title and opponent,
        // and not to an ordinary match.
        Assert.Equal(("Revenge", opponent, true), (client.Text("battleUI/battleTitle"), client.Text("battleUI/oppPlayerName"), client.Shows("battleUI/tsAttackButton")));
        client.Click("battleUI/closeButton");
        Assert.Null(client.Game.targetPlayer);

        // A player who closes the battle screen without attacking, perhaps to train more soldiers first, can use the revenge button again.
        client.UI.setPopupUI(client.UI.messageUI, "");
        client.Advance(0.1);
        client.Click("messageUI/defenseTab");
        client.Click("messageUI/defenseReportList/revengeButton");
        client.Until(() => client.Shows("battleUI"), 30);
        Assert.Equal(opponent, client.Text("battleUI/oppPlayerName"));
    }
}
