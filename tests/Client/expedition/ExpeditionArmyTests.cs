using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class ExpeditionArmyTests
{
    /// <summary>What gems have bought counts on the road as it does in the server's battles.</summary>
    [Fact]
    public void Boosters_strengthen_an_expedition()
    {
        var game = BattleWorld.Game();
        game.d.db.Arm(1, 50);
        var plain = Fight();
        game.d.db["buff"].Set(("lightInfantryAtk1Day", game.d.serverTime + 1000), ("allHealth7Day", game.d.serverTime + 1000));
        var boosted = Fight();
        Assert.Equal(0.2f, boosted.Attack - plain.Attack, 0.0001f);
        Assert.Equal(0.2f, boosted.Health - plain.Health, 0.0001f);

        (float Attack, float Health) Fight()
        {
            game.f.initNormalPVP(game.d.db, game.Opponent(1, 20), "expedition", "x", false);
            game.f.toBattle();
            return (game.f.i.unitAtkBuff[0], game.f.i.unitHealthBuff[0]);
        }
    }
}
