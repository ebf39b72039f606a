namespace Quorvel.Client;

/// <summary>Revenge on one player.</summary>
public class TargetBattle : BattleKind
{
    public override XSONObject offer => i.targetPlayer;
    public override bool hurts => true;
    public override bool robs => true;
    public override int moreFinds => i.getDoubledFinds();
    public override BattleLook look { get; } = new("Revenge") { Opponent = OpponentLook.Player, Price = BattlePrice.Stamina, Angry = true, Council = true };
    public override string attackLine => "NormalAtk";
    public override string defenseLine => "NormalDefense";
    public override string defenseTitle => "RevengedTitle";

    internal override BattleKind actual => offer.At("isBroRevenge") is null ? this : i.getBattleKind("broRevenge");

    /// <summary>There is only one opponent, so the id doesn't matter.</summary>
    public override XSONObject getOpponent(string id) => offer;

    public override XSONObject getOppArmy(string id) => id == offer.Text("targetUUID") ? offer : null;

    public override void pay()
    {
        i.decAttackStamina();
        i.noteRevenge(offer.Text("urid"));
    }

    public override void attack(string id)
    {
        send(id);
        i.playerMatchList.RemoveField(id);
        i.targetPlayer = null;
    }

    public override void countAttack() => i.setDailyTaskNumber("task19", 1);

    /// <summary>A player who has only looked at his opponent may still take revenge later.</summary>
    public override void leave()
    {
        i.returnRevenge();
        i.targetPlayer = null;
    }

    /// <summary>Says which attack is avenged, because the opponent may have attacked more than once.</summary>
    protected override void addCause(BSONObject request) => request.With(("isBroRevenge", false), ("urid", offer.Text("urid")));

    public override XSONObject getLoot(BattleLoot loot, string id) => offer is null ? null : loot.From(offer, revenge: true);
}
