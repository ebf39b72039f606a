using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The arena's screens.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject arenaUI;
    [Scene("arenaUI")] public CtlArenaUI ctlArenaUI;
    [Scene("arenaUI/arenaMatchUI")] public SceneObject arenaMatchUI;
    [Scene("arenaUI/arenaMatchUI")] public CtlArenaMatchUI ctlArenaMatchUI;

    /// <summary>What the next attack there costs, on its button and beside it.</summary>
    internal void showArenaAttackCost(Image kind, Text cost, Image sign, SceneObject button)
    {
        var price = i.getArenaAttackCost();
        var enough = i.isArenaAttackResEnough(price);
        kind.Sprite = getResourceIcon(price.Text("type"));
        cost.Value = getNumberText(price.Long("cost"));
        sign.ShowMet(enough);
        button.Allow(enough);
    }
}
