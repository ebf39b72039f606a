/*
 * Writes bonuses into the game state and checks the factors, prices and times that the buff
 * manager makes of them. Enact and Join call updateResourceBuff after each change, as a test must
 * do when it edits such data itself; boosts and the king's bonus are read without that step. The
 * clock stands still at Now, so every end time and absence is given relative to it.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>How the council, the brotherhood, the king and boosts change production, prices and building times.</summary>
public class ProductionBuffTests
{
    private const long Now = 1_000_000_000_000, Hour = 3_600_000;

    private readonly GameState game = BattleWorld.Game();

    public ProductionBuffTests() => game.d.serverTime = Now;

    private BuffManager Buffs => game.bm;

    /// <summary>
    /// Only status 1 puts a policy into force; 0 and 2 leave it without effect. Policies enacted
    /// earlier remain in the state.
    /// </summary>
    private void Enact(int policy, int status, int percent)
    {
        var policies = game.d.db["councils"]["current"]["policies"];
        policies.SetField("policy" + policy, XSONObject.obj.With(("status", status), ("funcNum", percent)));
        Buffs.updateResourceBuff();
    }

    /// <summary>
    /// The buff works only if the player's foreign ministry has at least the level that the buff
    /// requires.
    /// </summary>
    private void Join(int buff, int factor, int level, int ministry, int ministryNeeded)
    {
        game.d.db["interact"].SetField("ubid", "b1");
        game.d.db["buildings"].SetField("foreignMinistryLv", ministry);
        game.d.db.SetField("brotherhood", XSONObject.obj.With(("memberBuff", XSONObject.obj.With(
            (buff.ToString(), XSONObject.obj.With(("factor", factor), ("curLv", level), ("unlockForeignMinistryLv", ministryNeeded)))))));
        Buffs.updateResourceBuff();
    }

    [Fact]
    public void A_policy_has_an_effect_only_while_it_is_in_force()
    {
        foreach (var policy in new[] { 2, 6, 10, 12, 16 }) Enact(policy, 0, 50);
        // Without a bonus, the training buff is 1 because it is a factor for the price, while the
        // others are 0 because they are added.
        Assert.Equal((1, false, 0, 0, 0), (Buffs.getTSTrainBuff(), Buffs.isTSTrainBuffValid(), Buffs.getMaterialPolicyBuff(), Buffs.getMoneyPolicyBuff(), Buffs.getCasinoBuff()));
        Enact(2, 1, 30);
        Assert.Equal(0.7f, Buffs.getTSTrainBuff());
        Enact(16, 1, 10);
        // Policy 2 is still in force with 30 percent, but policy 16 takes its place: the result is
        // 0.9, not 0.6 or 0.63.
        Assert.Equal(0.9f, Buffs.getTSTrainBuff());
        Enact(12, 1, 15);
        Assert.Equal((0.15f, true, false), (Buffs.getMoneyProductBuff(), Buffs.isMoneyPolicyBuffValid(), Buffs.isMaterialPolicyBuffValid()));
        Enact(12, 2, 15);
        Assert.Equal(0, Buffs.getMoneyProductBuff());
        Enact(6, 1, 25);
        // 10 * 1.25 is 12.5, which becomes 12.
        Assert.Equal(12, Buffs.getCasinoResourceFinal(10));
    }

    /// <summary>
    /// Halves are rounded to the even number, so 3 at half price costs 1.5, then 2, and 5 costs
    /// 2.5, also 2. A price of 1 would round to 0 but is kept at 1, because only a discount of 100
    /// percent or more, or a price of 0, makes training free.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(0, 50, 0)]
    [InlineData(1, 50, 1)]
    [InlineData(3, 50, 2)]
    [InlineData(5, 50, 2)]
    [InlineData(5, 100, 0)]
    [InlineData(5, 120, 0)]
    public void Training_is_free_only_with_a_discount_of_at_least_100_percent(int price, int percent, int paid)
    {
        Enact(16, 1, percent);
        Assert.Equal(paid, Buffs.getTSTrainFinal(price));
    }

    /// <summary>
    /// Factor 50 times level 4 makes 200, which stands for 2 percent: 1234 * 1.02 is 1258.68,
    /// rounded to 1259. With ministry 5 where 6 is needed, the strength stays at 1234.
    /// </summary>
    [Theory]
    [InlineData(5, 5, 1259)]
    [InlineData(5, 6, 1234)]
    public void The_brotherhood_strengthens_strategies(int ministry, int needed, int strength)
    {
        game.d.db["strategies"]["WindMiss"].SetField("raw", 1234);
        Join(9, 50, 4, ministry, needed);
        Assert.Equal(strength, game["strategies.WindMiss.strength"]);
        Assert.True(game.sync.playerData.Flag("withStrategy"));
        game.d.db["interact"].SetField("ubid", "");
        // The strength is worked out from "raw" each time, so leaving the brotherhood restores
        // 1234 and repeated updates don't add up.
        Buffs.updateResourceBuff();
        Assert.Equal(1234, game["strategies.WindMiss.strength"]);
    }

    /// <summary>On the server, battles know only how strong a strategy is now, not its original strength.</summary>
    [Fact]
    public void A_strategy_whose_original_strength_is_unknown_keeps_its_strength()
    {
        game.d.db["strategies"].SetField("WindMiss", XSONObject.obj.With(("strength", 40)));
        Buffs.updateResourceBuff();
        Assert.Equal(40, game["strategies.WindMiss.strength"]);
    }

    /// <summary>
    /// 11,107 seconds are 3 hours, 5 minutes and 7 seconds. In the last second after the end, the
    /// boost still counts but the time shown stays at zero. The last case sets the end time to 0,
    /// as for a player without a boost.
    /// </summary>
    [Theory]
    [InlineData(11_107_000, 1, "Boost100 3:5:7")]
    [InlineData(0, 1, "Boost100 0:0:0")]
    [InlineData(-999, 1, "Boost100 0:0:0")]
    [InlineData(-1000, 0, "NotBoosting")]
    [InlineData(-Now, 0, "NotBoosting")]
    public void A_boost_ends_one_second_after_its_time_is_up(long left, int buff, string told)
    {
        game.lng = new GameState.Keys();
        foreach (var resource in new[] { "money", "civilizationRes" }) game.d.db["playerInfo"][resource].SetField("doubleUntil", Now + left);
        Assert.Equal((buff, 2 * buff, told), (Buffs.getMoneyProductBuff(), Buffs.getCivResProductBuff(), Buffs.getMoneyDoubleBuffInfo()));
    }

    [Fact]
    public void The_city_goes_on_producing_while_the_player_is_away()
    {
        // Unfinished units are dropped: 59,999 ms are 59 seconds but no full minute.
        Assert.Equal((0, 59), (Buffs.getMoneyOfflineMinutes(Now - 59_999, Now), Buffs.getTimeSandOfflineSeconds(Now - 59_999, Now)));
        // A last visit that lies in the future gives 0, not a negative time.
        Assert.Equal(0, Buffs.getMaterialOfflineMinutes(Now + Hour, Now));
        Enact(12, 1, 50);
        // Half as much again turns 5 minutes into 7.5 and 3 into 4.5. Rounding halves to the even
        // number makes them 8 and 4.
        Assert.Equal((8, 4), (Buffs.getMoneyOfflineMinutes(Now - 300_000, Now), Buffs.getMoneyOfflineMinutes(Now - 180_000, Now)));
        // A boost that is still running when the player comes back counts for his whole absence.
        game.d.db["playerInfo"]["timeSand"].SetField("doubleUntil", Now + 1);
        game.d.db["playerInfo"]["material"].SetField("doubleUntil", Now - Hour);
        // Three hours are 10,800 seconds, and the running boost triples them to 32,400. The
        // material boost ended an hour ago, so its two hours within the absence earn nothing extra
        // and 180 plain minutes remain.
        Assert.Equal((32_400, 180), (Buffs.getTimeSandOfflineSeconds(Now - 3 * Hour, Now), Buffs.getMaterialOfflineMinutes(Now - 3 * Hour, Now)));
    }

    /// <summary>
    /// The two discounts are added: 10 + 20 percent leaves 0.7. A package that ended 1 ms ago no
    /// longer counts, which leaves 0.9, and 60 + 50 percent stops at 0 instead of going below. The
    /// king's military bonus doesn't apply to the bank, where the package alone gives 0.7.
    /// </summary>
    [Theory]
    [InlineData("Camp", 10, 20, 0, 0.7)]
    [InlineData("Camp", 10, 20, -1, 0.9)]
    [InlineData("Camp", 60, 50, 1, 0)]
    [InlineData("Bank", 10, 30, 1, 0.7)]
    public void The_kings_bonus_and_a_package_from_the_shop_shorten_the_building_time(string type, int king, int package, long left, double factor)
    {
        Buffs.kingPolicyBuff = XSONObject.obj.With(("militaryBuildingTimeBuff", king), ("trainMoneyBuff", 120));
        game.d.db["gameSettings"]["itemControlV2"]["ReduceBuildingTime"].SetField("effect", package);
        game.d.db["playerInfo"].SetField("advancedBuff", XSONObject.obj.With(("ReduceBuildingTime", Now + left)));
        Assert.Equal(factor, Buffs.getKingBuildingTimeBuff(type), 1e-6);
        // A discount of 120 percent is likewise limited to a factor of 0, and a bonus that the
        // king hasn't set leaves the factor at 1.
        Assert.Equal((0, 1), (Buffs.getKingTrainMoneyBuff(), Buffs.getKingEvolveTimeBuff()));
    }
}
