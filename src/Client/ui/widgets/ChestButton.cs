using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A chest that moves while it has something for the player. Derived classes decide when that is the case.</summary>
public abstract class ChestButton : GameBehaviour, IPointerDown
{
    [Scene("chestIcon")] public Animator chestAnimator;

    public bool isChestReadyToOpen;

    protected virtual bool calls => isChestReadyToOpen;

    public override void OnEnabled() => isChestReadyToOpen = false;

    public override void OnFrame() => chestAnimator.Call(calls);

    public abstract void OnPointerDown(PointerEvent pointer);
}
