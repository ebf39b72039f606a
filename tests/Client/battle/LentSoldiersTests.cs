/*
 * Fights the same battle twice in one game, first with 30 own light infantry on each side and then
 * with 12 borrowed soldiers added to both, and compares the two reports. Lend writes the borrowed
 * troop into the player record itself, so the baseline value has to be taken before it is called.
 * The second test checks that militaryReduce shrinks the borrowed troop alike in the battle
 * preview and in the legion that takes the field.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Soldiers borrowed from the brotherhood fight for attackers and defenders, and reports list their losses separately.</summary>
[Collection(ClientTrees.Name)]
public sealed class LentSoldiersTests
{
    private const int Own = 30, Lent = 12;

    [Theory]
    [InlineData("normal", true)]
    [InlineData("target", true)]
    // In a war of brotherhoods, the player who is attacked loses no borrowed soldiers.
    [InlineData("broWar", false)]
    public void Lent_soldiers_fight_as_a_legion_of_their_own(string mode, bool isDefenderRobbed)
    {
        var game = BattleWorld.Game();
        game.d.db.Arm(1, Own, "lightInfantry");
        var defender = game.Opponent(1, Own, "lightInfantry");
        // One defender record goes into both match lists and becomes the target, so the same setup
        // serves all three modes.
        game.playerMatchList = game.broMatchList = XSONObject.obj.With(("rival", defender));
        game.targetPlayer = defender;
        var value = Fight().Long("attackerTotalValue");
        foreach (var record in new[] { game.d.db, defender }) Lend(record);

        var report = Fight();
        // The value grows with the number of heads: (30 + 12) / 30 makes 1.4 times the baseline.
        // Multiplying first keeps the integer division from cutting 42 / 30 down to 1.
        Assert.Equal(value * (Own + Lent) / Own, report.Long("attackerTotalValue"));
        Assert.Equal((Lent, Lent), (report.Long("attackerUnits", "broArmy", "own"), report.Long("defenderUnits", "broArmy", "own")));
        var (own, lent, others) = (game.f.i.legions[0], game.f.i.legions[1], game.f.o.legions);
        Assert.Equal(((int)own.totalLost, (int)lent.totalLost), (report.Int("unitsLost", "lightInfantry"), report["broUnitsLost"][0].Int()));
        Assert.InRange((int)lent.totalLost, 1, Lent);
        // The war value and the released population count own losses only, so borrowed soldiers
        // who fall appear in neither.
        Assert.Equal(report.Long("unitsLost", "lightInfantry") * own.Price, report.Long("warValue"));
        Assert.Equal(report.Int("unitsLost", "lightInfantry") * game.getUnitPopulationByTypePhase("lightInfantry", 1), report.Int("populationRelease"));
        // The null-conditional lookup gives null when the report has no such entry, which is what
        // broWar has to produce.
        Assert.Equal(isDefenderRobbed ? (int)others[1].totalLost : null, report.At("defenderBroUnitsLost")?[0].Int());

        XSONObject Fight()
        {
            game.f.initNormalPVP(game.d.db, defender, mode, "rival", false);
            game.f.toBattle();
            return game.f.generateBattleFinale(10, false);
        }
    }

    [Fact]
    public void A_defender_who_hides_half_of_his_army_also_hides_half_of_his_borrowed_soldiers()
    {
        var game = BattleWorld.Game();
        game.d.db.Arm(1, Own);
        var defender = Lend(game.Opponent(1, Own));
        defender["playerInfo"].SetField("militaryReduce", 50);
        game.playerMatchList = XSONObject.obj.With(("rival", defender));
        // The reduction is a percentage: 50 leaves 6 of the 12.
        Assert.Equal(Lent / 2, game.getBattleUnitsInfo("normal", "rival").Int("broArmyNr"));
        game.f.initNormalPVP(game.d.db, defender, "normal", "rival", false);
        Assert.Equal(Lent / 2, (int)game.f.o.legions[^1].Num);
    }

    private static XSONObject Lend(XSONObject record)
    {
        // A copy of the own troop gives the borrowed one the same stats; then only its type and
        // number are set.
        var army = record["units"]["lightInfantry"].deepClone();
        army.path = null;
        record["units"].SetField("broArmy", army.Set(("unitType", "lightInfantry"), ("own", Lent)));
        return record;
    }
}
