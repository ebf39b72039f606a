namespace Quorvel.Client;

/// <summary>One of an expedition's fights. It earns a chest, and there is no report about it.</summary>
public sealed class ExpeditionBattle : BattleKind
{
    public override bool hasHonor => false;
    public override bool isReported => false;
    public override string leastLoss => "expeditionExtraRoundMin";
}
