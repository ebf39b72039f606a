using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A battle against a member of the brotherhood with which the player's own is at war.</summary>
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
    /// Uses up one of the player's battles. This isn't called for a battle that was fought before the game was last started: it comes without
    /// its report, and the brotherhood's record already includes it.
    /// </summary>
    public override void takeReply(XSONObject report, BSONObject reply) => i.decBroWarChance();

    public override bool search(string id)
    {
        i.getBroMemberMatch(id);
        return true;
    }

    /// <summary>
    /// The brotherhood pays the loot. It depends on what the weaker of the two armies risks, so whoever chases off a few soldiers wins little.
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
