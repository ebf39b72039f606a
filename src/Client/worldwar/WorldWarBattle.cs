namespace Quorvel.Client;

/// <summary>A battle for a city of the world. What it brings comes with the city, or by mail.</summary>
public sealed class WorldWarBattle : BattleKind
{
    public override bool hasLoot => false;
    public override bool hasHonor => false;
    public override BattleLook look { get; } = new("WorldWar");
}
