using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Buys things with gems and time sand, and checks that the player still has them later, on this device and on another one.</summary>
public sealed class ShopPlayedTests : PlayedGame
{
    private const long Hour = 3_600_000;

    public ShopPlayedTests() => server.SetNextGift(game.d.uuid, 0);

    private long gems => player.Long("gem");

    /// <summary>Everything that was bought, and the gems that are left.</summary>
    private string Belongings() => $"{gems} gems {player["advancedBuff"]} {player.Int("vip", "currentPoints")} points, stamina {player.Int("pvpData", "currentStamina")}, "
        + $"palace {db.Int("buildings", "palaceLv")}, shield {db.Long("battles", "protectUntil")} {db.Long("battles", "shieldNextAvaiable")}, next gift {player.Long("treasureNext")}";

    [Fact]
    public void Things_bought_with_gems_and_time_sand_are_kept()
    {
        // The server soon gives the player his first free gems. Then the shop says when he gets the next ones.
        var start = gems;
        client.Click("mainUI/gemCounter");
        Assert.True(client.Shows("shopEntranceUI/none"));
        client.Until(() => gems == start + 60, 60);
        client.Until(() => client.Shows("shopEntranceUI/hint"), 5);
        player.SetField("gem", 2000);

        // Buys money with gems.
        client.Click("shopEntranceUI/resources");
        var (money, room) = (Stock("money"), game.resourceVacancy("money"));
        client.Click("shopEntranceUI/moneyMedium");
        var price = game.gemUsageInfo.Int("price");
        Assert.Equal("Buy", client.Text("gemUsageUI/deed"));
        client.Click("gemUsageUI/buttonUseGem");
        Assert.Equal((2000 - price, false), (gems, client.Shows("gemUsageUI")));
        Assert.InRange(Stock("money"), money + room / 2 - 500, money + room / 2 + 500);
        Assert.True(client.UI.flyingGoods.Any);

        // A player who can't store any more material can't buy any, no matter where in the row he clicks.
        player["material"].SetField("curPoints", player.Long("material", "maxPoints"));
        client.Advance(1.1);
        client.Click(client.Find("shopEntranceUI/materialSmall/coverNotice").ScreenPoint());
        client.Click(client.Find("shopEntranceUI/materialSmall/itemIcon").ScreenPoint());
        Assert.False(client.Shows("gemUsageUI"));

        // Buys a higher stamina limit for a week, and pays gems to refill the stamina.
        client.Click("shopEntranceUI/item");
        var most = game.getStaminaMax();
        client.Click("shopEntranceUI/shopItemUI/goodDesc");
        Assert.Contains("stamina", client.Text("confirmUI/infoLable"));
        client.Click("confirmUI/noButton");
        Assert.Equal(most, game.getStaminaMax());
        client.Click("shopEntranceUI/shopItemUI/goodDesc");
        client.Click("confirmUI/okButton");
        Assert.Equal((most + 50, 2000 - price - 30), (game.getStaminaMax(), gems));
        client.Press(Key.Escape);
        player["pvpData"].SetField("currentStamina", 2);
        game.gemRequestBuyStamina();
        client.Advance(0.1);
        client.Click("gemUsageUI/buttonUseGem");
        Assert.Equal(most, player.Int("pvpData", "currentStamina"));

        // Buys a shield for a day.
        db["buildings"].SetField("palaceLv", 2);
        db["buildings"]["1"].SetField("lv", 2);
        db["units"]["lightInfantry"].Set(("own", 50), ("unitPhase", 1), ("atk", 50), ("health", 138));
        game.sync.setBuilding();
        game.sync.setUnits();
        player["timeSand"].Set(("maxPoints", 92_000), ("curPoints", 90_000));
        client.Click("mainUI/gemCounter");
        client.Click("shopEntranceUI/shield");
        // The player watches the last seconds of the wait between two shields.
        foreach (var left in new[] { 1500, 500, 0 })
        {
            db["battles"].SetField("shieldNextAvaiable", game.d.serverTime + left);
            client.Stage.Screens.Find("shopEntranceUI/shieldShopUI").Get<CtlShieldShopUI>().OnFrame();
            Assert.Equal(left > 0, client.Shows("shopEntranceUI/shieldCoverUI"));
        }
        client.Click("shopEntranceUI/shield24");
        client.Click("confirmUI/okButton");
        client.Until(() => game.getShieldCountdown() > 23 * Hour, 30);
        Assert.InRange(Stock("timeSand"), 3600, 4000);
        Assert.True(client.Shows("shopEntranceUI/shieldCoverUI"));
        client.Press(Key.Escape);

        client.Click("mainUI/vipCounter");
        Assert.Equal("VIP Lv. 1", client.Text("vipUI/title"));
        client.Click("vipUI/plusBtn");
        Assert.Equal("VIP Lv. 2", client.Text("vipUI/title"));
        // A new VIP level is announced as soon as the window is closed.
        game.incVIPPoints(30);
        client.Advance(0.2);
        Assert.False(client.Shows("vipLvUpUI"));
        client.Press(Key.Escape);
        client.Until(() => client.Shows("vipLvUpUI"), 1);
        Assert.Equal("VIP Lv. 2", client.Text("vipLvUpUI/levelTitle"));
        client.Click("vipLvUpUI/okButton");

        var before = Belongings();
        Return();
        Assert.Equal(before, Belongings());
        Return(device: 1);
        Assert.Equal(before, Belongings());

        // Nobody attacks as long as the shield lasts.
        Return(after: 17 * Hour, device: 1);
        client.Advance(70);
        Assert.Equal(0, game.getAllDefenseReports().Count);
        Return(after: 24 * Hour, device: 1);
        client.Until(() => game.getAllDefenseReports().Count == 1, 120);
    }

    /// <summary>
    /// A click on a package opens a window with a "buy" button, which appears under the pointer. The second click must not press it, even if the player's hand
    /// is slow.
    /// </summary>
    [Theory, InlineData(0.05, 0), InlineData(0.6, 0), InlineData(0.3, 0.2)]
    public void A_double_click_on_a_package_doesnt_buy_it(double held, double between)
    {
        var start = gems;
        client.Until(() => gems > start, 60);
        player.SetField("gem", 2000);
        foreach (var resource in Names.Resources) player[resource].SetField("curPoints", 0);
        client.Click("mainUI/gemCounter");
        client.Click("shopEntranceUI/resources");
        client.Advance(0.5);
        var pay = client.Stage.Screens.Find("gemUsageUI/buttonUseGem").ScreenPoint();
        client.Click(pay, held);
        client.Advance(between);
        client.Click(pay, held);
        Assert.Equal((true, 2000), (client.Shows("gemUsageUI"), gems));
    }

    /// <summary>The city goes on producing while the game waits for the player to confirm the purchase.</summary>
    [Fact]
    public void A_package_costs_nothing_if_the_store_fills_up_before_the_player_confirms_the_purchase()
    {
        player["arena"].SetField("arenaCoin", 500);
        client.Click("mainUI/gemCounter");
        client.Click("shopEntranceUI/arena");
        client.Click("shopEntranceUI/shopArenaUI/goodIcon");
        player["money"].SetField("curPoints", player.Long("money", "maxPoints"));
        client.Click("confirmUI/okButton");
        client.Until(() => client.Shows("toaster") && client.Text("toaster/toasterText") == game.lng.getText("ResouceFull"), 5);
        Assert.Equal(500, player.Int("arena", "arenaCoin"));
    }

    /// <summary>
    /// The game is killed the given number of seconds after the purchase. If the purchase isn't known on the other device, the player has lost
    /// no gems and buys the package there.
    /// </summary>
    [Theory, InlineData(0), InlineData(0.5), InlineData(40)]
    public void A_package_is_paid_for_only_once_even_if_the_player_goes_on_with_another_device(double seconds)
    {
        Grow(palace: 3, barrack: 1, soldiers: 1);
        player.SetField("gem", 2000);
        game.syncLocalDB();
        Upload();
        var start = gems;
        Assert.True(game.buyPackage("playerItemV2", "PalacePkgLv5"));
        Assert.Equal((5, start - 150), (db.Int("buildings", "palaceLv"), gems));
        client.Advance(seconds);
        KillAndStart(device: 1);
        // Changes are uploaded about half a second after they were saved.
        var isKnown = db.Int("buildings", "palaceLv") == 5;
        Assert.True(isKnown ? seconds > 0 : seconds < 1 && gems == start);
        game.buyPackage("playerItemV2", "PalacePkgLv5");
        client.Advance(70);
        Return(device: 0);
        client.Advance(40);
        // The player has received a gift of 200 gems for level 4 of the palace.
        Assert.Equal((5, start - 150 + 200), (db.Int("buildings", "palaceLv"), gems));
    }
}
