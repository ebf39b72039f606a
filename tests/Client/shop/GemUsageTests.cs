/*
 * Checks how the game sells things for gems in two steps: a gemRequest method writes an offer into
 * game.gemUsageInfo and opens gemUsageUI, and doGemUsage then carries out whatever offer lies
 * there. Some tests write the offer themselves through Prepare, others let the game build it.
 * Several change the clock or the player's data between the two steps, as happens while a player
 * decides. They require the price to shrink with what is still needed, and a refused purchase to
 * take no gems. xUnit creates a new instance for each test case, so changes to the game data don't
 * leak from one case into the next.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public sealed class GemUsageTests
{
    /// <summary>
    /// The work under way here ends at 9,000,000, and the constructor sets the server time to
    /// 2,000,000, so 7,000,000 milliseconds are left to pay for. Building 2, WaterBait and
    /// civilization 4 exist, while tests that need a missing one ask for building 1 or 9, FireStorm
    /// or civilization 5.
    /// </summary>
    private readonly GameState game = new("""
        {"playerInfo":{"gem":50,"money":{"curPoints":90,"maxPoints":100},"timeSand":{"curPoints":0,"maxPoints":100},"pvpData":{"currentStamina":3},"advancedBuff":{}},
         "buildings":{"buildingCount":2,"2":{"type":"Bank","upgrading":true,"upgradeUntil":9000000}},"battles":{"aiNextAvaiable":9000000},
         "strategies":{"WaterBait":{"upgrading":true,"upgradeUntil":9000000}},"civilizations":{"civilization4":{"upgrading":true,"upgradeUntil":9000000}},
         "scrolls":{"upgrading":true,"harvestTime":9000000,"scroll18":{"lv1Count":1,"activating":true,"activatingUntil":9000000}},
         "compoundScrolls":{"compoundScroll2":{"activating":true,"activatingUntil":9000000}},"items":{"item3":{"count":1}},
         "gameSettings":{"constControl":{"GEM_TIME_EXPONENT":62,"GEM_TIME__TIMES":5,"SHOP_RES_MONEY_EXPONENT":65,"SHOP_RES_MONEY_TIMES":20},"pvpControl":{"maxStamina":10,"staminaMinPrice":5}}}
        """);

    private readonly ToldChanges told = new();

    public GemUsageTests()
    {
        (game.sync, game.d.serverTime) = (told, 2_000_000);
        // The window starts closed, so a test that finds it open knows that a request has opened
        // it.
        game.gemUsageUI = new SceneObject(new Stage(), "gemUsageUI") { Active = false };
        game.ctlGemUsageUI = new CtlGemUsageUI();
    }

    private void Prepare(string usage) => game.gemUsageInfo = new XSONObject(usage);

    /// <summary>
    /// The columns are the mode, the extra fields of the offer, the values expected afterwards and
    /// the event categories in order. An end time of 100 lies far before the server time of
    /// 2,000,000. Stamina goes from 3 to 3 + 7 = 10. The refill of 40 stops at the store's limit of
    /// 100, but the money that comes with scroll material ignores that limit: 90 + 500 = 590.
    /// </summary>
    [Theory]
    [InlineData("finishBuilding", "\"buildingID\":\"2\"", "buildings.2.upgradeUntil=100", "gemFinishBuilding gemFinishBuilding")]
    [InlineData("finishStrategyUpgrading", "\"strategyID\":\"WaterBait\"", "strategies.WaterBait.upgradeUntil=100", "gemFinishStrategyUpgrading gemFinishStrategyUpgrading")]
    [InlineData("finishCivilizationUpgrading", "\"civilizationID\":\"4\"", "civilizations.civilization4.upgradeUntil=100", "gemFinishCivilizationUpgrading gemFinishCivilizationUpgrading")]
    [InlineData("finishScrollUpgrading", "", "scrolls.harvestTime=100", "gemFinishScrollUpgrading")]
    [InlineData("finishScrollActivate", "\"scrollType\":\"scroll\",\"scrollIndex\":\"scroll18\"", "scrolls.scroll18.activatingUntil=100", "finishScrollActivate")]
    [InlineData("finishScrollActivate", "\"scrollType\":\"compoundScroll\",\"scrollIndex\":\"compoundScroll2\"", "compoundScrolls.compoundScroll2.activatingUntil=100", "finishScrollActivate")]
    [InlineData("clearCampaignCD", "", "battles.aiNextAvaiable=100", "clearCampaignCD clearCampaignCD")]
    [InlineData("buyStamina", "\"add\":7", "playerInfo.pvpData.currentStamina=10", "buyStamina")]
    [InlineData("refillResource", "\"resType\":\"money\",\"resCount\":40", "playerInfo.money.curPoints=100", "gemRefillResourcemoney")]
    [InlineData("buyScrollMaterial", "\"com1ID\":\"scroll18\",\"com1Number\":2,\"item2ID\":\"item3\",\"item2Number\":4,\"money\":500",
        "scrolls.scroll18.lv1Count=3 items.item3.count=5 playerInfo.money.curPoints=590 playerInfo.timeSand.curPoints=0", "buyScrollMaterial")]
    public void Gems_buy_exactly_the_prepared_offer(string mode, string fields, string bought, string events)
    {
        // Both flags are raised first, because the check that they are down afterwards would
        // otherwise pass without doGemUsage doing anything.
        game.gemUsageUI.Active = game.ctlGemUsageUI.allowUpdate = true;
        Prepare($"{{\"mode\":\"{mode}\",\"price\":50{(fields == "" ? "" : ",")}{fields}}}");
        Assert.True(game.doGemUsage());
        game.Holds(bought);
        // The price of 50 is all the player has, so this also shows that an exact balance is
        // enough. The purchase must leave one entry in ramSynckeys.
        Assert.Equal((0, false, false, 1), (game["playerInfo.gem"], game.gemUsageUI.Active, game.ctlGemUsageUI.allowUpdate, game.ramSynckeys.Count));
        Assert.Equal(["updateGem"], game.r.cmds);
        // Events about gems and money are left out, and the rest is compared with its order and
        // repetitions. A category that is expected twice must therefore really be reported twice.
        Assert.Equal(events, string.Join(' ', game.Events.Select(told => told.Category).Where(category => category != "incGem" && category != "incMoney")));
    }

    [Fact]
    public void A_player_who_thinks_for_a_while_pays_only_for_the_time_that_is_left()
    {
        game.gemRequestFinishStrategyUpgrading("WaterBait", "");
        var asked = game.gemUsageInfo.Int("price");
        // Of the 7,000,000 milliseconds at the time of the request, 1,000,000 are left. The price
        // need not fall in proportion, so the test accepts anything from 1 gem to half of what was
        // asked.
        game.d.serverTime += 6_000_000;
        Assert.True(game.doGemUsage());
        Assert.InRange(50 - game["playerInfo.gem"], 1, asked / 2);
    }

    /// <summary>
    /// In the first three cases the offer stays open: 51 gems are one more than the player has,
    /// "dance" is an unknown mode, and the third offer has no mode. In the last two, the building
    /// or strategy isn't in the data, which counts as work that has ended, so the window closes.
    /// </summary>
    [Theory]
    [InlineData("""{"mode":"finishBuilding","buildingID":"2","price":51}""", true)]
    [InlineData("""{"mode":"dance","price":1}""", true)]
    [InlineData("""{"price":1}""", true)]
    [InlineData("""{"mode":"finishBuilding","buildingID":"9","price":1}""", false)]
    [InlineData("""{"mode":"finishStrategyUpgrading","strategyID":"FireStorm","price":1}""", false)]
    public void A_refused_purchase_changes_nothing_and_closes_the_offer_only_if_the_work_has_ended(string usage, bool staysOpen)
    {
        game.gemUsageUI.Active = true;
        Prepare(usage);
        // Comparing the whole database as text also catches a change in a place that the test
        // doesn't name.
        var before = game.d.db.ToString();
        Assert.False(game.doGemUsage());
        Assert.Equal((before, staysOpen), (game.d.db.ToString(), game.gemUsageUI.Active));
        Assert.Empty(game.r.cmds);
    }

    /// <summary>The player takes so long to decide that he has nothing left to pay for: the waiting time is over, or his store or his stamina is full.</summary>
    [Theory]
    [InlineData("clearCampaignCD")]
    [InlineData("clearExpeditionCD")]
    [InlineData("refillResource", "\"resType\":\"money\",\"resCount\":10,")]
    [InlineData("buyStamina", "\"add\":7,")]
    public void An_offer_that_is_no_longer_needed_costs_nothing(string mode, string fields = "")
    {
        game.gemUsageUI.Active = true;
        // This is one millisecond after the end of both waits, the campaign's in the fixture and
        // the expedition's that is added below. The money and stamina set here are at their
        // limits, which leaves the other two offers without a purpose.
        game.d.serverTime = 9_000_001;
        game.d.db["playerInfo"]["money"].SetField("curPoints", 100);
        game.d.db["playerInfo"]["pvpData"].SetField("currentStamina", 10);
        game.d.db["playerInfo"].SetField("expedition", new XSONObject("""{"nextAvailable":9000000,"gemResetTimes":0}"""));
        Prepare($"{{{fields}\"mode\":\"{mode}\",\"price\":5}}");
        Assert.False(game.doGemUsage());
        Assert.Equal((50, false), (game["playerInfo.gem"], game.gemUsageUI.Active));
    }

    /// <summary>While the player decides whether to pay, banks produce money and his stamina comes back.</summary>
    [Fact]
    public void A_player_pays_only_for_the_part_of_a_refill_that_still_fits()
    {
        game.d.db["playerInfo"].SetField("gem", 500);
        game.d.db["playerInfo"]["money"].Set(("curPoints", 0), ("maxPoints", 10_000));
        game.gemRequestBuyResource("refillResource", "money", 10_000, "");
        // The offer was made for 10,000 with an empty store. Now only 1000 fit, so the store ends
        // at its limit and the player pays the price of 1000.
        game.d.db["playerInfo"]["money"].SetField("curPoints", 9000);
        Assert.True(game.doGemUsage());
        Assert.Equal((10_000, 500 - game.calcResourceToGem(1000, "money")), (game["playerInfo.money.curPoints"], game["playerInfo.gem"]));

        game.d.db["playerInfo"].SetField("gem", 500);
        game.gemRequestBuyStamina();
        // The offer was made at a stamina of 3 and holds 7 points. At 8 only 2 are missing, and
        // with staminaMinPrice at 5 they cost as much as 2 * 5 minutes, which is 600,000
        // milliseconds.
        game.d.db["playerInfo"]["pvpData"].SetField("currentStamina", 8);
        Assert.True(game.doGemUsage());
        Assert.Equal((10, 500 - game.calcTimeToGem(600_000)), (game["playerInfo.pvpData.currentStamina"], game["playerInfo.gem"]));
    }

    [Fact]
    public void An_offer_keeps_nothing_of_the_previous_one_and_opens_only_if_there_is_something_to_pay_for()
    {
        // None of these three is in the data, so there is no time to pay for: the price stays 0
        // and the window closed.
        game.gemRequestFinishBuilding("finishBuilding", "1", "");
        game.gemRequestFinishStrategyUpgrading("FireStorm", "");
        game.gemRequestFinishCivilizationUpgrading("5", "");
        Assert.Equal((0, false), (game.gemUsageInfo.Int("price"), game.gemUsageUI.Active));

        game.gemRequestBuyStamina();
        // The 7 missing points count as 5 minutes each, and 7 * 5 * 60,000 = 2,100,000
        // milliseconds.
        Assert.Equal((game.calcTimeToGem(2_100_000), 7, true), (game.gemUsageInfo.Int("price"), game.gemUsageInfo.Int("add"), game.gemUsageUI.Active));
        game.gemRequestBuyResource("refillResource", "money", 10, "ask");
        // The stamina offer had a field "add". It would show up among these keys if the new offer
        // were written over the old one instead of starting empty.
        Assert.Equal("mode promMsg resType resCount price", string.Join(' ', game.gemUsageInfo.keys));
        game.gemRequestFinishScrollUpgrading("finishScrollUpgrading", "");
        Assert.Equal(game.calcTimeToGem(7_000_000), game.gemUsageInfo.Int("price"));
    }
}
