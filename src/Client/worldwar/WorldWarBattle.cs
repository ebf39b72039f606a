namespace Quorvel.Client;

/// <summary>A battle for a city of the world. It has no loot: the rewards for the fighters come by mail, and only the city's new holders can loot it.</summary>
public sealed class WorldWarBattle : BattleKind
{
    public override bool hasLoot => false;
    public override bool hasHonor => false;
    public override BattleLook look { get; } = new("WorldWar");
}
