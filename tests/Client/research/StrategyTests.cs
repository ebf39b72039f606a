/*
 * Checks how strategies are raised step by step, on a small handwritten database whose costs are
 * easy to follow. upgradeStrategy takes the price and notes when the step ends, and
 * checkStrategyUpgrade applies the steps whose time has come. The tests move the server time by
 * hand between the two. A recorder in place of the real sync notes which changes the game reports.
 * The last two tests cover the texts in a strategy's row and the numbers prepared for enemy spies.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>The steps that make strategies stronger: what they cost, what they do, and what the player sees of them.</summary>
public class StrategyTests
{
    /// <summary>
    /// Server time in milliseconds. The upgradeTime values below are in seconds.
    /// </summary>
    private const long Now = 1_000_000_000_000;

    /// <summary>
    /// The rows "5", "15" and "20" hold the price of the step that reaches this strength: WaterBait
    /// goes from 10 to 15 and uses row "15". EarthCover has a table entry, but the player has no
    /// record of it.
    /// </summary>
    private readonly GameState game = new("""
        {"strategies":{"WaterBait":{"raw":10,"strength":10,"valid":1,"upgrading":false,"upgradeUntil":0},"WindMiss":{"raw":0,"strength":0,"valid":1,"upgrading":false,"upgradeUntil":0}},
         "Strategies":{"WaterBait":{"maxStrength":20,"upgradeStep":5},"WindMiss":{"maxStrength":20,"upgradeStep":5},"EarthCover":{"maxStrength":20,"upgradeStep":5},
          "5":{"upgradeMaterial":100,"upgradeCivRes":10,"upgradeTime":60},"15":{"upgradeMaterial":300,"upgradeCivRes":30,"upgradeTime":3000000},"20":{"upgradeMaterial":400,"upgradeCivRes":40,"upgradeTime":100}},
         "playerInfo":{"material":{"curPoints":1000,"maxPoints":1000},"civilizationRes":{"curPoints":69,"maxPoints":100},"gem":9},"buildings":{},"tasks":{},"intel":{},"battles":{}}
        """);
    private readonly ToldChanges told = new();

    public StrategyTests()
    {
        (game.sync, told.i, game.bm) = (told, game, new BuffManager());
        game.d.serverTime = Now;
        game.bm.init(game);
        // Changes reported during the preparation are dropped, so each test sees only its own.
        told.Clear();
    }

    private XSONObject Bait => game.d.db["strategies"]["WaterBait"];

    [Fact]
    public void A_step_is_paid_for_at_once_and_has_its_effect_when_its_time_is_over()
    {
        Assert.Equal((300, 30, 3_000_000), (game.getStrategyUpgradeMaterial("WaterBait"), game.getStrategyUpgradeCivRes("WaterBait"), game.getStrategyUpgradeTime("WaterBait")));
        Assert.True(game.upgradeStrategy("WaterBait"));
        // A strategy whose step is running can't be raised again, and the second call takes no
        // payment: 1000 - 300 = 700 and 69 - 30 = 39.
        Assert.False(game.upgradeStrategy("WaterBait"));
        Assert.Equal((700, 39, "Strategies"), (game["playerInfo.material.curPoints"], game["playerInfo.civilizationRes.curPoints"], told.ToString()));
        // 3,000,000 seconds are 3,000,000,000 milliseconds, more than a 32-bit int can hold, so
        // times must stay long.
        Assert.Equal(("WaterBait", false, 3_000_000_000), (game.getStrategyUpgradingIndex(), game.checkStrategyUpgradeVacancy(), game.getStrategyUpgradeCountdown("WaterBait")));

        // One millisecond too early, so the strength is still 10.
        game.d.serverTime += 2_999_999_999;
        game.checkStrategyUpgrade();
        Assert.Equal(10, game["strategies.WaterBait.raw"]);
        game.d.serverTime++;
        game.checkStrategyUpgrade();
        // The second check must not add another 5 or show a second toast.
        game.checkStrategyUpgrade();
        Assert.Equal((15, 15, true, 0), (game["strategies.WaterBait.raw"], game["strategies.WaterBait.strength"], game.checkStrategyUpgradeVacancy(), game["strategies.WaterBait.upgradeUntil"]));
        Assert.Equal(["green StrategyRaised"], game.UI.Toasts);

        // The last step reaches the highest strength. After that, there is nothing left to pay for.
        Assert.Equal(400, game.getStrategyUpgradeMaterial("WaterBait"));
        Bait.SetField("raw", 20);
        Assert.Equal((0, 0, 0, true, false), (game.getStrategyUpgradeMaterial("WaterBait"), game.getStrategyUpgradeCivRes("WaterBait"), game.getStrategyUpgradeTime("WaterBait"), game.isStrategyMaxStrength("WaterBait"), game.upgradeStrategy("WaterBait")));
    }

    /// <summary>
    /// Each row holds one less than the price of 300 or 30, while there is enough of the other
    /// resource.
    /// </summary>
    [Theory]
    [InlineData("material", 299)]
    [InlineData("civilizationRes", 29)]
    public void A_step_that_the_player_cant_pay_for_changes_nothing(string resource, int held)
    {
        game.d.db["playerInfo"][resource].SetField("curPoints", held);
        // Comparing the whole database as text also reveals a payment that was taken only in part.
        var before = game.d.db.ToString();
        Assert.False(game.upgradeStrategy("WaterBait"));
        Assert.False(game.upgradeStrategy("EarthCover"), "raised a strategy that the player has no record of");
        Assert.Equal((before, ""), (game.d.db.ToString(), told.ToString()));
    }

    [Fact]
    public void Two_strategies_whose_steps_end_at_the_same_time_both_become_stronger()
    {
        // upgradeStrategy accepts a second strategy while the first is being raised, although
        // checkStrategyUpgradeVacancy reports no vacancy then. WindMiss needs only 60 seconds, but
        // no check runs in between, so one check must finish both.
        Assert.True(game.upgradeStrategy("WaterBait") && game.upgradeStrategy("WindMiss"));
        Assert.Equal("WindMiss", game.getStrategyUpgradingIndex());
        game.d.serverTime += 3_000_000_000;
        game.checkStrategyUpgrade();
        Assert.Equal((15, 5), (game["strategies.WaterBait.strength"], game["strategies.WindMiss.strength"]));
    }

    /// <summary>
    /// A bonus of 500 adds 50 to a strength of 1000. A bonus of 4 adds less than one, so no plus
    /// appears and the rating stays the same. The ratings fit 500 × strength / (strength + 500):
    /// 1000 gives 333.3%, 1050 gives 338.7% and 100 gives 83.3%.
    /// </summary>
    [Theory]
    [InlineData(1000, 500, "1,000+50", "338.7%")]
    [InlineData(1000, 4, "1,000", "333.3%")]
    [InlineData(100, 0, "100", "83.3%")]
    public void A_strategys_row_shows_the_brotherhoods_bonus_and_a_rating(int raw, int bonus, string strength, string rating)
    {
        // Only raw is changed, while strength stays at 10, so the row must be built from raw.
        Bait.SetField("raw", raw);
        game.bm.resources.SetField("WaterBaitBroBonus", bonus);
        game.u.i = game;
        Assert.Equal((strength, $"WaterBaitDesc ({rating})"), (game.u.getStrategyStrength("WaterBait"), game.u.getStrategyDesc("WaterBait")));
        // A strategy without a record still has its name, but an empty strength and no effect. One
        // that is missing from the table has no name either.
        Assert.Equal(("", "0.0%", "EarthCoverName", ""), (game.u.getStrategyStrength("EarthCover"), game.u.getStrategyStrengthEffect("EarthCover"), game.u.getStrategyShowName("EarthCover"), game.u.getStrategyShowName("Trick")));
    }

    [Fact]
    public void A_city_has_both_real_and_fake_numbers_ready_for_enemy_spies()
    {
        game.d.db.Merge(new XSONObject("""
            {"units":{"lightInfantry":{"own":10,"atk":100,"health":50,"armor":0},"navy":{"own":1,"atk":0,"health":333,"armor":100}},
             "battles":{"lootMoney":15,"maxAtkTimes":7},"buff":{"WarofGod":{"valid":1}},"buildings":{"intelligenceLv":3}}
            """));
        new Intelligence { i = game, u = game.u }.updateLocalInfo();
        // The attack is 10 × 100 = 1000. The defence is 10 × 50 = 500 for the infantry plus 499
        // for the navy, whose 333 health counts one and a half times with 100 armor. The fake
        // numbers are 1.3 times as high, with fractions cut: 1298.7 becomes 1298.
        Assert.Equal((1000, 999, 1300, 1298), (game["intel.realAtk"], game["intel.realDef"], game["intel.fakeAtk"], game["intel.fakeDef"]));
        // Here the fake number is lower: 70% of 15 is 10.5, cut to 10. A kind of loot that the
        // database doesn't hold counts as 0.
        Assert.Equal((15, 10, 0, 0), (game["intel.realMoneyLoot"], game["intel.fakeMoneyLoot"], game["intel.realMaterialLoot"], game["intel.fakeMaterialLoot"]));
        Assert.Equal((1, 0, 1, 3, 7), (game["intel.isWaterBait"], game["intel.isFogofWar"], game["intel.isWarofGod"], game["intel.intelligenceLv"], game["intel.maxAtkTimes"]));
        Assert.Equal("Intel", told.ToString());
    }
}
