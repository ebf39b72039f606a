using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The three popup slots. Opening a popup closes the previous one in its slot, never one in another slot. The "unset"
/// operations close a popup for good. One that was only hidden is shown again by <see cref="showActiveUIs"/>.
/// </summary>
public partial class UIEngine
{
    /// <summary>Whether a tap on a building may open a popup now.</summary>
    public bool allowPopup = true;

    public SceneObject activePopupButtons, activePopupUI, activePopupResourceDetail;

    /// <summary>The building that the open popup belongs to.</summary>
    public string activeBuildingID;

    public SceneObject activeBuildingObj;

    /// <summary>The window that opens when the player closes the current one, and the id of the building that the reopened window belongs to.</summary>
    private (SceneObject window, string building) cameFrom;

    /// <summary>True while the player comes back to an earlier window, which then shows again what it showed when he left it.</summary>
    internal bool isComingBack { get; private set; }

    /// <summary>Whether the player sees his city, and neither a window nor a question is open over it.</summary>
    internal bool isCityInView => isNothingOpen && mainUI.ActiveInScene && Stage.Keyboard.TopDialog?.Object == Object;

    private bool isNothingOpen => activePopupButtons is not { Active: true } && activePopupUI is not { Active: true } && temp is not { Active: true };

    public virtual void showActiveUIs()
    {
        Show(activePopupButtons);
        Show(activePopupUI);
        Show(activePopupResourceDetail);

        static void Show(SceneObject popup)
        {
            if (popup is null || popup.Active) return;
            popup.Active = true;
            popup.Parent.Active = true;
        }
    }

    public virtual void showUIButtons()
    {
        canShowButtons = isNothingOpen;
        switchActiveWithSelfCheck(uiButtons, canShowButtons);
        switchActiveWithSelfCheck(shopButton, canShowButtons);
        switchActiveWithSelfCheck(battleButton, canShowButtons);
    }

    public virtual void setPopupButtons(string bid)
    {
        activeBuildingID = bid;
        activePopupButtons = buildingPopupButtons;
        activePopupButtons.Active = true;
        allowPopup = false;
    }

    public virtual void unsetPopupButtons(bool allowPopupNext)
    {
        activePopupButtons?.Active = false;
        activePopupButtons = null;
        allowPopup = allowPopupNext;
    }

    public virtual void setPopupUI(SceneObject newPop, string bid)
    {
        if (newPop is null) return;
        cameFrom = default;
        activeBuildingID = bid;
        activePopupUI?.Active = false;
        activePopupUI = newPop;
        activePopupUI.Active = true;
        ctlRoomUI?.forget();
        allowPopup = false;
        i?.hpm?.emptyToast();
    }

    public virtual void unsetPopupUI()
    {
        if (activePopupUI is not null)
        {
            if (activePopupUI.ActiveInScene) Stage.Sound.PlayOnce("close");
            activePopupUI.Active = false;
            i?.hpm?.emptyToast();
        }
        activePopupUI = null;
        cameFrom = default;
        // If the buttons of a building are still open, that building is the active one again.
        activeBuildingID = activePopupButtons is not null && activeBuildingObj is { } building ? building.Name : "";
        allowPopup = true;
    }

    /// <summary>Opens a popup after a press on a button. If that button is in another popup, closing the new one reopens the other.</summary>
    public void goOnTo(SceneObject newPop, SceneObject button)
    {
        var from = activePopupUI is { Active: true } && newPop != activePopupUI && button.IsBelow(activePopupUI) ? (activePopupUI, activeBuildingID) : default;
        setPopupUI(newPop, "");
        cameFrom = from;
    }

    /// <summary>Closes the popup and reopens the one that the player came from, if there is one.</summary>
    public void leavePopupUI()
    {
        var (window, building) = cameFrom;
        unsetPopupUI();
        isComingBack = true;
        setPopupUI(window, building);
        isComingBack = false;
    }

    public virtual void setPopupResourceDetail(SceneObject newPop)
    {
        if (newPop is null) return;
        activePopupResourceDetail?.Active = false;
        activePopupResourceDetail = newPop;
        activePopupResourceDetail.Active = true;
    }

    public virtual void unsetPopupResourceDetail()
    {
        activePopupResourceDetail?.Active = false;
        activePopupResourceDetail = null;
    }
}
