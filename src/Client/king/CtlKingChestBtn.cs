using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The button that shows the chests. It moves when a chest has arrived, and when one is open.</summary>
public class CtlKingChestBtn : ChestButton
{
    public bool newChestAdded;

    protected override bool calls => isChestReadyToOpen || newChestAdded;

    public override void OnEnabled()
    {
        base.OnEnabled();
        newChestAdded = false;
    }

    public override void OnPointerDown(PointerEvent pointer) => u.setPopupUI(u.kingChestUI, "");
}
