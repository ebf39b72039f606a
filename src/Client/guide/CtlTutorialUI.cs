using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The first pages that a new player sees. They show him how to build his palace: when he presses the spot that a page points at, the
/// page passes the press on to the city or its buttons.
/// </summary>
public class CtlTutorialUI : GameBehaviour, IPointerClick
{
    [Scene("pages")] public List<SceneObject> tutorials;

    /// <summary>The number of the page that is shown, counted from 1.</summary>
    public int tutorialIndex;

    [Scene("shopBuildingUI")] public SceneObject popupShopBuilding;
    [Scene("shopBuildingUI/Palace")] public SceneObject civilizationShop;
    [Scene("shopBuildingUI/Palace/btnBuild")] public BtnBuild townHallBuildButton;
    [Scene("temp/TempYes")] public BtnYes yesButton;
    [Scene] public SceneObject skipButton;

    public bool firstTimeTutorial;

    private XSONObject player => i.d.db["playerInfo"];

    public override void OnEnabled()
    {
        if (i.d.db.Int("buildings", "palaceNr") >= 1)
        {
            finishTutorial();
            return;
        }
        firstTimeTutorial = !player.Flag("tutorialFinished");
        tutorialIndex = 1;
        updateUI();
    }

    public virtual void updateUI()
    {
        if (firstTimeTutorial)
            for (var page = 0; page < tutorials.Count; page++) tutorials[page].Active = page + 1 == tutorialIndex;
        skipButton.Active = false;
    }

    public virtual void nextTutorial()
    {
        tutorialIndex++;
        updateUI();
        i.analysisEvent("tutorialNext" + tutorialIndex, "", "", tutorialIndex);
    }

    /// <summary>On the page that asks where to build, the player can press the land anywhere, except where a button covers it.</summary>
    public virtual void OnPointerClick(PointerEvent pointer)
    {
        if (tutorials[tutorialIndex - 1].GetInChildren<NoticeOfGround>() is null) return;
        if (Stage.At(pointer.Position, except: Object)?.IsBelow(u.ctlBackLayer.Object) != true) return;
        openBuildingShopUI(pointer);
        if (popupShopBuilding.Active) nextTutorial();
    }

    /// <summary>Does what a press on the city does: closes a building's buttons, or opens the shop.</summary>
    public virtual void openBuildingShopUI(PointerEvent pointer)
    {
        var place = u.buildingCamera.ScreenToWorld(new Vector3(pointer.Position, 0));
        if (u.activePopupButtons is not null) u.unsetPopupButtons(true);
        else if (u.allowPopup && !u.moveLock)
        {
            u.clickPosition = new Vector3(MathF.Floor(place.X), MathF.Floor(place.Y), MathF.Floor(place.Z));
            u.setPopupUI(popupShopBuilding, "");
        }
    }

    /// <summary>Scrolls the shop to the palace.</summary>
    public virtual void openCivilizationShopUI() => civilizationShop.GetInParents<ScrollView>().ScrollTo(civilizationShop);

    public virtual void buildTownHall()
    {
        i.analysisEvent("tutorialBuildTownHall", "", "", 0);
        townHallBuildButton.OnPointerDown(Stage.Pointer.Event);
    }

    public virtual void confirmBuildTownHall() => yesButton.OnPointerDown(Stage.Pointer.Event);

    public virtual void finishTutorial()
    {
        player.SetField("tutorialFinished", true);
        u.finishTutorial();
        u.ctlNoticeUI.startNotice("n1");
        i.analysisEvent("tutorialFinished", "", "", 0);
        i.syncLocalDB();
    }
}

/// <summary>Presses the ground that the page points at.</summary>
public class BtnTutorialBuild : GameBehaviour
{
    public virtual void TutorialBuild()
    {
        var place = u.buildingCamera.ScreenToWorld(new Vector3((Get<NoticePointer>()?.target ?? Object).ScreenPoint(), 0));
        u.ctlBackLayer.PointerBuild(place.X, place.Y, place.Z);
    }
}

/// <summary>Finishes the palace at once, because no time passes in the city while the pages are shown.</summary>
public class BtnTutorialUpgradeTH : GameBehaviour
{
    public virtual void FinishTownhallUpgrade()
    {
        if (u.palaceObj?.Get<Building>() is { } palace) i.d.db["buildings"][palace.buildingID].SetField("upgradeUntil", 10);
    }
}
