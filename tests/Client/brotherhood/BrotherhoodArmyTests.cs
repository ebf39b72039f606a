using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Tests, without a server, what a member can choose on the screens of the brotherhood's army.</summary>
[Collection(ClientTrees.Name)]
public sealed class BrotherhoodArmyTests : IDisposable
{
    private readonly TestClient client = TestClient.InCity();

    public BrotherhoodArmyTests()
    {
        game.heartbeatInterval = float.MaxValue;
        client.LoadCity();
        game.RankIn("president");
        game.ReturnLoan();
    }

    private DataEngine game => client.Game;
    private UIEngine ui => client.UI;
    private XSONObject own => game.d.db["brotherhood"];

    public void Dispose() => client.Dispose();

    /// <summary>
    /// The slider chooses a share of the free places. The result is rounded to a whole number (2.5 to 2, 3.5 to 4) before it is divided by the
    /// places that one soldier needs.
    /// </summary>
    [Fact]
    public void An_order_for_the_brotherhood_never_exceeds_the_free_places()
    {
        Open(ui.broBarrackUI);
        var screen = ui.broTrainUI.Get<CtlBroTrainUI>();
        foreach (var (type, room, typed, slid, count, share) in new[]
        {
            ("longRange", 1000, "", 0.5f, 166, 0.5f), ("lightInfantry", 5, "", 0.5f, 2, 0.5f), ("lightInfantry", 7, "", 0.5f, 4, 0.5f),
            ("longRange", 1000, "400", -1, 333, 0.999f), ("longRange", 1000, "-4", -1, 0, 0), ("longRange", 0, "9", -1, 0, 0), ("longRange", -50, "9", -1, 0, 0),
        })
        {
            own["barrack"].SetField("maxPopulation", own["barrack"].Long("currentPopulation") + room);
            client.Advance(0.1);
            var item = screen.trainItems.Find(row => row.unitType == type);
            if (slid >= 0) item.slider.Value = slid;
            else Type(item.trainCountInputField, typed, item.endInputTrainCount);
            Assert.Equal((count, count.ToString(), share), (screen.trainData.Int(type + "Amount"), item.trainCountInputField.Value, item.slider.Value));
            item.resetSlider();
        }
    }

    /// <summary>Here, the brotherhood can't train heavy infantry yet, but the player's own is already in its second phase, which has a different name.</summary>
    [Fact]
    public void A_locked_type_of_soldier_is_shown_with_the_name_of_its_first_phase()
    {
        game.d.db["units"]["heavyInfantry"].SetField("unitPhase", 2);
        own["units"]["heavyInfantry"].SetField("unitPhase", 0);
        Open(ui.broBarrackUI);
        Assert.EndsWith(game.lng.getText("Swordsman"), ui.broTrainUI.Get<CtlBroTrainUI>().trainItems.Find(static row => row.unitType == "heavyInfantry").awaited.Value);
    }

    /// <summary>A double click trains only what was ordered. After that the leader can order again, as long as the funds last.</summary>
    [Fact]
    public void Each_order_is_trained_once()
    {
        Open(ui.broBarrackUI);
        var (screen, before) = (ui.broTrainUI.Get<CtlBroTrainUI>(), own["units"].Long("lightInfantry", "own"));
        var archers = screen.trainItems.Find(row => row.unitType == "lightInfantry");
        Order();
        own.SetField("money", 2 * screen.trainCostData.Long("totalResourceCost") + 1);
        for (var order = 1; order <= 2; order++)
        {
            Order();
            for (var press = 0; press < 2; press++) client.Click("broBarrackUI/btnTrain");
            Assert.Equal((before + 10 * order, 0, 0), (own["units"].Long("lightInfantry", "own"), archers.slider.Value, screen.trainData.Int("lightInfantryAmount")));
        }
        Order();
        Assert.Equal(1, own.Long("money"));
        Assert.Equal(("Not enough for one", ui.getNumberText(before + 20)), (client.Text("broBarrackUI/trainReason/words"), archers.ownCountText.Value));

        // Members who aren't president can only look at the prices.
        own.SetField("money", 1_000_000);
        own["members"][game.d.uuid].SetField("president", 0);
        client.Advance(0.1);
        Assert.False(screen.canTrain || archers.slider.Interactable);

        void Order()
        {
            Type(archers.trainCountInputField, "10", archers.endInputTrainCount);
            client.Advance(0.1);
        }
    }

    [Fact]
    public void A_player_borrows_one_type_of_soldier_at_a_time_and_no_more_than_the_stock_and_his_places_allow()
    {
        // Borrowed soldiers may fill a fifth of the player's 1,000 places: enough for 66 siege weapons with 3 places each, or for all 40 light infantry.
        game.d.db["playerInfo"].SetField("maxPopulation", 1000);
        own["units"]["lightInfantry"].SetField("own", 40);
        Open(ui.broBarrackUI);
        client.Click("broBarrackUI/btnFinish");
        client.Advance(0.1);
        var screen = ui.broBorrowUI.Get<CtlBroBorrowUI>();
        var (archers, siege) = (Row("lightInfantry"), Row("longRange"));
        foreach (var (row, typed, slid, count, places, said) in new[]
        {
            (siege, "", 0.5f, 33, 99, "33/66"), (siege, "", 0.999f, 65, 195, "65/66"), (archers, "", 1, 40, 40, "40/40"), (archers, "-3", -1, 0, 0, "0/40"),
            (archers, "500", -1, 40, 40, "40/40"), (archers, "1,000", -1, 40, 40, "40/40"), (siege, "7", -1, 7, 21, "7/66"),
        })
        {
            if (slid >= 0) row.slider.Value = slid;
            else Type(row.borrowCountInputField, typed, row.endInputBorrowCount);
            Assert.Equal((row.unitType, count, places), (screen.borrowData.Text("unitType"), screen.borrowData.Int("borrowAmount"), screen.borrowData.Int("borrowPopulation")));
            Assert.Equal((said, count.ToString()), (row.borrowNr.Value, row.borrowCountInputField.Value));
        }
        Assert.Equal((0f, "0/40"), (archers.slider.Value, archers.borrowNr.Value));

        // Somebody else borrows while the screen is open. The choice is reduced to the soldiers that are left.
        own["units"]["longRange"].SetField("own", 5);
        client.Advance(0.3);
        Assert.Equal((5, "5/5"), (screen.borrowData.Int("borrowAmount"), siege.borrowNr.Value));

        // With the slider back at zero, the button borrows nobody.
        siege.slider.Value = 0;
        client.Click("broBorrowUI/borrowBtn");
        Assert.Equal((true, 0), (client.Shows("broBorrowUI"), game.d.db.Int("units", "broArmy", "own")));

        CtlBroBorrowUnit Row(string type) => screen.units.Find(unit => unit.unitType == type);
    }

    /// <summary>The brotherhood's record may change at any time, even between two typed digits.</summary>
    [Fact]
    public void A_typed_number_of_soldiers_counts_at_once_and_isnt_disturbed_by_changes_to_the_record()
    {
        game.d.db["playerInfo"].SetField("maxPopulation", 20_000);
        own["units"]["lightInfantry"].SetField("own", 3000);
        Open(ui.broBarrackUI);
        client.Click("broBarrackUI/btnFinish");
        client.Click("broBorrowUI/lightInfantryUI/borrowInput");
        client.Type("12");
        for (var digit = 0; digit < 3; digit++) client.Press(Key.Backspace);
        own.SetField("money", 6);
        client.Advance(0.3);
        client.Type("12");
        own.SetField("money", 7);
        client.Advance(0.3);
        client.Type("04");
        // The player corrects a typing error in the field.
        client.Press(Key.Backspace);
        client.Type("5");
        client.Click("broBorrowUI/borrowBtn");
        Assert.Equal(1205, Assert.Single(game.d.db["playerInfo"]["orders"].list).Int("request", "amount"));
    }

    /// <summary>
    /// If the funds are too small, nothing is sent to the server, so the player doesn't have to wait. A bonus also requires a certain level of the
    /// player's own foreign ministry.
    /// </summary>
    [Fact]
    public void Barracks_and_bonuses_are_upgraded_only_if_the_brotherhood_can_pay()
    {
        own.SetField("barrackLv", 6);
        var price = game.getBroBarrackUpgradeMaterial();
        own.Set(("material", price - 1), ("timeSand", game.getBroBarrackUpgradeTimeSand()));
        Open(ui.broBarrackUI);
        client.Click("broBarrackUI/upgradeTab");
        client.Advance(0.1);
        Assert.False(client.Find("broBarrackUI/upgradeButton").Get<Button>().Interactable);
        var barrack = client.Find("broBarrackUI/broBarrackUpgradeUI").Get<CtlBroBarrackUpgrade>();
        barrack.doUpgrade();
        Assert.False(ui.waiting);
        own.SetField("material", price);
        client.Advance(0.3);
        Assert.True(client.Find("broBarrackUI/upgradeButton").Get<Button>().Interactable);
        barrack.doUpgrade();
        Assert.Equal((7, true, 0), (own.Int("barrackLv"), ui.waiting, own.Int("material")));
        ui.waiting = false;

        own["memberBuff"]["13"].SetField("curLv", 0);
        own.Set(("lv", 38), ("money", 12_500), ("timeSand", 1250));
        game.d.db["buildings"].SetField("foreignMinistryLv", 8);
        Open(ui.broBuffUI);
        var cover = ui.broBuffUI.Get<CtlBroBuffUI>().buffs.Find(buff => buff.index == "13");
        Assert.Equal((true, false), (cover.buffCoverUI.Active, cover.upgradeButton.Active));
        game.d.db["buildings"].SetField("foreignMinistryLv", 9);
        client.Advance(0.3);
        Assert.Equal((false, true), (cover.buffCoverUI.Active, cover.upgradeButton.Active));
        cover.doUpgrade();
        client.Advance(0.3);
        Assert.Equal((1, 0, "1%", false), (own.Int("memberBuff", "13", "curLv"), own.Int("money"), cover.buffBoost.Value, cover.upgradeButton.Active));

        // The second level costs eight times as much as the first. A double click must buy only this one level.
        own.Set(("money", 1_000_000), ("timeSand", 100_000));
        client.Advance(0.7);
        cover.doUpgrade();
        cover.doUpgrade();
        Assert.Equal((2, 900_000), (own.Int("memberBuff", "13", "curLv"), own.Int("money")));
    }

    /// <summary>The city's own stores are filled first, because a growing number on the screen needs a new text each time.</summary>
    [Theory]
    [InlineData("broBarrackUI")]
    [InlineData("broBuffUI")]
    public void An_idle_screen_leaves_no_garbage(string screen)
    {
        foreach (var resource in Names.Resources)
            game.d.db["playerInfo"][resource].SetField("curPoints", game.d.db["playerInfo"][resource].Long("maxPoints"));
        Open(client.Find(screen));
        client.Advance(6);
        Assert.Equal(0, Garbage.Of(() =>
        {
            for (var frame = 0; frame < 1 / Clock.FrameLength; frame++) client.Stage.Advance(Clock.FrameLength);
        }));
    }

    private void Open(SceneObject screen)
    {
        ui.setPopupUI(screen, "");
        client.Advance(0.5);
    }

    private static void Type(InputField field, string text, Action end)
    {
        field.Value = text;
        end();
    }
}
