using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A battle against a member of the brotherhood that the player's brotherhood is at war with.</summary>
public sealed class BroWarBattle : BattleKind
{
    public override XSONObject offer => i.broMatchList;
    public override bool hurts => true;
    public override BattleLook look { get; } = new("BroWar") { Opponent = OpponentLook.Brotherhood, Price = BattlePrice.Free, Search = true, FreeNotice = true };
    public override SceneObject home => u.broWarUI;
    public override string attackLine => "BroWarAtk";
    public override string defenseLine => "BroWarDefense";

    public override void attack(string id) => send(id);

    public override void countAttack()
    {
        player["broBattleCount"].IncNumber(1);
        i.updateQuests();
        i.getRandomRewards("broWar");
    }

    /// <summary>
    /// Counts the battle in this device's copy of the brotherhood's record. This isn't called if the game was restarted and received the report at
    /// the log-in instead of in the reply: the record that came with the log-in already counts the battle.
    /// </summary>
    public override void takeReply(XSONObject report, BSONObject reply) => i.decBroWarChance();

    public override bool search(string id)
    {
        i.getBroMemberMatch(id);
        return true;
    }

    /// <summary>
    /// The loot isn't taken from the opponent. It depends on the value of the weaker army, so a victory over a few soldiers brings little.
    /// </summary>
    public override XSONObject getLoot(BattleLoot loot, string id)
    {
        var risked = offer.At(id) is { } other ? Math.Min(loot.Risked, loot.RiskedBy(i.calcArmyValue(other))) : loot.Risked;
        var share = (int)(i.d.db.Int("gameSettings", "pvpControl", "broBattleBonus") / 100f * (double)Round.ToInt(risked));
        return loot.Of(share, share, 0);
    }

    public override void addSides(XSONObject report)
    {
        if (i.isBrotherhoodInWar() && i.getOppUBID() is { Length: > 0 } opponents) report.With(("ubid", i.getUBID()), ("oppUBID", opponents));
    }
}
