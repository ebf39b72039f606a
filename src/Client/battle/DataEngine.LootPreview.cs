namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>
    /// What the player would take from an opponent. Screens and reports both use this, so that they agree. Null if the opponent
    /// is gone or the kind of battle is unknown.
    /// </summary>
    public virtual XSONObject getBattleLootInfo(string mode, string id, int star) => getBattleKind(mode).getLoot(new BattleLoot(this, star), id);
}
