namespace Quorvel.Client;

/// <summary>One of an expedition's fights, which ends with its chest and without a report.</summary>
public sealed class ExpeditionBattle : BattleKind
{
    public override bool hasHonor => false;
    public override bool isReported => false;
    public override string leastLoss => "expeditionExtraRoundMin";
}
