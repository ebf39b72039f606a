/*
 * Drives the training windows of a test client: the tests open one, set its number fields or
 * sliders, let time pass, and compare the order, the cost and the reason shown. The order lies in
 * trainData and its cost in trainCostData, both on the CtlTrainUI screen. After money or an order
 * changes, updateUI or client.Advance has to run before the cost, canTrain and the reason are
 * read. Several tests set the purse to an exact multiple of a price, so that the expected number
 * of soldiers follows from it.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// xUnit doesn't run classes of the same collection in parallel with each other.
/// </summary>
[Collection(ClientTrees.Name)]
public class TrainingTests
{
    [Fact]
    public void An_order_is_never_negative_or_too_large_for_the_free_places()
    {
        using var client = TestClient.InCity();
        client.Game.GatherArmy();
        var player = client.Game.d.db["playerInfo"];
        client.UI.setPopupUI(client.UI.barrackTrainUI, "");
        client.Advance(0.1);
        var screen = client.UI.trainUI.Get<CtlTrainUI>();
        var siege = screen.trainItems.Find(item => item.unitType == "longRange");
        // A siege unit takes 3 places, so with 10 free places an order of 5 is cut to 3 and the
        // slider goes to 9 / 10 = 0.9. A slid value of -1 means that the number is typed. A slider
        // that the player moves stays where he put it: half of 7 places is 3.5, enough for one
        // soldier, yet it keeps 0.5 and doesn't jump to 3 / 7. Without free places, the share is
        // 0.
        foreach (var (room, typed, slid, count, share) in new[]
            { (10, "5", -1f, 3, 0.9f), (10, "-4", -1, 0, 0), (10, "2", -1, 2, 0.6f), (7, "", 0.5f, 1, 0.5f), (10, "", 1, 3, 1), (0, "9", -1, 0, 0) })
        {
            // The limit is set relative to the places in use, so the case doesn't depend on the
            // size of the army that was gathered.
            player.SetField("maxPopulation", player.Long("currentPopulation") + room);
            if (slid >= 0) siege.slider.Value = slid;
            else
            {
                siege.trainCountInputField.Value = typed;
                siege.endInputTrainCount();
            }
            Assert.Equal((count, count.ToString(), share), (screen.trainData.Int("longRangeAmount"), siege.trainCountInputField.Value, siege.slider.Value));
        }
        Assert.False(screen.canTrain);

        // Text that isn't a valid number leaves the order as it was, and the field shows the order again.
        player.SetField("maxPopulation", player.Long("currentPopulation") + 10);
        // The first entry sets the order to 2, and the other three have to leave it there. The
        // last one consists of digits, but is too large for an int.
        foreach (var typed in new[] { "2", "", "many", "99999999999" })
        {
            siege.trainCountInputField.Value = typed;
            siege.endInputTrainCount();
            Assert.Equal((2, "2", 0.6f), (screen.trainData.Int("longRangeAmount"), siege.trainCountInputField.Value, siege.slider.Value));
        }

        // A typed number counts even before the player leaves the field. An empty field changes nothing.
        foreach (var typed in new[] { "1", "" })
        {
            // endInputTrainCount isn't called here, so the change of the field alone has to reach
            // trainData. The empty field also stays empty, whereas leaving it would write the
            // order back into it.
            siege.trainCountInputField.Value = typed;
            Assert.Equal((1, typed), (screen.trainData.Int("longRangeAmount"), siege.trainCountInputField.Value));
        }
    }

    [Fact]
    public void A_player_without_a_camp_reads_that_he_needs_one()
    {
        using var client = TestClient.InCity();
        client.UI.setPopupUI(client.UI.barrackTrainUI, "");
        client.Advance(0.1);
        Assert.Equal("Build a camp", client.Text("barrackTrainUI/trainReason/words"));
    }

    /// <summary>An army that is back from the world's cities may need more places than there are, and the window says so.</summary>
    [Theory]
    [InlineData(0, "Your camps are full", false)]
    [InlineData(-44_138, "Your camps are too small for your army. Places missing: 44,138", true)]
    public void A_player_with_full_camps_reads_why_nobody_can_be_trained(int room, string reason, bool isExplained)
    {
        using var client = TestClient.InCity();
        client.Game.GatherArmy();
        // A negative room puts the army above the limit: with -44,138, currentPopulation is 44,138
        // more than the camps hold. A room of 0 makes them exactly full, and then the homecoming
        // explanation stays hidden.
        client.Game.d.db["playerInfo"].SetField("currentPopulation", client.Game.getMaxPopulation() - room);
        client.UI.setPopupUI(client.UI.barrackTrainUI, "");
        client.Advance(0.1);
        var screen = client.UI.trainUI.Get<CtlTrainUI>();
        Assert.Equal((reason, isExplained), (screen.trainReason.words.Value, screen.homecoming.Object.Active));
    }

    [Fact]
    public void An_order_that_is_too_expensive_says_how_many_soldiers_can_be_paid_for()
    {
        using var client = TestClient.InCity();
        client.Game.GatherArmy();
        var player = client.Game.d.db["playerInfo"];
        client.Game.enableFrameUpdate = false;
        // 100 free places and plenty of time sand leave money as the limit that decides.
        player.SetField("maxPopulation", player.Long("currentPopulation") + 100);
        player["timeSand"].SetField("curPoints", 1_000_000);
        // The 5 extra coins are too few for an eighth archer, so the number has to be rounded down
        // to 7.
        player["money"].SetField("curPoints", 7 * client.Game.d.db.Long("units", "lightInfantry", "price") + 5);
        client.UI.setPopupUI(client.UI.barrackTrainUI, "");
        client.Advance(0.1);
        var archers = client.UI.trainUI.Get<CtlTrainUI>().trainItems.Find(item => item.unitType == "lightInfantry");
        // A reason of null means that the hint isn't shown at all, which is the case once the
        // order can be paid for.
        foreach (var (wanted, reason) in new[] { (0, "Choose soldiers"), (8, "Enough for 7"), (90, "Enough for 7"), (7, null) })
        {
            archers.trainCountInputField.Value = wanted.ToString();
            archers.endInputTrainCount();
            client.Advance(0.1);
            Assert.Equal(reason, client.Shows("barrackTrainUI/trainReason") ? client.Text("barrackTrainUI/trainReason/words") : null);
        }

        // A press on the button reduces the order to what can be paid for.
        archers.trainCountInputField.Value = "90";
        archers.endInputTrainCount();
        client.Advance(0.3);
        client.Click("barrackTrainUI/trainUI/btnTrain");
        client.Advance(0.1);
        Assert.Equal(("7", true), (archers.trainCountInputField.Value, client.UI.trainUI.Get<CtlTrainUI>().canTrain));

        // Each type gets the same share, rounded down: two of five, although there is enough for seven of fifteen.
        var screen = client.UI.trainUI.Get<CtlTrainUI>();
        foreach (var item in screen.trainItems.Take(3))
        {
            item.trainCountInputField.Value = "5";
            item.endInputTrainCount();
        }
        // The total for the 15 soldiers has to be calculated before the next line derives the
        // purse from it.
        screen.updateUI();
        // This pays for 7 / 15 of the order. That share of 5 is 2.33, so each type gets 2 and the
        // sum is 6. The extra coin makes up for what the integer division cuts off.
        player["money"].SetField("curPoints", screen.trainCostData.Long("totalResourceCost") * 7 / 15 + 1);
        client.Advance(1);
        Assert.Equal("Enough for 6", client.Text("barrackTrainUI/trainReason/words"));
        client.Click("barrackTrainUI/trainUI/btnTrain");
        client.Advance(0.3);
        Assert.Equal((6, true), (screen.trainItems.Sum(static item => int.Parse(item.trainCountInputField.Value)), screen.canTrain));

        // If there is only enough for one of the six, that is the cheapest.
        player["money"].SetField("curPoints", screen.trainCostData.Long("totalResourceCost") / 6 + 1);
        // The order is now two of each type, and the purse holds about one sixth of its cost. A
        // sixth of 2 rounds down to 0 for each type, so equal shares would leave nobody. The
        // cheapest soldier costs no more than the average of the six, so one of him can be paid
        // for.
        client.Advance(1);
        Assert.Equal("Enough for 1", client.Text("barrackTrainUI/trainReason/words"));
        client.Click("barrackTrainUI/trainUI/btnTrain");
        client.Advance(0.3);
        Assert.Equal((1, true), (screen.trainItems.Sum(static item => int.Parse(item.trainCountInputField.Value)), screen.canTrain));
    }

    /// <summary>The first press only makes the order affordable, and a second one right after it does nothing. Only a later press pays.</summary>
    [Theory]
    [InlineData("barrackTrainUI", "playerInfo money curPoints", "units")]
    [InlineData("broBarrackUI", "brotherhood money", "brotherhood units")]
    [InlineData("expeditionTrainUI", "playerInfo money curPoints", "playerInfo expedition units")]
    public void A_double_click_on_an_order_that_is_too_expensive_costs_nothing(string place, string purse, string army)
    {
        using var client = TestClient.InCity();
        var game = client.Game;
        // With this interval, no heartbeat comes due while the test runs.
        game.heartbeatInterval = float.MaxValue;
        client.LoadCity();
        game.GatherArmy();
        game.RankIn("president");
        // The expedition's training window is opened through expeditionUI and then made active by
        // hand on the next line. The other two are opened directly.
        client.UI.setPopupUI(place == "expeditionTrainUI" ? client.UI.expeditionUI : client.Find(place), "");
        client.Find(place).Active = true;
        client.Advance(0.1);
        var screen = client.Find(place + "/btnTrain").GetInParents<CtlTrainUI>();
        // A full slider orders as many soldiers as there are places for, which has to be more than
        // the 6 that the purse will allow.
        client.Find(place + "/lightInfantryRow").GetInChildren<Slider>().Value = 1;
        screen.updateUI();
        // The price of one soldier is the total divided by the number ordered, so the test needs
        // no fixed price.
        var price = screen.trainCostData.Long("totalResourceCost") / screen.trainData.Long("lightInfantryAmount");
        game.d.db.At(purse.Split(' ')).SetNumber(6 * price);
        client.Advance(0.3);
        Assert.Equal("Enough for 6", client.Text(place + "/trainReason/words"));

        var before = Soldiers();
        client.Click(place + "/btnTrain");
        // The second click goes to the spot of the first one, with no time passing in between, as
        // in a double click. The order has shrunk to 6 by then and could be paid for, so it's the
        // short interval that has to stop the purchase.
        client.Click(client.Stage.Pointer.Event.PressPosition);
        Assert.Equal((6, before), (screen.trainData.Long("lightInfantryAmount"), Soldiers()));
        client.Advance(1);
        client.Click(place + "/btnTrain");
        Assert.Equal(before + 6, Soldiers());

        // Reads the number from the data on each call, so it can be compared before and after a
        // click.
        long Soldiers() => game.d.db.At(army.Split(' ')).Long("lightInfantry", "own");
    }

    /// <summary>When soldiers are trained for the battle map, the screen stays open after a press. Here, the first press spends all the money.</summary>
    [Fact]
    public void A_second_press_trains_nobody_if_the_money_is_spent()
    {
        using var client = TestClient.InCity();
        client.Game.GatherArmy();
        var player = client.Game.d.db["playerInfo"];
        client.Game.enableFrameUpdate = false;
        // Soldiers for the battle map have their own places and their own units under rts, so the
        // limit is set there and not in playerInfo itself.
        player["rts"].Set(("maxPopulation", 100), ("currentPopulation", 0));
        client.UI.setPopupUI(client.UI.barrackTrainUI, "");
        client.Advance(0.1);
        var screen = client.UI.trainUI.Get<CtlTrainUI>();
        screen.isRTSTrain = true;
        screen.trainData.SetField("lightInfantryAmount", 1);
        // The cost of one soldier has to be known before the purse can be filled with exactly that
        // sum. Ten times the time sand makes sure that money is what runs out. The second updateUI
        // then works out canTrain with the new amounts.
        screen.updateUI();
        player["money"].SetField("curPoints", screen.trainCostData.Long("totalResourceCost"));
        player["timeSand"].SetField("curPoints", 10 * screen.trainCostData.Long("totalTimeSandCost"));
        screen.updateUI();
        Assert.True(screen.canTrain);

        var before = player["rts"]["units"].Long("lightInfantry", "own");
        var button = client.Find("barrackTrainUI/btnTrain").Get<BtnDoTrain>();
        // Calling the handler directly gives two presses without any time or screen update between
        // them. The second one has to notice the empty purse by itself.
        button.OnPointerDown(null);
        button.OnPointerDown(null);
        Assert.Equal((before + 1, 0, false), (player["rts"]["units"].Long("lightInfantry", "own"), player["money"].Long("curPoints"), screen.canTrain));
    }

    [Fact]
    public void The_strength_that_items_give_soldiers_is_shown_as_long_as_it_lasts()
    {
        using var client = TestClient.InCity();
        var game = client.Game;
        client.UI.setPopupUI(client.UI.barrackTrainUI, "");
        client.Advance(0.2);
        client.Click("barrackTrainUI/infoTab");
        Assert.False(client.Shows("barrackTrainUI/unitBuffs"));

        // The strength of the effect comes from the settings, while its end is stored under the
        // same key in buff. The end is a time on the server's clock in milliseconds, here two
        // seconds ahead.
        game.d.db["gameSettings"].Merge(new XSONObject("""{"itemControl":{"cavalryHealth1Day":{"buffEffect":25}}}"""));
        game.d.db["buff"].SetField("cavalryHealth1Day", game.d.serverTime + 2000);
        client.Advance(0.3);
        Assert.Equal((true, false), (client.Shows("barrackTrainUI/cavalryBuff"), client.Shows("barrackTrainUI/navyBuff")));
        Assert.Equal("+ 25%", client.Text("barrackTrainUI/cavalryBuff/healthBuffNr"));
        // The effect ends after about two seconds, so a limit of 4 leaves time for the window to
        // hide the list again.
        client.Until(() => !client.Shows("barrackTrainUI/unitBuffs"), 4);
    }
}
