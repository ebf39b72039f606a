using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The ways into battles, and the screen before one.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject battleUI, battleEntranceUI;
    [Scene("battleUI")] public CtlBattleUI ctlBattleUI;
}
