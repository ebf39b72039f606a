/*
 * Checks the rules for loot, honor and campaign battles on a small state written as JSON, without
 * a client or a server. Each call of Control builds a new state, so no test sees another's
 * changes, and the expected numbers follow from the settings in it.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class GameControlTests
{
    /// <summary>
    /// Three dollar signs mean that only triple braces insert a value, so the braces of the JSON
    /// stay text. The space in "} }" is needed: three closing braces in a row wouldn't compile.
    /// </summary>
    private static GameControl Control(int palace = 5) => new()
    {
        i = new GameState($$$"""
            {"buildings":{"palaceLv":{{{palace}}},"barrackLv":4},"playerInfo":{"money":{"curPoints":49,"maxPoints":100},"material":{"curPoints":0,"maxPoints":0}},
             "gameSettings":{"resControl":{"resetUntil":5000,"moneyReduction":70,"moneyGot":0,"materialGot":9,"th5":1000},
               "resRobPercent":{"th5":20},"civRobPercent":{"th5":10},"thReduce":{"0":1,"1":2,"2":3,"3":4,"4":5},
               "honorControl":{"1":{"min":10,"max":99,"reward":1,"limit":7},"2":{"min":50,"max":200,"reward":2},"3":{"min":300,"max":0,"reward":3} } },
             "AI":{"battle0":{"won":1,"unlockBarrackLv":1},"battle1":{"won":1,"unlockBarrackLv":4},"battle2":{"won":0,"unlockBarrackLv":5},"battle3":{"won":1,"unlockBarrackLv":5},"battle4":{"won":0}} }
            """),
    };

    /// <summary>
    /// Palace 5 has a limit of 1000. For 1500, the share is 1 - 500 / 1000 = 0.5; for 2500, it is 1
    /// - 1500 / 1000 = -0.5. Palace 6 has no entry and gets 0.
    /// </summary>
    [Theory]
    [InlineData(5, 1000, 1)]
    [InlineData(5, 1500, 0.5)]
    [InlineData(5, 2500, -0.5)]
    [InlineData(6, 1, 0)]
    public void The_share_of_money_that_a_player_keeps_shrinks_beyond_the_days_limit_and_can_fall_below_zero(int palace, int got, double left)
    {
        var control = Control(palace);
        control.increaseMoney(got);
        Assert.Equal(left, control.getMoneyReduction(), 1e-6);
        control.i.d.serverTime = 4999;
        control.checkReset();
        Assert.Equal(left, control.getMoneyReduction(), 1e-6);
        // The reset comes exactly at 5000, not at 4999, and moves the next one by a day: 5000 +
        // 86,400,000.
        control.i.d.serverTime = 5000;
        control.checkReset();
        Assert.Equal((1, 86_405_000), (control.getMoneyReduction(), control.i.d.db.Long("gameSettings", "resControl", "resetUntil")));
    }

    [Theory]
    [InlineData(9, 0.2)]
    [InlineData(5, 0.2)]
    [InlineData(3, 0.6)]
    [InlineData(1, 1)]
    [InlineData(-3, 1)]
    public void The_share_that_a_raid_takes_depends_on_how_much_smaller_the_targets_palace_is(int target, double share)
    {
        // A target of level 3 is 2 below palace 5, so 20% is multiplied by 3, which gives 0.6.
        // Larger targets count like equal ones, and the share stays at 1 for -3, which lies beyond
        // the table.
        Assert.Equal((share, share / 2), (Math.Round(Control().getResRobPercent(target), 5), Math.Round(Control().getCivRobPercent(target), 5)));
        Assert.Equal(0, Control(6).getResRobPercent(target));
    }

    /// <summary>
    /// 60 fits tiers 1 and 2, and the lower one wins. 250 falls into the gap between 200 and 300. A
    /// max of 0 leaves tier 3 open at the top.
    /// </summary>
    [Theory]
    [InlineData(9, 0)]
    [InlineData(60, 1)]
    [InlineData(200, 2)]
    [InlineData(250, 0)]
    [InlineData(9_999_999, 3)]
    public void The_tier_of_a_players_honor_decides_his_reward_and_his_limit(int honor, int reward) => Assert.Equal((reward, reward == 1 ? 7 : 0), (Control().getHonorRewards(honor), Control().getHonorLimit(honor)));

    [Fact]
    public void A_player_with_a_half_full_store_counts_as_rich()
    {
        var control = Control();
        Assert.False(control.isHighResourcePlayer());
        // This raises money from 49 to 50 of 100. The material store, with 0 of 0, must not count
        // as full.
        control.i.d.db["playerInfo"]["money"]["curPoints"].IncNumber(1);
        Assert.True(control.isHighResourcePlayer());
    }

    /// <summary>
    /// The barracks have level 4. Battle 2 is open (2) because battle 1 is won and its row asks for
    /// level 4. Battle 4 is closed (3) because the row of battle 3 asks for level 5, and battle 5
    /// because battle 4 isn't won. Battles already won give 1.
    /// </summary>
    [Fact]
    public void A_campaign_battle_opens_when_the_previous_one_is_won_and_the_barracks_are_large_enough() =>
        Assert.Equal([1, 2, 1, 3, 3], new[] { 1, 2, 3, 4, 5 }.Select(new AI { i = Control().i }.getBattleStatus));
}
