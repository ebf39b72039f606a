/*
 * Tests how the model changes modes and works out payouts over cycles of twelve rounds. Each bet
 * adds to running totals and moves the round index on once setReactionMode or determineMode has
 * been called, and the payout depends on the mode and on those totals.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public sealed class BehaviorReactionTests
{
    /// <summary>
    /// The fixed seed makes the draws repeatable. xUnit creates a new instance for each test case,
    /// so no totals carry over.
    /// </summary>
    private readonly BehaviorReaction model = new SceneObject(new Stage { Random = new Random(5) }, "model").Add<BehaviorReaction>();

    [Fact]
    public void Starting_the_model_plays_eight_cycles_and_four_rounds()
    {
        model.OnStarted();
        Assert.Equal((8, 4, 20f), (model.totalRounds, model.roundIndex, model.sumInput));
        // No mode has been chosen since the start, and this bet leaves the index at 4.
        model.doBet(5);
        Assert.Equal(4, model.roundIndex);
    }

    /// <summary>
    /// A thrust is two rounds that pay little, and then one that pays a lot. A moan is two rounds that pay about as much as the bet, and then one of pure
    /// chance.
    /// </summary>
    [Theory]
    [InlineData("thrust", 0.02f, 0.6f, 3f, 5f)]
    [InlineData("moan", 0.8f, 1.4f, 0.02f, 1.98f)]
    public void After_six_rounds_of_a_cycle_a_thrust_or_a_moan_may_begin(string mode, float low, float high, float lowest, float highest)
    {
        for (var tries = 0; tries < 50; tries++)
        {
            model.roundIndex = 0;
            for (var round = 0; round < 6; round++)
            {
                model.determineMode();
                Assert.Equal(round == 0, model.isZeroSumOn);
                model.doBet(10);
            }
            model.determineMode();
            // Chance may bring the other mode or none, so the next try starts again from index 0.
            if (!(mode == "thrust" ? model.isThrustOn : model.isMoanOn)) continue;
            for (var round = 0; round < 2; round++)
            {
                model.doBet(10);
                Assert.InRange(model.output, 10 * low, 10 * high);
            }
            model.doBet(10);
            Assert.InRange(model.output, 10 * lowest, 10 * highest);
            // Six rounds and the three of the mode make 9.
            Assert.Equal((true, 9), (model.isZeroSumOn, model.roundIndex));
            model.setReactionMode("rest");
            Assert.True(model.isZeroSumOn);
            return;
        }
        Assert.Fail($"No {mode} began in 50 cycles");
    }

    [Fact]
    public void Each_round_of_a_cycle_makes_up_for_what_the_player_has_lost_so_far()
    {
        model.setReactionMode("foreplaySoft");
        model.doBet(100);
        for (var round = 1; round < 12; round++)
        {
            // The totals are read first because the bet changes them. With 300 staked and 240 won,
            // the revision is 60 / 300 = 0.2.
            var (staked, won) = (model.sumInput, model.sumOutput);
            model.doBet(100);
            Assert.Equal((staked - won) / staked, model.randomLocalRevision);
        }
        Assert.Equal((0, 1, 0f), (model.roundIndex, model.totalRounds, model.sumOutput));
        // If nothing has been staked, the quotient above is 0 / 0, which is NaN for floats.
        model.doBet(0);
        model.doBet(0);
        Assert.True(float.IsFinite(model.output));
    }
}
