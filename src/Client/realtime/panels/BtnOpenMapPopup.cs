using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Opens a popup over the battle map, and closes the previous one.</summary>
public class BtnOpenMapPopup : BtnSwitchPopupUI
{
    public override void OnPointerDown(PointerEvent pointer) => u.rtsMap.setPopupUI(targetUI);
}
