namespace Quorvel.Client;

/// <summary>A battle for a place on a real-time map. Neither loot nor honor is at stake.</summary>
public sealed class RealTimeBattle : BattleKind
{
    public override bool hasLoot => false;
    public override bool hasHonor => false;
}
