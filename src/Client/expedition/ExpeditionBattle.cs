namespace Quorvel.Client;

/// <summary>One of an expedition's fights. A victory earns a chest but no honor, and there is no report.</summary>
public sealed class ExpeditionBattle : BattleKind
{
    public override bool hasHonor => false;
    public override bool isReported => false;
    public override string leastLoss => "expeditionExtraRoundMin";
}
