using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Opens and closes screens and turns the game state into texts and images. Like the game state, it is a behavior of the object "Root". To
/// show something, other code sets a flag or fills a popup slot, and the next frame updates the scene.
/// </summary>
public partial class UIEngine : GameBehaviour
{
    /// <summary>True after the city has been loaded. From then on, its displays are kept up to date.</summary>
    public bool initFinished;

    /// <summary>Whether the main buttons are shown: only while no popup is open and no building is being placed.</summary>
    public bool canShowButtons = true;

    /// <summary>False from the moment when the player orders an attack until the attack begins.</summary>
    public bool canBattle = true;

    /// <summary>Whether a press anywhere hides the guide's notice.</summary>
    public bool allowInputHook = true;

    /// <summary>The nations by their codes, and the list of these codes. Both are null until the world's tables are loaded.</summary>
    public XSONObject countryData, countryArray;

    /// <summary>Frames per second.</summary>
    public float fps = (float)(1 / Clock.FrameLength);

    private int shownTexts;

    /// <summary>Shows the start screen without its choices while the game waits for the server.</summary>
    public override void OnStarted()
    {
        if (i.startAccountsUI.ActiveInScene) return;
        startUI.Active = true;
        i.startInitUI.Active = false;
        waiting = true;
    }

    public override void OnFrame()
    {
        followLanguage();
        if (FileIO.exitCtl) i.exitProcess(i.lng.getText("GameFileBroken"));
        if (i.r is { globalStatus: false })
        {
            maintenanceUI?.Active = true;
            waitUI?.Active = false;
            cutOffUI?.Active = false;
            return;
        }
        if (i.vantorRedirect) vantorRedirectUI.Active = true;
        if (initFinished) updateUI();
        changeView();
        showWaiting();
    }

    /// <summary>Rewrites the fixed texts on the screens after a change of language, or when the server has sent newer texts.</summary>
    private void followLanguage()
    {
        if (i.lng is null || shownTexts == i.lng.version) return;
        shownTexts = i.lng.version;
        (Stage.Screens.FromRight, Fonts.Region) = (i.lng.isArabic, i.lng.region);
        Stage.Screens.ShowTexts();
    }

    public virtual void updateUI()
    {
        showActiveUIs();
        showUIButtons();
        checkAnnouncement();
        tellVIPLv();
        tellWarEnd();
    }

    /// <summary>Shows the city in place of the start screen. Call this when the city is ready.</summary>
    public virtual void initWidgets()
    {
        ctlNormal.initVar();
        ctlNormal.updateUI();
        waitUI?.Active = false;
        startUI.Active = false;
        mainUI?.Active = true;
    }

    /// <summary>Opens the start screen, on which the player chooses a stored account or gets a new one.</summary>
    public virtual void manualLoad()
    {
        waiting = false;
        waitUI?.Active = false;
        startUI.Active = true;
        startUI.Get<CtlStartUI>().showChoicesUnlessBusy();
        mainUI?.Active = false;
        buildingUI.Active = false;
    }

    /// <summary>Takes a guest back to the city after he has registered or decided not to.</summary>
    public virtual void endBindOverlay()
    {
        waiting = false;
        registerUI?.Active = false;
        startUI.Active = false;
        mainUI?.Active = true;
        buildingUI?.Active = true;
        i.t.resume();
    }

    public virtual void switchActiveWithSelfCheck(SceneObject obj, bool status) => obj?.Active = status;

    public virtual void popInfo(string s)
    {
        // Nothing may cover it, not even the guide's first pages.
        infoPopup.Index = infoPopup.Parent.Children.Count - 1;
        infoPopup.Active = true;
        infoPopup.Get<CtlPopupInfo>().setInfo(s);
    }
}
