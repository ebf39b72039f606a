using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The arena's screens.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject arenaUI;
    [Scene("arenaUI")] public CtlArenaUI ctlArenaUI;
    [Scene("arenaUI/arenaMatchUI")] public SceneObject arenaMatchUI;
    [Scene("arenaUI/arenaMatchUI")] public CtlArenaMatchUI ctlArenaMatchUI;

    /// <summary>Shows what the next attack in the arena costs, and grays the attack button if the player can't pay.</summary>
    internal void showArenaAttackCost(Image kind, Text cost, Image sign, SceneObject button, ReasonSign reason = null)
    {
        var price = i.getArenaAttackCost();
        var enough = i.isArenaAttackResEnough(price);
        kind.Sprite = getResourceIcon(price.Text("type"));
        cost.Value = getNumberText(price.Long("cost"));
        sign.ShowMet(enough);
        button.Allow(enough);
        // Having exactly the price isn't enough: the player must have more.
        reason?.SayLack(price.Text("type"), price.Long("cost") + 1);
    }
}
