/*
 * Compares the share of the bar that the game predicts with the results of simulated battles. Each
 * test walks from small camps to large ones, asks for the share at each size and fights a series
 * of battles there. Clear predictions have to agree with the majority of the results, while shares
 * between 0.35 and 0.65 are left open. At the end, the lowest and highest shares show whether the
 * walk covered both weak and strong positions.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>The bar between two armies says in advance who will probably win.</summary>
[Collection(ClientTrees.Name)]
public sealed class ArmyShareTests
{
    /// <summary>
    /// Battles with the same armies can end differently, so a majority of 40 is compared and not a
    /// single result.
    /// </summary>
    private const int Battles = 40;

    [Theory]
    [InlineData(3, "all")]
    [InlineData(3, "lightInfantry")]
    [InlineData(3, "cavalry")]
    [InlineData(8, "all")]
    [InlineData(8, "heavyInfantry")]
    [InlineData(16, "navy")]
    public void Whoever_has_more_of_the_bar_usually_wins(int barrack, string only)
    {
        var game = BattleWorld.Game();
        game.d.db.Arm(barrack, 400, only == "all" ? null : only);
        var (lowest, highest) = (1f, 0f);
        // Growing by a factor gives ten sizes from 40 to about 826 places, close together where
        // camps are small.
        for (var places = 40.0; places < 1000; places *= 1.4)
        {
            var rival = game.Opponent(barrack, places);
            // getArmyShare finds the opponent by his key in this list, so it has to be filled
            // first.
            game.playerMatchList = XSONObject.obj.With(("rival", rival));
            var (share, won) = (game.getArmyShare("normal", "rival"), 0);
            for (var battle = 0; battle < Battles; battle++)
            {
                game.Fight(rival);
                // A victory takes at least one star, that is, the share of losses at which the
                // first star is given.
                if (game.f.o.lostPercentage >= game.getStarRate(1) / 100f) won++;
            }
            if (share > 0.65) Assert.True(won > Battles / 2, $"{share:0%} of the bar against camps with {places:0} places, but only {won} victories in {Battles} battles");
            if (share < 0.35) Assert.True(won < Battles / 2, $"{share:0%} of the bar against camps with {places:0} places, but {won} victories in {Battles} battles");
            (lowest, highest) = (Math.Min(lowest, share), Math.Max(highest, share));
        }
        // Without this check, a bar that stays near the middle would pass, because neither
        // condition in the loop would ever apply.
        Assert.True(lowest < 0.3 && highest > 0.8);
    }

    /// <summary>A city falls when half of its garrison is gone. If earlier attacks have weakened the garrison, a smaller army is enough.</summary>
    [Theory]
    [InlineData(1, 1)]
    [InlineData(3, 1)]
    [InlineData(3, 0.7)]
    public void The_bar_says_whether_an_army_will_take_a_city(int stars, double left)
    {
        var game = BattleWorld.Game();
        var (whole, garrison) = (Garrisons.Of(stars), Garrisons.Of(stars));
        // Only the garrison is reduced, and whole keeps the full strength for comparison.
        // Fractions of a soldier are cut off.
        foreach (var soldiers in garrison.list) soldiers.SetField("own", (long)(soldiers["own"].n * left));
        var (sent, guards) = (Troops.Value(whole), Troops.Value(garrison));
        var (lowest, highest) = (1f, 0f);
        for (var places = 100.0 * stars; places < 8000 * stars; places *= 1.5)
        {
            game.d.db.Arm(stars == 1 ? 4 : 12, places);
            var (share, won) = (game.getSiegeShare(game.d.db["units"], Troops.Shown(garrison).ToXSONObject(), Troops.Shown(whole).ToXSONObject()), 0);
            for (var battle = 0; battle < Battles; battle++)
            {
                var city = game.Opponent(1, 1);
                // Each battle gets its own copy, so losses in one don't weaken the garrison for
                // the next.
                city.SetField("units", garrison.Copy().ToXSONObject());
                game.f.initNormalPVP(game.d.db, city, "worldWar", "x", false);
                game.f.toBattle();
                // Earlier losses count too. If a garrison worth 1000 is down to 700, 300 are
                // already gone, and the city falls once this battle destroys another 200.
                if (sent - guards + game.f.o.lostValue >= sent / 2) won++;
            }
            if (share > 0.65) Assert.True(won > Battles / 2, $"{share:0%} of the bar with camps of {places:0} places, but only {won} victories in {Battles} battles");
            if (share < 0.35) Assert.True(won < Battles / 2, $"{share:0%} of the bar with camps of {places:0} places, but {won} victories in {Battles} battles");
            (lowest, highest) = (Math.Min(lowest, share), Math.Max(highest, share));
        }
        Assert.True(lowest < 0.3 && highest > 0.8);
    }

    [Fact]
    public void Looking_at_an_opponent_costs_neither_side_any_soldiers()
    {
        var game = BattleWorld.Game();
        game.d.db.Arm(3, 100);
        var rival = game.Opponent(3, 100);
        rival["playerInfo"].SetField("militaryReduce", 50);
        game.playerMatchList = XSONObject.obj.With(("rival", rival));
        var (own, other) = (count(game.d.db), count(rival));
        var share = game.getArmyShare("normal", "rival");
        Assert.Equal((own, other), (count(game.d.db), count(rival)));
        // Asking again has to give the same share, so the estimate may neither change the armies
        // nor vary by chance.
        Assert.Equal(share, game.getArmyShare("normal", "rival"));

        static long count(XSONObject record) => Names.Units.Sum(type => record["units"].Long(type, "own"));
    }
}
