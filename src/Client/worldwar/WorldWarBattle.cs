namespace Quorvel.Client;

/// <summary>A battle for a city of the world. It brings no loot: the fighters get their rewards by mail, and only the new holders can loot the city.</summary>
public sealed class WorldWarBattle : BattleKind
{
    public override bool hasLoot => false;
    public override bool hasHonor => false;
    public override BattleLook look { get; } = new("WorldWar");
}
