using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Switches between the city and the battle map. This takes several frames, each of which shows or hides one layer. Meanwhile, the wait
/// overlay covers the screen.
/// </summary>
public partial class UIEngine
{
    [Scene] public SceneObject BackUICanvas, BuildingUICanvas;
    [Scene("UICanvas/screens")] public SceneObject cityScreens;

    /// <summary>The map's ground, the places and marches on it, the aircraft above them, and the map's controls.</summary>
    [Scene] public SceneObject RTSBG, RTSMiddle, RTSOverlay, RTSUI;
    [Scene] public Camera rtsBGCamera, rtsMiddleCamera, rtsOverlayCamera;

    /// <summary>Holds what flies over the map.</summary>
    [Scene("RTSOverlay")] public SceneObject rtsOverlayUI;
    [Scene("RTSWorld")] public RTSMap rtsMap;
    [Scene] public BattleBoard battleBoard;

    [Scene] public SceneObject rtsEntranceUI, throneInUI, throneInRTS;
    [Scene("rtsEntranceUI")] public RTSEntranceUI ctlRTSEntranceUI;

    /// <summary>Set one of these to enter or leave the battle map at the beginning of the next frame.</summary>
    public bool enterRTSSignal, exitRTSSignal;

    /// <summary>The id of the war whose battle map is to be shown.</summary>
    public string enterRTSUAID;

    /// <summary>Takes the player back to a war that he has entered before.</summary>
    internal void returnToArena(string uaid) => (enterRTSUAID, enterRTSSignal, i.activeUAID) = (uaid, true, uaid);

    /// <summary>Shows the battle map of a war. If the server no longer knows this war, the player stays in his city.</summary>
    public IEnumerator enterRTSUI(string activeUAID)
    {
        waiting = true;
        // Set before the question, because the answer doesn't count if the player seems to be back in his city.
        i.activeUAID = activeUAID;
        if (!i.rtsArenaData.HasField(activeUAID))
        {
            i.askForArena(activeUAID);
            while (!i.rtsPollFinished) yield return null;
        }
        if (i.rtsArenaData.HasField(activeUAID))
        {
            rtsMap.OnEnabled();
            unsetPopupUI();
            unsetPopupButtons(false);
            // The city goes on behind the map, but isn't drawn. The overlay comes before the places, because a strike on one of them may be on its way.
            BuildingUICanvas.Covered = true;
            foreach (var (layer, shown) in new[]
            {
                (RTSBG, true), (BackUICanvas, false), (cityScreens, false), (RTSOverlay, true), (RTSMiddle, true), (RTSUI, true),
            })
            {
                layer.Active = shown;
                yield return null;
            }
        }
        else
        {
            // This war ended long ago, so the list of open wars is out of date.
            i.leaveArena();
            i.getRTSInitData();
        }
        waiting = !initFinished;
        // If the player is being logged in again, he is still waiting for his city.
        if (waiting) exitRTSSignal = true;
        else if (i.activeUAID is not null) ctlNoticeUI.explainMap();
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
        // Strikes that are still on their way must not hit places in the next war.
        foreach (var strike in rtsOverlayUI.Children.ToList()) strike.Destroy();
        rtsOverlayCamera.Get<AnimCameraEffect>().isCameraAlert = false;
        i.leaveArena();
        // The player gets back to the map through the list of open wars, so it has to be up to date.
        i.getRTSInitData();
        allowPopup = true;
        // If the player is being logged in again, he is still waiting for his city.
        if (initFinished) waiting = false;
    }

    private void changeView()
    {
        if (enterRTSSignal) Run(enterRTSUI(enterRTSUAID));
        if (exitRTSSignal) Run(exitRTSUI());
        enterRTSSignal = exitRTSSignal = false;
    }
}
