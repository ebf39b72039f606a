using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The popup slot: opening a popup closes the one before.</summary>
public partial class UIEngine
{
    /// <summary>A tap on a building may open something.</summary>
    public bool allowPopup = true;

    public SceneObject activePopupUI;

    /// <summary>The building that the open popup belongs to.</summary>
    public string activeBuildingID;

    public virtual void setPopupUI(SceneObject newPop, string bid)
    {
        if (newPop is null) return;
        activeBuildingID = bid;
        if (activePopupUI is not null) activePopupUI.Active = false;
        activePopupUI = newPop;
        activePopupUI.Active = true;
        allowPopup = false;
    }

    public virtual void unsetPopupUI()
    {
        if (activePopupUI is not null) activePopupUI.Active = false;
        activePopupUI = null;
        activeBuildingID = "";
        allowPopup = true;
    }
}
