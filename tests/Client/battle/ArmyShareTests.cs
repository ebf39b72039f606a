using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>The bar between two armies tells beforehand who usually wins.</summary>
[Collection(ClientTrees.Name)]
public sealed class ArmyShareTests
{
    private const int Battles = 100;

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
        for (var places = 40.0; places < 1000; places *= 1.25)
        {
            var rival = game.Opponent(barrack, places);
            game.playerMatchList = XSONObject.obj.With(("rival", rival));
            var (share, won) = (game.getArmyShare("normal", "rival"), 0);
            for (var battle = 0; battle < Battles; battle++)
            {
                game.Fight(rival);
                if (game.f.o.lostPercentage >= game.getStarRate(1) / 100f) won++;
            }
            if (share > 0.65) Assert.True(won > Battles / 2, $"{share:0%} against {places:0} places, but {won} victories");
            if (share < 0.35) Assert.True(won < Battles / 2, $"{share:0%} against {places:0} places, but {won} victories");
            (lowest, highest) = (Math.Min(lowest, share), Math.Max(highest, share));
        }
        Assert.True(lowest < 0.3 && highest > 0.8);
    }

    [Fact]
    public void A_look_at_an_opponent_takes_no_soldiers_from_either_side()
    {
        var game = BattleWorld.Game();
        game.d.db.Arm(3, 100);
        var rival = game.Opponent(3, 100);
        rival["playerInfo"].SetField("militaryReduce", 50);
        game.playerMatchList = XSONObject.obj.With(("rival", rival));
        var (own, other) = (count(game.d.db), count(rival));
        var share = game.getArmyShare("normal", "rival");
        Assert.Equal((own, other), (count(game.d.db), count(rival)));
        Assert.Equal(share, game.getArmyShare("normal", "rival"));

        static long count(XSONObject record) => Names.Units.Sum(type => record["units"].Long(type, "own"));
    }
}
