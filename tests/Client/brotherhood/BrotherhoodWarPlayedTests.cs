using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Plays a war with the mouse, from the search for an enemy to the player's last battle, and takes revenge for a member.</summary>
public sealed class BrotherhoodWarPlayedTests : PlayedGame
{
    private const int Minute = 60_000;

    private XSONObject own => db["brotherhood"];
    private XSONObject self => own["members"][game.d.uuid];

    public BrotherhoodWarPlayedTests()
    {
        Grow(palace: 2, barrack: 3, soldiers: 400);
        game.createBrotherhood("Night Watch", "bro1", "FR", "");
        client.Until(() => game.isPresident() && game.r.cmds.Count == 0, 30);
    }

    [Fact]
    public void A_member_can_fight_three_battles_in_a_war_and_each_of_them_earns_points_at_once()
    {
        OpenWar();
        client.Click("broWarUI/startWarButton");
        client.Advance(0.5);
        Assert.True(client.Shows("broWarUI/searching") && !client.UI.waiting);
        client.Until(() => client.Shows("broWarUI/inWar"), 180);

        var points = 0;
        for (var battle = 1; battle <= 3; battle++)
        {
            client.Until(() => !client.UI.isMatchBattling() && game.r.cmds.Count == 0, 60);
            OpenWar();
            client.Click("broWarUI/battleButton");
            client.Until(() => client.Shows("battleUI/normalAttackButton") && !client.UI.waiting, 30);
            if (battle == 1) LookAtOthers();
            if (battle == 2) LetOffersRunOut();
            client.Click("battleUI/normalAttackButton");
            client.Until(() => game.getAllAttackReports().Count == battle && game.getAttackReportByIndex(battle - 1).Flag("handled"), 60);
            Assert.Equal("broWar", game.getAttackReportByIndex(battle - 1).Text("mode"));
            points += game.getAttackReportByIndex(battle - 1).Int("stars");
            client.Until(() => self.Int("warPoints") == points, 60);
            Assert.Equal((3 - battle, points), (self.Int("chanceLeft"), own.Int("proPoints")));
        }

        OpenWar();
        Assert.Equal(game.lng.getText("BroWarFought"), client.Text("broWarUI/battleReason/words"));
        Assert.Equal(points.ToString(), client.Text("broWarUI/proBroPoints"));
    }

    [Fact]
    public void A_player_who_waits_for_the_end_of_a_war_sees_the_result_within_seconds()
    {
        OpenWar();
        client.Click("broWarUI/startWarButton");
        client.Until(() => client.Shows("broWarUI/inWar"), 180);
        var end = own.Long("warUntil");
        server.Now = end - 15_000;
        Upload();
        client.Until(() => game.d.serverTime > end, 20);
        client.Until(() => client.Shows("broWarUI/peace"), 8);
        var result = own["warReports"][0].Int("warResult");
        client.Until(() => client.Shows("toaster") && client.Text("toaster/toasterText") == game.lng.getText($"MsgBroWar{result switch { 1 => "Won", 2 => "Lost", _ => "Tied" }}Title"), 5);
        Assert.Equal(result != 2, client.UI.ctlMoment.Object.Active);
        // The player may be in a war on a battle map, which goes on.
        Assert.All(["Won", "Lost", "Tied"], how => Assert.Contains("brotherhood", game.lng.getText($"MsgBroWar{how}Title")));
    }

    /// <summary>Presses the button that shows a different enemy: first with only one enemy on the list, and then with two.</summary>
    private void LookAtOthers()
    {
        Assert.Equal(client.UI.ctlBattleUI.oppID, Next());
        Assert.Equal(game.lng.getText("BroWarNobodyElse"), client.Text("toaster/toasterText"));
        game.broMatchList.SetField("other", game.broMatchList[client.UI.ctlBattleUI.oppID].deepClone());
        for (var press = 0; press < 8; press++) Assert.NotEqual(client.UI.ctlBattleUI.oppID, Next());
        game.broMatchList.RemoveField("other");

        string Next()
        {
            client.Click("battleUI/normalMatchButton");
            client.Advance(0.7);
            return client.UI.ctlBattleUI.oppID;
        }
    }

    /// <summary>Waits until the list of enemies has expired. Nobody on it can be attacked anymore, and the next search brings a new list.</summary>
    private void LetOffersRunOut()
    {
        var until = game.broMatchList.Long("validUntil");
        server.Now += 11 * Minute;
        client.Until(() => game.d.serverTime > until, 60);
        client.Click("battleUI/normalAttackButton");
        Assert.True(client.Shows("battleUI/normalAttackButton"));
        client.Click("battleUI/normalMatchButton");
        client.Until(() => !client.UI.waiting && game.r.cmds.Count == 0, 30);
        Assert.True(game.broMatchList.Long("validUntil") > game.d.serverTime && game.broMatchList.HasField(client.UI.ctlBattleUI.oppID));
    }

    /// <summary>Here, the device shows a war that the server doesn't know of.</summary>
    [Fact]
    public void When_the_server_refuses_a_search_the_player_can_go_on_and_soon_sees_that_there_is_no_war()
    {
        Upload();
        OpenWar();
        own.Set(("warStatus", 2), ("warUntil", game.d.serverTime + 600 * Minute));
        self.SetField("chanceLeft", 3);
        client.Advance(0.3);
        client.Click("broWarUI/battleButton");
        client.Until(() => game.r.cmds.Count == 0 && !client.UI.waiting, 30);
        Assert.False(game.broRematching);
        client.Until(() => client.Shows("broWarUI/startWarButton"), 60);
    }

    /// <summary>
    /// If the raider has hardly any soldiers left, the player beats him, and nobody can take revenge on him again. If the player loses, he can't try again:
    /// each attempt earns him coins, so a friend's city would bring them without end.
    /// </summary>
    [Theory, InlineData(true), InlineData(false)]
    public void A_player_can_take_revenge_on_a_raider_only_once(bool wins)
    {
        var raider = server.Guest();
        server.Arm(raider, """
            "units":{"heavyInfantry":{"own":40,"unitPhase":1,"atk":5000,"health":1380,"atkSpeed":100,"atkAccuracy":50}}
            """);
        Assert.NotNull(server.Fight(raider, game.d.uuid, "normal"));
        server.Arm(raider, $$$"""
            "units":{"heavyInfantry":{"own":{{{(wins ? 1 : 4000)}}},"unitPhase":1,"atk":{{{(wins ? 1 : 5000)}}},"health":{{{(wins ? 1 : 1380)}}},"atkSpeed":100,"atkAccuracy":50}}
            """);
        client.Until(() => game.getAllDefenseReports().Count == 1 && game.r.cmds.Count == 0, 60);
        // In rare cases the raid leaves the player with no soldiers for revenge, so he gets new ones.
        Grow(palace: 2, barrack: 3, soldiers: 400);
        game.r.brotherhoodWantedRequest(game.getDefenseReportByIndex(0).ToBSONObject());
        client.Until(() => own["wantedList"].Count == 1, 60);

        var row = OpenWanted();
        Assert.Equal((raider.Uuid, true), (row.targetUUID, row.revengeBtn.Active));
        client.Click(row.revengeBtn.ScreenPoint());
        client.Until(() => client.Shows("battleUI/tsAttackButton") && !client.UI.waiting, 30);
        client.Click("battleUI/tsAttackButton");
        client.Until(() => game.getAllAttackReports().Count == 1 && game.getAttackReportByIndex(0).Flag("handled"), 90);
        Upload();
        Assert.Equal((wins, wins ? game.d.username : ""), (own["wantedList"][0].Flag("broRevenged"), own["wantedList"][0].Text("revenger")));
        Assert.False(OpenWanted().revengeBtn.Active);

        // The player can't attack the raider again, not even from a list that is out of date.
        row.broRevengeRequest();
        client.Until(() => !client.UI.waiting && game.r.cmds.Count == 0, 30);
        Assert.Null(game.targetPlayer);
    }

    /// <summary>Opens the list of wanted raiders, and returns its first row.</summary>
    private CtlBroWantedItem OpenWanted()
    {
        client.UI.openBrotherhood();
        client.Advance(0.5);
        client.Click("broInfoUI/wantedTab");
        client.Advance(0.5);
        return client.Find("broWantedUI").Get<CtlBroWantedUI>().wantedItemList[0];
    }

    /// <summary>A raider may join his victim's brotherhood, and then sees himself on the list.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void Nobody_is_offered_revenge_on_a_member_of_his_brotherhood(bool isHimself)
    {
        const string Raid = "raid";
        var raider = game.d.uuid;
        if (!isHimself)
        {
            var guest = server.Guest();
            raider = guest.Uuid;
            guest.Apply(game.getUBID());
            game.r.acceptMember(Row.Of(("applicantID", raider)));
            client.Until(() => own["members"].HasField(raider), 60);
        }
        server.World.Do(() => server.World.Players.Find(game.d.uuid).Report(Row.Of(("urid", Raid), ("mode", "normal"), ("broRevengeRequested", false), ("attackerPlayerInfo", Row.Of(("uuid", raider), ("nation", "FR"))))));
        game.r.brotherhoodWantedRequest(Row.Of(("urid", Raid)));
        client.Until(() => own["wantedList"].Count == 1, 60);
        var row = OpenWanted();
        Assert.Equal((raider, true, false), (row.targetUUID, row.Object.Active, row.revengeBtn.Active));
        row.broRevengeRequest();
        client.Until(() => !client.UI.waiting && game.r.cmds.Count == 0, 30);
        Assert.Null(game.targetPlayer);
    }

    private void OpenWar()
    {
        client.ExpectOpen("broWar");
        CloseScreen();
        client.Advance(0.5);
        client.Click("mainUI/battleButtonInner");
        client.Advance(0.5);
        client.Click("battleEntranceUI/broWarTile");
        client.Advance(0.5);
        Assert.True(client.Shows("broWarUI"));
    }
}
