using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class ExpeditionArmyTests
{
    /// <summary>
    /// The order itself says whether the player can pay, and whether there is space for the soldiers. Neither is checked again: a player who has lost some
    /// money since he gave the order pays all that he has left.
    /// </summary>
    [Theory]
    [InlineData("", true, 0, 3)]
    [InlineData(""","populationCheck":false""", false, 50, 0)]
    public void Soldiers_are_trained_and_paid_for_only_if_there_is_space(string room, bool done, long money, long soldiers)
    {
        var game = BattleWorld.Game();
        var player = game.d.db["playerInfo"];
        player["money"].SetField("curPoints", 50);
        player.SetField("expedition", XSONObject.obj.With(("units", XSONObject.obj)));
        game.resetExpeditionUnits();
        var order = new XSONObject($$"""{"resourceCheck":true,"timeSandCheck":true{{room}},"totalResourceCost":60,"totalTimeSandCost":0,"cavalryAmount":3}""");
        Assert.Equal(done, game.expeditionTrain(order));
        Assert.Equal((money, soldiers), (game["playerInfo.money.curPoints"], game["playerInfo.expedition.units.cavalry.own"]));
    }

    /// <summary>Checks a promise that players read on the screen where they train an expedition's army.</summary>
    [Theory]
    [InlineData(1, 9, 10)]
    [InlineData(0.5, 5, 8)]
    public void An_army_that_would_fill_the_camps_usually_beats_all_ten_opponents_while_half_as_many_soldiers_beat_about_six(double part, int least, int most)
    {
        const int Barrack = 8, Camps = 2000;
        var game = BattleWorld.Game();
        game.d.db.Arm(Barrack, Camps * part);
        var won = 0;
        while (won < 10)
        {
            game.f.initNormalPVP(game.d.db, game.Opponent(Barrack, 0.05 * (won + 1) * Camps), "expedition", "x", false);
            game.f.toBattle();
            var result = game.f.getExpeditionResult();
            foreach (var type in result["unitsLost"].keys) game.d.db["units"][type]["own"].IncNumber(-result.Long("unitsLost", type));
            if (result.Int("stars") < 1) break;
            won++;
        }
        Assert.InRange(won, least, most);
    }

    /// <summary>Expeditions are fought on the device, but boosters must have the same effect as in the server's battles.</summary>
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
