namespace Quorvel.Client;

/// <summary>A battle between armies on a real-time map, for the place where they meet: neither loot nor honor is at stake.</summary>
public sealed class RealTimeBattle : BattleKind
{
    public override bool hasLoot => false;
    public override bool hasHonor => false;
}
