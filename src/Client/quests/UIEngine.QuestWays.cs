using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The ways to where quests are done: to the very building, scroll or row.</summary>
public partial class UIEngine
{
    public void leadTo(string questKey)
    {
        var terms = new QuestTerms(i, questKey);
        unsetPopupUI();
        switch (terms.kind)
        {
            case "daily":
                setPopupUI(dailyTaskUI, "");
                break;
            case "guide":
                leadToTask(terms.target);
                break;
            case "buildings":
                leadToBuilding(terms.building);
                break;
            case "scrolls" or "compoundScrolls":
                setPopupUI(inventoryUI, "");
                ctlInventoryUI.show(terms.kind == "scrolls" ? "scroll" : "compoundScroll", terms.thing);
                break;
            case "civilizations":
                ctlCivilizationUI.activeIndex = terms.target;
                setPopupUI(civilizationUI, "");
                break;
            case "strategy":
                setPopupUI(researchUI, "");
                scrollTo(Stage.Screens.Find("researchUI/" + terms.thing));
                break;
            case "battles" or "gloryMedals":
                // Without soldiers it tells so.
                battleButtonInner.Get<BtnBattleOpenUI>().OnPointerDown(null);
                break;
            case "interact":
                setPopupUI(terms.brotherhoodPlace, "");
                break;
            case "council":
                setPopupUI(councilUI, "");
                break;
        }
    }

    /// <summary>By what a task of the guide asks for.</summary>
    public void leadToTask(string target)
    {
        switch (target)
        {
            case "train" when barrackObj is not null:
                choose(barrackObj);
                break;
            case "train":
                offer("Barrack");
                ctlNoticeUI.startNotice("n6d");
                break;
            case "battle":
                battleButtonInner.Get<BtnBattleOpenUI>().OnPointerDown(null);
                break;
            case "quest":
                setPopupUI(missionUI, "");
                break;
            case "daily":
                setPopupUI(dailyTaskUI, "");
                break;
            case "palaceLv":
                choose(palaceObj);
                break;
            default:
                offer(char.ToUpperInvariant(target[0]) + target[1..^2]);
                break;
        }
    }

    /// <summary>To the next level of the highest one; to the shop's row while there is none.</summary>
    private void leadToBuilding(string type)
    {
        var best = i.bestBuilding(type);
        foreach (var standing in buildingUIRoot.Children)
            if (standing.Get<Building>() is { } building && best is not null && i.d.db.At("buildings", building.buildingID) == best)
            {
                choose(standing);
                openUpgrade(building.buildingID);
                return;
            }
        offer(type);
    }

    /// <summary>As if it had been pressed.</summary>
    private void choose(SceneObject building)
    {
        building.Get<CtlBuildingAnimation>().bringIntoView();
        setPopupButtons(building.Get<Building>().buildingID);
        activeBuildingObj = building;
    }

    private void offer(string buildType)
    {
        openBuildingShop(buildType);
        Stage.Screens.Find($"shopBuildingUI/{buildType}/btnBuild").Get<Animator>().Play("info");
    }

    private static void scrollTo(SceneObject row) => row?.GetInParents<ScrollView>()?.ScrollTo(row);
}
