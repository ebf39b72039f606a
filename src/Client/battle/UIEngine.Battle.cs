using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The screen that shows the opponent, and the screen on which the player chooses a kind of battle.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject battleUI, battleEntranceUI;
    [Scene("battleUI")] public CtlBattleUI ctlBattleUI;
}
