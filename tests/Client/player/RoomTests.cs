using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// Before a player claims or sells something, the game tells him what would be lost because his stores have no
/// space for it. If something costs more than his stores can hold, the game shows him how to enlarge them.
/// </summary>
[Collection(ClientTrees.Name)]
public sealed class RoomTests : IDisposable
{
    private readonly TestClient client = TestClient.InCity();

    private DataEngine game => client.Game;
    private UIEngine ui => client.UI;
    private XSONObject db => game.d.db;
    private XSONObject player => db["playerInfo"];

    public void Dispose() => client.Dispose();

    private long Stock(string resource) => player.Long(resource, "curPoints");

    private void Fill(long stock, long room)
    {
        foreach (var resource in Names.Resources) player[resource].Set(("curPoints", stock), ("maxPoints", room));
    }

    [Theory]
    [InlineData("dailyTaskUI/claimReward", "timeSand", 2100)]
    [InlineData("missionUI/questList/claimButton", "timeSand", 300)]
    [InlineData("missionUI/claimAllButton", "timeSand", 2500)]
    [InlineData("missionUI/playerMission/claimButton", "material", 90_000)]
    [InlineData("messageUI/messageList/claimButton", "money", 20_000)]
    [InlineData("inventoryUI/sellButton", "money", 300)]
    public void The_game_asks_before_a_claim_or_sale_only_if_the_stores_have_no_space_for_it(string button, string resource, long amount)
    {
        Prepare();
        Fill(stock: 1000, room: 1000);
        Open(button);
        client.Click(button);
        Assert.True(client.Shows("roomUI"), "the game didn't ask");
        client.Click("roomUI/noButton");
        client.Advance(0.1);
        Assert.Equal(1000, Stock(resource));

        // After the stock has been spent, there is space for everything, so the game doesn't ask.
        Fill(stock: 0, room: 900_000);
        client.Advance(0.3);
        client.Click(button);
        Assert.False(client.Shows("roomUI"));
        Assert.InRange(Stock(resource), amount, amount + 50);
    }

    [Fact]
    public void The_game_doesnt_ask_about_a_loss_of_less_than_a_hundredth_of_a_store()
    {
        Prepare();
        Fill(stock: 100_000, room: 100_000);
        Open("missionUI/questList/claimButton");
        client.Click("missionUI/questList/claimButton");
        Assert.Equal((false, 100_000), (client.Shows("roomUI"), Stock("timeSand")));
        client.Click("missionUI/claimAllButton");
        Assert.True(client.Shows("roomUI"), "the game didn't ask before it claimed all rewards together");
    }

    /// <summary>A player may have a dozen messages with rewards, and shouldn't have to answer the same question for each of them.</summary>
    [Fact]
    public void While_the_messages_stay_open_the_player_confirms_the_loss_of_each_resource_only_once()
    {
        Prepare();
        foreach (var (letter, resource) in new[] { ("11", "money"), ("12", "money"), ("13", "material") })
            db["interact"]["messages"].Add(XSONObject.obj.With(
                ("umid", letter), ("msgType", "InvitePlayer"), ("timeStamp", game.d.serverTime), ("rewardClaimed", false), ("rewards", XSONObject.obj.With((resource, 7000)))));
        Fill(stock: 1000, room: 1000);
        Open("messageUI/messageList/claimButton");
        Assert.Equal([true, false], new[] { "12", "11" }.Select(Asks));
        // The player hasn't been told yet that material would be lost, too.
        Assert.True(Asks("13"));
        client.Press(Key.Escape);
        Open("messageUI/messageList/claimButton");
        Assert.True(Asks("2"));

        bool Asks(string letter)
        {
            client.UI.ctlMessageUI.messageItemList.Find(row => row.umid == letter).claimRewards();
            var asks = client.Shows("roomUI");
            if (asks) client.Click("roomUI/okButton");
            Assert.True(game.getMessageByUMID(letter).Flag("rewardClaimed"));
            return asks;
        }
    }

    [Fact]
    public void A_player_who_claims_in_spite_of_the_warning_gets_what_fits_and_loses_nothing_that_he_had()
    {
        Prepare();
        Fill(stock: 1000, room: 1000);
        player["timeSand"].Set(("curPoints", 5000), ("maxPoints", 1000));
        var gems = player.Long("gem");
        Open("dailyTaskUI/claimReward");
        client.Click("dailyTaskUI/claimReward");
        client.Click("roomUI/okButton");
        Assert.Equal((gems + 3, 5000, false), (player.Long("gem"), Stock("timeSand"), game.isDailyRewardReady()));
        // Only resources that the player has received fly to their counters.
        client.Advance(3);
        ui.flyGoods(ui.battleButton, "timeSand");
        Assert.False(ui.flyingGoods.Any);
    }

    /// <summary>Here, the palace's next level costs more material than the warehouses can hold. The window says so, and leads to a warehouse.</summary>
    [Fact]
    public void A_price_larger_than_the_store_leads_to_the_building_that_can_be_enlarged()
    {
        client.LoadCity();
        client.Advance(0.5);
        player["material"].Set(("curPoints", 100_000), ("maxPoints", 100_000));
        ui.openUpgrade("1");
        client.Advance(0.3);
        Assert.Equal((true, false, false), (client.Shows("buildingUpgradeUI/storeHint"), client.Shows("buildingUpgradeUI/shopButton"), client.Shows("buildingUpgradeUI/upgradeButton")));
        client.Click("buildingUpgradeUI/storeHint/enlargeButton");
        client.Advance(0.3);
        Assert.Equal(("Warehouse", false), (ui.getActiveBuildingType(), client.Shows("buildingUpgradeUI/storeHint")));
        client.Click("buildingUpgradeUI/upgradeButton");
        Assert.True(db["buildings"]["5"].Flag("upgrading"));

        // Here, a shield for a day costs more time sand than the palace can hold. A press on the sign next to its price leads to the palace.
        db["battles"].SetField("shieldNextAvaiable", 0);
        player["timeSand"].Set(("curPoints", 100), ("maxPoints", 80_000));
        client.Click("mainUI/gemCounter");
        client.Click("shopEntranceUI/shield");
        client.Advance(0.3);
        client.Click("shopEntranceUI/shield24/priceChecksign");
        Assert.Equal("Palace", ui.getActiveBuildingType());
    }

    /// <summary>
    /// Here, the player's warehouse has the highest level. He either has as many warehouses as the highest
    /// palace allows, or may build another one after his palace has grown.
    /// </summary>
    [Theory, InlineData(true), InlineData(false)]
    public void Only_a_store_that_can_grow_has_a_button_to_enlarge_it(bool hasAll)
    {
        client.LoadCity();
        client.Advance(0.5);
        var (levels, palace) = (db["Buildings"], db["buildings"]["palaceLv"].Int());
        db["buildings"]["5"].SetField("lv", levels["Warehouse"].Count);
        db["buildings"].SetField("warehouseNr", levels.Int("Palace", "lv" + (hasAll ? levels["Palace"].Count - 1 : palace), "maxWarehouse"));
        player["material"].Set(("curPoints", 1000), ("maxPoints", 1000));
        ui.openUpgrade("3");
        client.Advance(0.3);
        Assert.Equal((game.lng.getText("WarehouseHolds").Replace("[1]", "1,000"), !hasAll), (client.Text("buildingUpgradeUI/storeHint/holds"), client.Shows("buildingUpgradeUI/storeHint/enlargeButton")));
        // The text has the rest of the row to itself.
        var (text, button) = (game.On<Text>("buildingUpgradeUI/storeHint/holds").Object, game.On<Button>("buildingUpgradeUI/storeHint/enlargeButton").Object);
        Assert.Equal(hasAll, text.ScreenPoint(1, 0).X > button.ScreenPoint().X);
        ui.enlargeStore("material");
        client.Advance(0.3);
        Assert.Equal(hasAll ? "3" : "1", ui.activeBuildingID);

        // This warehouse has no next level, so the game shows the building instead of an upgrade.
        ui.openUpgrade("5");
        Assert.Equal(("5", false), (ui.activeBuildingID, client.Shows("buildingUpgradeUI")));
    }

    [Fact]
    public void A_price_larger_than_a_store_that_cant_grow_is_marked_with_a_cross()
    {
        client.LoadCity();
        client.Advance(0.5);
        db["buildings"]["1"].SetField("lv", db["Buildings"]["Palace"].Count - 1);
        db["battles"].SetField("shieldNextAvaiable", 0);
        player["timeSand"].Set(("curPoints", 100), ("maxPoints", 100));
        client.Click("mainUI/gemCounter");
        client.Click("shopEntranceUI/shield");
        client.Advance(0.3);
        var sign = client.Find("shopEntranceUI/shield24/priceChecksign");
        Assert.Equal(("button-no", game.lng.getText("PalaceHolds").Replace("[1]", "100")), (sign.Get<Image>().SpriteName, sign.Get<Tip>().Value));
    }

    [Fact]
    public void The_question_about_a_refill_names_only_the_amount_that_fits_into_the_store()
    {
        Fill(stock: 0, room: 900_000);
        client.Click("mainUI/gemCounter");
        client.Click("shopEntranceUI/resources");
        client.Click("shopEntranceUI/moneyLarge");
        Assert.StartsWith("Refill now?\n+9", client.Text("gemUsageUI/infoLable"));
        player["money"].SetField("curPoints", 898_000);
        client.Advance(0.1);
        Assert.Equal("Refill now?\n+2,000 Gold", client.Text("gemUsageUI/infoLable"));
        client.Click("gemUsageUI/closeButton");

        player["pvpData"].SetField("currentStamina", game.d.db.Int("gameSettings", "pvpControl", "maxStamina") - 7);
        game.gemRequestBuyStamina();
        client.Advance(0.1);
        Assert.Equal("Refill now?\n+7 Stamina", client.Text("gemUsageUI/infoLable"));
        game.incStamina(7);
        client.Advance(0.1);
        Assert.False(client.Shows("gemUsageUI"));
    }

    /// <summary>Gives the player something to claim on each screen, and something to sell.</summary>
    private void Prepare()
    {
        db["tasks"][Client.Task.DailyReward].SetField("assigned", 1);
        foreach (var key in new[] { "task1", "task100", "task101" }) db["tasks"][key].Set(("assigned", 1), ("done", 1));
        // The guide has already explained rewards.
        player["notice"].SetField("n12Finished", true);
        game.ReceiveMail();
        db["items"]["item1"].SetField("count", 300 / (int)db.Long("gameSettings", "itemSellBase"));
    }

    private void Open(string button)
    {
        var screen = client.Stage.Screens.Find(button.Split('/')[0]);
        if (button.StartsWith("missionUI/playerMission", StringComparison.Ordinal))
        {
            client.Until(() => game.getCouncilMissionStatus(4), 30);
            for (var battle = 0; battle < 10; battle++) game.miss.battle("pvp");
            ui.switchToMission();
        }
        else ui.setPopupUI(screen, "");
        client.Advance(1);
        if (screen == ui.messageUI) client.Click("messageUI/mailTab");
        if (screen != ui.inventoryUI) return;
        client.Click("inventoryUI/itemTab");
        client.Click(ui.ctlInventoryUI.itemElementList[0].Object.ScreenPoint());
        client.Find("inventoryUI/sellSlider").Get<Slider>().Value = 1;
        client.Advance(0.1);
    }
}
