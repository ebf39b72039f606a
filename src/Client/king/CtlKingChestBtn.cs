using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The button that leads to the chests. Its icon is animated when a new chest has arrived or when one can be emptied.</summary>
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
