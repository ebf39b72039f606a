using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The rankings.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject rankUI;
    [Scene("rankUI")] public CtlRankUI ctlRankUI;

    /// <summary>Whether this entry of a list is the player's own.</summary>
    public bool isPlayer(BSONObject entry) => entry["username"]?.str == getPlayerName();
}
