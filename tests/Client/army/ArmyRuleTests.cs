/*
 * Checks the rules that turn strength into a price, a price into a training time, and soldiers
 * into occupied places. Each test builds a GameState straight from JSON text and calls one rule or
 * several on it, with no client running.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class ArmyRuleTests
{
    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(50, 100, 86)]
    [InlineData(95, 14, 100)]
    [InlineData(96, 14, 100)]
    [InlineData(300, 500, 480)]
    [InlineData(900, 276, 1000)]
    [InlineData(1234, 0, 1200)]
    public void A_soldiers_price_depends_on_his_strength(int attack, int health, int price) => Assert.Equal(price, new GameState("{}").calculatePrice(attack, health));

    /// <summary>
    /// Time grows more slowly than the price: 100 times the price (100 to 10,000) takes about 13
    /// times as long (30 to 385).
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 2)]
    [InlineData(100, 30)]
    [InlineData(480, 71)]
    [InlineData(10_000, 385)]
    public void Expensive_soldiers_cost_more_time_sand(int price, int time) => Assert.Equal(time, new GameState("{}").calcTrainTime(price));

    [Fact]
    public void The_space_that_soldiers_take_up_depends_on_their_phase()
    {
        var game = new GameState("""
            {"playerInfo":{"currentPopulation":0,"maxPopulation":1000},"gameSettings":{"broControl":{"borrowRatio":20}},
             "Units":{"Archer":{"unitType":"lightInfantry","unitPhase":1,"population":1},"Crossbowman":{"unitType":"lightInfantry","unitPhase":2,"population":2},"Galley":{"unitType":"navy","unitPhase":1,"population":5}},
             "units":{"lightInfantry":{"own":30,"unitPhase":2,"price":7},"navy":{"own":4,"unitPhase":1,"price":3},"cavalry":{"own":9,"unitPhase":0},"broArmy":{"unitType":"navy","unitPhase":1,"own":10}}}
            """);
        // Type and phase together pick the entry in Units: 30 * 2 + 4 * 5 = 80. Cavalry in phase 0
        // matches no entry and adds nothing, and broArmy is left out of this sum.
        Assert.Equal(80, game.updateCurrentPopulation());
        Assert.Equal((80, 0.08f), (game.getCurrentPopulation(), game.getCurrentPopulationPercent()));
        // The 10 borrowed ships take 10 * 5 = 50 places. The limit is 20% of 1000, so 200 - 50 =
        // 150 can still be borrowed.
        Assert.Equal((50, 150), (game.getBroBorrowedPopulation(), game.getMaxBorrowPopulation()));
        // Light infantry is in phase 2, so the phase 1 Archer counts as unlocked but no longer as
        // active.
        Assert.True(game.isUnitUnlocked("Archer") && !game.isUnitActive("Archer") && game.isUnitActive("Crossbowman"));
        foreach (var unknown in new[] { "null", "", null }) Assert.False(game.isUnitUnlocked(unknown) || game.isUnitActive(unknown));
        Assert.Equal(143 * 10, game.calcMilitaryPower());
        Assert.Equal((0, 0), (game.getUnitPopulationByTypePhase("navy", 4), game.getUnitPopulationByTypePhase("broArmy", 1)));
    }
}
