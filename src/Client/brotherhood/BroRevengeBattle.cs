namespace Quorvel.Client;

/// <summary>
/// Revenge for an attack on a fellow member. The opponent comes from the brotherhood's wanted list, and the player earns brotherhood
/// coins. In all other respects, the battle is like revenge for an attack on the player himself.
/// </summary>
public sealed class BroRevengeBattle : TargetBattle
{
    public override string mode => "target";
    internal override BattleKind actual => this;

    public override void countAttack()
    {
        base.countAttack();
        var coins = i.d.db.Int("gameSettings", "broControl", "revengeMulti");
        i.incBroCoin(coins);
        u.toast(i.lng.getText("BroDonationNotice").Replace("[1]", coins.ToString()), "green");
    }

    public override void addRevenge(XSONObject report, XSONObject defender)
    {
        base.addRevenge(report, defender);
        report.With(("attackerUBID", i.getUBID()), ("isBroRevenge", true), ("broURID", defender.Text("broURID")));
    }

    protected override void addCause(BSONObject request) => request.With(("isBroRevenge", true), ("broURID", offer.Text("broURID")));
}
