using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Opens and closes screens and turns the game state into texts and images. It stands on "Root", beside the game state. Whoever wants
/// something shown raises a flag or fills a slot; each frame makes the scene follow.
/// </summary>
public partial class UIEngine : GameBehaviour
{
    /// <summary>The city is ready, and its displays are kept up to date.</summary>
    public bool initFinished;

    /// <summary>The main buttons show while no popup is open and no building is being placed.</summary>
    public bool canShowButtons = true;

    /// <summary>False while an attack is on its way.</summary>
    public bool canBattle = true;

    /// <summary>A press anywhere answers the tutorial's notice.</summary>
    public bool allowInputHook = true;

    /// <summary>The nations by their codes, and the codes in their order; null until the world's tables are loaded.</summary>
    public XSONObject countryData, countryArray;

    /// <summary>Frames a second.</summary>
    public float fps = (float)(1 / Clock.FrameLength);

    private int shownTexts;

    /// <summary>While the game waits for the server, the start screen's picture is shown without its choices.</summary>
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

    /// <summary>Fixed texts follow a new language, or newer texts from the server, while they are shown.</summary>
    private void followLanguage()
    {
        if (i.lng is null || shownTexts == i.lng.version) return;
        shownTexts = i.lng.version;
        Stage.Screens.FromRight = i.lng.isArabic;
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

    /// <summary>The city is ready: it takes the place of the first screens.</summary>
    public virtual void initWidgets()
    {
        ctlNormal.initVar();
        ctlNormal.updateUI();
        waitUI?.Active = false;
        startUI.Active = false;
        mainUI?.Active = true;
    }

    /// <summary>No account is stored: the player chooses how to get one.</summary>
    public virtual void manualLoad()
    {
        waiting = false;
        waitUI?.Active = false;
        startUI.Active = true;
        startUI.Get<CtlStartUI>().showChoicesUnlessBusy();
        mainUI?.Active = false;
        buildingUI.Active = false;
    }

    /// <summary>The guest has a name now, or wants none, and is back in the city.</summary>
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
        infoPopup.Active = true;
        infoPopup.Get<CtlPopupInfo>().setInfo(s);
    }
}
