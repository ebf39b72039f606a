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
    internal void showArenaAttackCost(Image kind, Text cost, Image sign, SceneObject button, ReasonSign reason = null)
    {
        var price = i.getArenaAttackCost();
        var enough = i.isArenaAttackResEnough(price);
        kind.Sprite = getResourceIcon(price.Text("type"));
        cost.Value = getNumberText(price.Long("cost"));
        sign.ShowMet(enough);
        button.Allow(enough);
        // More than the price has to be there.
        reason?.SayLack(price.Text("type"), price.Long("cost") + 1);
    }
}
