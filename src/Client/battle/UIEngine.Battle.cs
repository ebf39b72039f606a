using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The screen with the kinds of battles, and the screen that shows the opponent.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject battleUI, battleEntranceUI;
    [Scene("battleUI")] public CtlBattleUI ctlBattleUI;
}
