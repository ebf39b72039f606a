using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Opens a popup over the battle map, in the place of the one before.</summary>
public class BtnOpenMapPopup : BtnSwitchPopupUI
{
    public override void OnPointerDown(PointerEvent pointer) => u.rtsMap.setPopupUI(targetUI);
}
