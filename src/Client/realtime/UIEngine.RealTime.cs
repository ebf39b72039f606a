using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The way from the city into a real-time arena, and back. One layer a frame changes, under the wait overlay.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject BackUICanvas, BuildingUICanvas;
    [Scene("UICanvas/screens")] public SceneObject cityScreens;

    /// <summary>The map's ground, the places and marches on it, the planes above them, and its controls.</summary>
    [Scene] public SceneObject RTSBG, RTSMiddle, RTSOverlay, RTSUI;
    [Scene] public Camera rtsBGCamera, rtsMiddleCamera, rtsOverlayCamera;

    /// <summary>Holds what flies over the map.</summary>
    [Scene("RTSOverlay")] public SceneObject rtsOverlayUI;
    [Scene("RTSWorld")] public RTSMap rtsMap;
    [Scene] public BattleBoard battleBoard;

    [Scene] public SceneObject rtsEntranceUI, throneInUI, throneInRTS;
    [Scene("rtsEntranceUI")] public RTSEntranceUI ctlRTSEntranceUI;

    /// <summary>Set by whoever wants the view changed; the next frame begins with it.</summary>
    public bool enterRTSSignal, exitRTSSignal;

    /// <summary>The arena that is to be entered.</summary>
    public string enterRTSUAID;

    /// <summary>Leads into an arena that the player has entered before.</summary>
    internal void returnToArena(string uaid) => (enterRTSUAID, enterRTSSignal, i.activeUAID) = (uaid, true, uaid);

    /// <summary>The player stays in the city if the server knows no such arena.</summary>
    public IEnumerator enterRTSUI(string activeUAID)
    {
        waiting = true;
        if (!i.rtsArenaData.HasField(activeUAID))
        {
            i.askForArena(activeUAID);
            while (!i.rtsPollFinished) yield return null;
        }
        if (i.rtsArenaData.HasField(activeUAID))
        {
            i.activeUAID = activeUAID;
            rtsMap.OnEnabled();
            unsetPopupUI();
            unsetPopupButtons(false);
            // The city keeps running behind the map.
            BuildingUICanvas.Covered = true;
            foreach (var (layer, shown) in new[]
            {
                (RTSBG, true), (BackUICanvas, false), (cityScreens, false), (RTSMiddle, true), (RTSOverlay, true), (RTSUI, true),
            })
            {
                layer.Active = shown;
                yield return null;
            }
        }
        else
        {
            // That war is long over, so the list of open ones is asked for again.
            i.leaveArena();
            i.getRTSInitData();
        }
        waiting = false;
        if (i.activeUAID is not null) ctlNoticeUI.explainMap();
    }

    public IEnumerator exitRTSUI()
    {
        waiting = true;
        rtsMap.unsetPopupUI();
        rtsMap.cityMenusUI.Active = false;
        rtsMap.activeLocationID = null;
        BuildingUICanvas.Covered = false;
        foreach (var (layer, shown) in new[]
        {
            (RTSMiddle, false), (RTSOverlay, false), (RTSUI, false), (BackUICanvas, true), (cityScreens, true), (RTSBG, false),
        })
        {
            layer.Active = shown;
            yield return null;
        }
        // A strike on its way would hit the next war's places.
        foreach (var strike in rtsOverlayUI.Children.ToList()) strike.Destroy();
        i.leaveArena();
        // The way back to the map goes through the list.
        i.getRTSInitData();
        allowPopup = true;
        // A player who is logging in again still waits for his city.
        if (initFinished) waiting = false;
    }

    private void changeView()
    {
        if (enterRTSSignal) Run(enterRTSUI(enterRTSUAID));
        if (exitRTSSignal) Run(exitRTSUI());
        enterRTSSignal = exitRTSSignal = false;
    }
}
