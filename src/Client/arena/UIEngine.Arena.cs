using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The arena's screens.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject arenaUI;
    [Scene("arenaUI")] public CtlArenaUI ctlArenaUI;
    [Scene("arenaUI/arenaMatchUI")] public SceneObject arenaMatchUI;
    [Scene("arenaUI/arenaMatchUI")] public CtlArenaMatchUI ctlArenaMatchUI;
}
