using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The way into the arena.</summary>
public class CtlArenaOpenUI : LockedTile
{
    /// <summary>What it opens.</summary>
    public SceneObject targetUI;

    protected override string neededLevel => "arenaUnlockPalaceLv";

    protected override void open() => u.setPopupUI(targetUI, "");
}
