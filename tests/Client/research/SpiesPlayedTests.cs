/*
 * Plays the spy house through the real screens: clicks train spies and send them out, and the
 * tests then compare the database, the stores and the reports with what the player is shown.
 * Settle must come first, because the House property and TrainAndSend need a finished spy house.
 * Time passes either by advancing the client or by leaving the game and coming back, with Return
 * or KillAndStart. Some tests write stocks, spies or the end of a march straight into the database
 * to reach a state quickly.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// The player trains spies and sends them out, and their march ends while nobody plays. He gets their report once, whichever device he uses next.
/// </summary>
public sealed class SpiesPlayedTests : PlayedGame
{
    /// <summary>
    /// Four hours in milliseconds, the length of a march without any bonus.
    /// </summary>
    private const long March = 4 * 3_600_000;

    private long Gems => player.Long("gem");
    /// <summary>
    /// The ID is looked up anew at each use, because the database can be another one after a
    /// restart or on another device. First throws if no spy house has been built.
    /// </summary>
    private string House => db["buildings"].keys.First(id => db["buildings"][id].Text("type") == "BlackSuite");
    private XSONObject[] Reports => [.. game.getAllAttackReports().list.Where(report => report.Text("mode") == "spyMarch")];

    /// <summary>Gives the player a grown city with a spy house of the first level.</summary>
    private void Settle()
    {
        db["buildings"].SetField("palaceLv", 3);
        db["buildings"]["1"].SetField("lv", 3);
        // Training is paid for in material and time sand, so both stores are filled before the
        // house is built.
        foreach (var resource in new[] { "material", "timeSand" }) db["playerInfo"][resource].Set(("curPoints", 200_000), ("maxPoints", 200_000));
        game.sync.setBuilding();
        Build("BlackSuite");
    }

    /// <summary>
    /// Fills the spy house and sends everyone away. It needs a house without spies that isn't
    /// marching, because it first checks that the march button opens nothing when nobody is at
    /// home.
    /// </summary>
    private void TrainAndSend()
    {
        client.Click("BuildingUICanvas/" + House);
        client.Click("buildingPopupButtons/buttonMarchSpy");
        Assert.False(client.Shows("marchSpyUI"));
        client.Click("buildingPopupButtons/buttonTrainSpy");
        client.Find("trainSpyUI/sliderItem").Get<Slider>().Value = 1;
        client.Advance(0.3);
        client.Click("trainSpyUI/btnTrain");
        // The second click must not train or charge again: the number of spies is still exactly
        // the house's maximum. The whole choice fits here, so the first click trains at once.
        client.Click("trainSpyUI/btnTrain");
        var spies = db.Int("Buildings", "BlackSuite", "lv1", "maxSpies");
        Assert.Equal(spies, db["buildings"][House].Int("currentAmount"));
        client.Advance(0.3);
        Assert.Equal(game.lng.getText("SpiesFull"), client.Find("trainSpyUI").Get<CtlTrainSpyUI>().trainReason.words.Value);
        client.Click("trainSpyUI/marchBtn");
        client.Advance(0.3);
        client.Click("marchSpyUI/btnAttack");
        // Sending moves the spies from currentAmount to marchSpy, which leaves the house empty for
        // new ones.
        Assert.Equal((true, spies, 0), (db["buildings"][House].Flag("marching"), db["buildings"][House].Int("marchSpy"), db["buildings"][House].Int("currentAmount")));
    }

    /// <summary>The player's stake has left room for what he has won. Loot that waits in the spy house takes only the rest, and so does the city's income.</summary>
    [Fact]
    public void Waiting_loot_and_a_day_of_income_leave_room_for_the_prizes_of_a_bet()
    {
        Settle();
        game.buildScrollItemCacheThread();
        player["money"].Set(("curPoints", 1_000_000), ("maxPoints", 1_000_000));
        client.UI.setPopupUI(client.UI.casinoUI, "");
        client.Advance(0.3);
        client.Click("casinoUI/goldTenTimesBtn");
        // The store now has room for 300,000. The prizes hold 120,000 + 80,000 = 200,000 of money,
        // so only 100,000 may come from loot and income, and the stock must stop at 800,000. The
        // material prize doesn't count towards this.
        player["money"].SetField("curPoints", 700_000);
        db["bet"].SetField("prizes", new XSONObject("""[{"type":"money","amount":120000},{"type":"material","amount":5},{"type":"money","amount":80000}]"""));
        db["buildings"][House].SetField("waitingLoot", XSONObject.obj.With(("money", 5_000_000)));
        client.Advance(5);
        // Moving the last known server time back by a day makes the offline income cover that day.
        player.SetField("lastServerTime", game.d.serverTime - Spans.Day);
        game.t.updateOfflineIncome();
        Assert.Equal(800_000, Stock("money"));
        Assert.False(client.Shows("tenRewardsUI/lost"));
        client.Click("tenRewardsUI/okButton");
        client.Advance(0.1);
        Assert.Equal(1_000_000, Stock("money"));
    }

    [Fact]
    public void A_report_says_what_waits_for_room_only_until_it_has_found_some()
    {
        Settle();
        TrainAndSend();
        // Only these two stores are full. Training has just used up some time sand, so that store
        // has room and isn't named in the report.
        foreach (var resource in new[] { "money", "civilizationRes" }) player[resource].Set(("curPoints", 1000), ("maxPoints", 1000));
        // Ends the march now, without waiting four hours.
        db["buildings"][House].SetField("marchUntil", game.d.serverTime);
        client.Until(() => Reports.Length == 1, 3);
        Assert.Equal("Waiting for room: Gold, Civilization points", Told());
        // Gold now has room, so its waiting loot is paid within the two seconds and its name
        // disappears from the report. The store of civilization points is still full.
        player["money"].SetField("maxPoints", 10_000_000);
        client.Advance(2);
        Assert.Equal("Waiting for room: Civilization points", Told());

        // Opens the messages, reads the last line of the first report and closes the screen again,
        // so that it can be called repeatedly.
        string Told()
        {
            client.UI.setPopupUI(client.UI.messageUI, "");
            client.Advance(0.3);
            var report = client.UI.ctlMessageUI.attackReportItemList[0].msgContentText.Value;
            client.Press(Key.Escape);
            return report.Split('\n')[^1];
        }
    }

    /// <summary>Loot that doesn't fit into the stores isn't lost: it waits in the spy house.</summary>
    [Fact]
    public void Spies_are_expected_to_bring_just_as_much_loot_when_the_stores_are_full()
    {
        Settle();
        db["buildings"][House].SetField("currentAmount", 10);
        player["money"].SetField("curPoints", player["money"].Long("maxPoints"));
        client.Click("BuildingUICanvas/" + House);
        client.Click("buildingPopupButtons/buttonMarchSpy");
        client.Advance(0.3);
        // The number shown must equal the usual loot of this march, without a deduction for the
        // full store. Only the hint speaks of that.
        Assert.Equal(client.UI.getNumberText(SpyLoot.Usual(game, client.UI.spyHouse.getMarchValue()).Money), client.Text("marchSpyUI/lootMoney/number"));
        Assert.StartsWith(game.lng.getText("ResouceFull"), client.Text("marchSpyUI/storeHint/holds"));
    }

    /// <summary>
    /// The second value is the share of a full house's price that the player holds in time sand. In
    /// a house for 15 spies, the rows allow 7 (half the sand), 9 (six places are taken) and 3 (a
    /// fifth of the sand).
    /// </summary>
    [Theory, InlineData(0, 0.5), InlineData(6, 1), InlineData(6, 0.2)]
    public void A_player_who_chooses_too_many_spies_gets_as_many_as_he_can_pay_for_and_has_space_for(int atHome, double sand)
    {
        Settle();
        db["buildings"][House].SetField("currentAmount", atHome);
        client.Click("BuildingUICanvas/" + House);
        client.Click("buildingPopupButtons/buttonTrainSpy");
        var screen = client.Find("trainSpyUI").Get<CtlTrainSpyUI>();
        client.Find("trainSpyUI/sliderItem").Get<Slider>().Value = 1;
        var most = screen.trainData.Int("maxSpies");
        // The slider must already be at its end here, because the cost that is read belongs to the
        // number chosen at that moment.
        player["timeSand"].SetField("curPoints", (long)(screen.trainCostData.Long("totalTimeSandCost") * sand));
        client.Advance(0.3);
        var possible = Math.Min(most - atHome, (int)(most * sand));
        Assert.Equal($"Enough for {possible}", screen.trainReason.words.Value);

        client.Click("trainSpyUI/btnTrain");
        client.Click("trainSpyUI/btnTrain");
        // Two quick clicks only lower the choice to what is possible; nobody has been trained yet.
        // This way, a double click can't buy a number that the player hasn't seen.
        Assert.Equal((possible, atHome), (screen.trainData.Int("trainSpies"), db["buildings"][House].Int("currentAmount")));
        client.Advance(1);
        client.Click("trainSpyUI/btnTrain");
        // After a second's pause, a click accepts the lowered number.
        Assert.Equal(atHome + possible, db["buildings"][House].Int("currentAmount"));
    }

    [Fact]
    public void Spies_report_only_once_even_if_the_game_is_killed_or_the_device_changes()
    {
        Settle();
        TrainAndSend();
        // Read after training, so that later changes come from the loot alone.
        var gems = Gems;

        // Halfway through the march, there is no report yet.
        Return(after: March / 2);
        client.Advance(2);
        Assert.Equal((0, gems), (Reports.Length, Gems));
        Return(after: March / 2);
        client.Until(() => Reports.Length == 1, 3);
        gems += Reports[0].Long("oppLootGem");
        Assert.Equal(gems, Gems);
        client.Until(() => client.Shows("mainUI/msgButtonNoticeObj"), 3);
        client.Click("mainUI/btnMsg/(Button)");
        Assert.StartsWith(game.lng.getText("SpyMarchFinished"), client.UI.ctlMessageUI.attackReportItemList[0].msgContentText.Value);
        client.Press(Key.Escape);

        // Kill the game before the server hears of the loot. The device has already stored it.
        KillAndStart();
        client.Advance(2);
        Assert.Equal((1, gems), (Reports.Length, Gems));
        TrainAndSend();
        // The server must know of the first report and the second march before the device changes,
        // since the other device starts from the server's data.
        Upload();

        // The next march ends on another device. That device has no data of its own, so it gets the first march's report from the server.
        KillAndStart(after: March, device: 1);
        client.Until(() => Reports.Length == 2, 3);
        gems += Reports[1].Long("oppLootGem");
        Assert.Equal(gems, Gems);
        // Coming back once more must neither repeat the second report nor pay its gems again.
        Return();
        client.Advance(2);
        Assert.Equal((2, gems, false), (Reports.Length, Gems, db["buildings"][House].Flag("marching")));
    }
}
