namespace Quorvel.Client;

/// <summary>For a city of the world.</summary>
public sealed class WorldWarBattle : BattleKind
{
    public override BattleLook look { get; } = new("WorldWar");
}
