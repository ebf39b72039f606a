namespace Quorvel.Client;

/// <summary>A battle for a city of the world. It has no loot of its own: the rewards come by mail, or with the city.</summary>
public sealed class WorldWarBattle : BattleKind
{
    public override bool hasLoot => false;
    public override bool hasHonor => false;
    public override BattleLook look { get; } = new("WorldWar");
}
