/*
 * Checks the rules and the balance of the battle code by fighting many battles and comparing the
 * losses of both sides. Arm equips the player, Opponent builds the enemy and Fight leaves the
 * results in game.f, where i is the attacking army and o the defending one. The random numbers are
 * seeded, so a run can be repeated, and the limits apply to sums over many battles rather than to
 * a single one. One test replaces the random numbers with a recorder to pin down the order in
 * which they are drawn.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

public class BattleTests
{
    [Fact]
    public void The_stronger_an_army_is_the_more_often_it_wins()
    {
        var game = BattleWorld.Game();
        var (shares, won) = (new List<double>(), new List<int>());
        foreach (var strength in new[] { 0.5, 0.75, 1, 1.5, 2, 3 })
        {
            double attacker = 0, defender = 0;
            const int battles = 60;
            var victories = 0;
            for (var battle = 0; battle < battles; battle++)
            {
                // Goes through the levels 1 to 22. With 60 battles, levels 1 to 16 come up three
                // times and the rest twice.
                var level = 1 + battle % 22;
                game.d.db.Arm(level, 1000 * strength);
                game.Fight(game.Opponent(level, 1000));
                foreach (var army in new[] { game.f.i, game.f.o })
                    foreach (var legion in army.legions)
                    {
                        Assert.InRange<int>(legion.totalLost, 0, legion.Num);
                        // No soldier may vanish or appear: those left and those lost add up to the
                        // legion's size.
                        Assert.Equal((int)legion.Num, legion.Current + legion.totalLost);
                    }
                attacker += game.f.i.lostPercentage;
                defender += game.f.o.lostPercentage;
                // A victory means at least one star, and the setting gives the percentage of
                // losses needed for it.
                if (game.f.o.lostPercentage >= game.d.db.Int("gameSettings", "pvpControl", "s1Rate") / 100f) victories++;
            }
            // The defender's share of the losses of both sides: if the attackers lost 20 and the
            // defenders 60, it is 0.75.
            shares.Add(defender / (attacker + defender));
            won.Add(victories);
        }
        // A list that equals its sorted self never falls, though neighbors may be equal.
        Assert.Equal(shares.Order(), shares);
        Assert.Equal(won.Order(), won);
        // At half the strength nobody wins, at equal strength between 16 and 44 of 60 battles are
        // won, and at triple strength all of them.
        Assert.True(won[0] == 0 && won[2] is > 15 and < 45 && won[^1] == 60, string.Join(" ", won));
    }

    [Fact]
    public void Each_kind_of_soldier_is_worth_the_space_it_takes_up()
    {
        var game = BattleWorld.Game();
        foreach (var type in Names.Units)
        {
            double attacker = 0, defender = 0;
            for (var battle = 0; battle < 30; battle++)
            {
                // One type alone fills the same 1,000 places as the mixed army it meets.
                game.d.db.Arm(22, 1000, type);
                game.Fight(game.Opponent(22, 1000));
                attacker += game.f.i.lostPercentage;
                defender += game.f.o.lostPercentage;
            }
            Assert.InRange(defender / attacker, 0.5, 2);
        }
    }

    [Theory]
    [InlineData(8)]
    [InlineData(15)]
    [InlineData(22)]
    public void Each_kind_of_soldier_is_worth_its_price(int barrackLevel)
    {
        var game = BattleWorld.Game();
        // Types with phase 0 are left out.
        foreach (var (type, unit) in GameTables.Soldiers(barrackLevel, 1000).Where(soldiers => soldiers.Unit.Phase > 0))
        {
            double attacker = 0, defender = 0;
            for (var battle = 0; battle < 40; battle++)
            {
                var opponent = game.Opponent(barrackLevel, 1000);
                var soldiers = game.d.db.Arm(barrackLevel, 1000, type)["units"][type];
                // Replaces the number that Arm chose by as many soldiers as the opponent's army is
                // worth: at a value of 50,000 and a price of 100, that makes 500.
                soldiers.SetField("own", game.calcArmyValue(opponent) / game.calculatePrice((int)unit.Atk, (int)unit.Health));
                game.Fight(opponent);
                attacker += game.f.i.lostPercentage;
                defender += game.f.o.lostPercentage;
            }
            Assert.InRange(defender / attacker, 0.7, 1.6);
        }
    }

    [Fact]
    public void A_round_uses_its_random_numbers_in_a_fixed_order()
    {
        var game = BattleWorld.Game();
        var draws = new Draws();
        game.f.dealer = () => draws;
        game.d.db.Arm(2, 100);
        // A single round without extra ones keeps the list of draws short.
        game.d.db["gameSettings"]["pvpControl"].SetField("battleRounds", 1);
        game.d.db["gameSettings"]["pvpControl"].SetField("extraRoundMin", 0);
        game.Fight(game.Opponent(1, 100));

        // One number opens the round. Then come seven for the attack of each legion on both sides, and one for the defense of each. At the end, each legion
        // of the attackers uses one number to decide whether it strikes, and one more for each strike.
        const string legion = "[1,100) [0,100) real [0,100) [0,100) [0,100) [0,100)";
        // The attacker has two legions and the defender one. After the opening number come 3 times
        // 7 for the attacks and 3 for the defense. Then both attacking legions draw once to decide
        // and once for a single strike.
        Assert.Equal($"real {legion} {legion} {legion} [0,100) [0,100) [0,100) [0,100) real [0,100) real", string.Join(" ", draws.Calls));
    }

    /// <summary>
    /// At most 90 percent can be hidden, and halves are rounded to the even number: 3.5 soldiers
    /// become 4, but 2.5 become 2 and 0.5 becomes 0. With 95 percent, a tenth of 25 still remains,
    /// which is 2.5 and so 2.
    /// </summary>
    [Theory]
    [InlineData(100, 0, 100)]
    [InlineData(7, 50, 4)]
    [InlineData(5, 50, 2)]
    [InlineData(25, 95, 2)]
    [InlineData(5, 90, 0)]
    public void A_defender_hides_part_of_his_soldiers(long own, int hidden, long met)
    {
        var game = BattleWorld.Game();
        var opponent = game.Opponent(1, own);
        opponent["playerInfo"].SetField("militaryReduce", hidden);
        game.d.db.Arm(1, 10);
        game.Fight(opponent);
        Assert.Equal(met, game.f.o.legions.Sum(army => (int)army.Num));
    }

    [Fact]
    public void If_the_attackers_accuracy_is_zero_only_a_tenth_of_the_damage_to_either_side_counts()
    {
        var game = BattleWorld.Game();
        game.d.db.Arm(1, 100)["units"]["lightInfantry"].SetField("atkAccuracy", 0);
        game.Fight(game.Opponent(1, 10));
        Assert.Equal(0.1f, game.f.i.validRatio);
    }

    [Fact]
    public void The_largest_battleships_strike_too() => Assert.NotNull(Targets.Of(Array.IndexOf(Names.Units, "navy"), 3));

    /// <summary>
    /// Records the range of each draw and answers with fixed values, so the course of the round
    /// depends on the armies alone. Only the two kinds of draws overridden here are recorded.
    /// </summary>
    private sealed class Draws : Random
    {
        public readonly List<string> Calls = [];

        public override int Next(int minValue, int maxValue)
        {
            Calls.Add($"[{minValue},{maxValue})");
            // The upper limit is exclusive, so this is the highest number allowed.
            return maxValue - 1;
        }

        public override double NextDouble()
        {
            Calls.Add("real");
            return 0.5;
        }
    }
}
