using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Takes the player to the screen on which a quest is done, and shows him the right building, scroll or row.</summary>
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
                leadToTask("battle");
                // A search for a campaign battle costs nothing, so it starts at once.
                if (terms.target == "campaignBattleCount" && terms.canBeDone && activePopupUI == battleEntranceUI) i.getCampaignMatch();
                break;
            case "interact":
                // The player may have left his brotherhood since the quest opened.
                setPopupUI(i.isPlayerInBrotherhood() ? terms.brotherhoodPlace : broInitUI, "");
                break;
            case "council":
                setPopupUI(councilUI, "");
                break;
        }
    }

    /// <summary>Takes the player to what a task or the guide's banner asks for, such as "train" or "battle".</summary>
    public void leadToTask(string target)
    {
        switch (target)
        {
            case "train" when barrackObj is not null && i.hasBarracks:
                choose(barrackObj);
                setPopupUI(barrackTrainUI, activeBuildingID);
                unsetPopupButtons(false);
                break;
            case "train" when barrackObj is not null:
                choose(barrackObj);
                break;
            case "train":
                offer("Barrack");
                ctlNoticeUI.startNotice("n6d");
                break;
            case "battle":
                // If the player has no barracks or no soldiers, the battle button tells him so.
                battleButtonInner.Get<BtnBattleOpenUI>().OnPointerDown(null);
                if (!i.hasBarracks || i.nobodyToFight == "BattleNeedTroop") leadToTask("train");
                break;
            case CtlNormal.QuickWar:
                i.returnToWar();
                break;
            case CtlNormal.NextWar:
                leadToWar(i.nextWar);
                break;
            case CtlNormal.FullTreasury or CtlNormal.FullWarehouse:
                enlargeStore(target == CtlNormal.FullTreasury ? "money" : "material");
                break;
            case CtlNormal.NoMaterial:
                openAt(shopEntranceUI, "resources");
                break;
            case CtlNormal.BattleMap:
                // The list of battle maps may not have arrived yet.
                setPopupUI(i.initRTSDataReceieved ? rtsEntranceUI : battleEntranceUI, "");
                break;
            case CtlNormal.Chest:
                setPopupUI(kingChestUI, "");
                ctlNoticeUI.finishAndStartNotice("n40", "n40a");
                break;
            case "quest":
                setPopupUI(missionUI, "");
                break;
            case "daily":
                setPopupUI(dailyTaskUI, "");
                break;
            case "palaceLv":
                leadToBuilding("Palace");
                break;
            default:
                var type = char.ToUpperInvariant(target[0]) + target[1..^2];
                // The player learned to use the shop with his first camp. From then on, the next building is bought at once, and he only has
                // to place it.
                if (i.isQuestFinished(Task.Guide[0]) && new BuildTerms(i, type) is { hasRoom: true, hasPalace: true, canPay: true }) bring(type);
                else offer(type);
                break;
        }
    }

    /// <summary>Takes the player to where a task of the day is done.</summary>
    public void leadToDailyTask(string taskID)
    {
        unsetPopupUI();
        switch (taskID)
        {
            case "task1":
                leadToTask("train");
                break;
            case "task2":
                setPopupUI(inventoryUI, "");
                break;
            case "task8" or "task9" or "task10" or "task11" when !i.isPlayerInBrotherhood():
                chooseOrOffer("ForeignMinistry");
                break;
            case "task9":
                setPopupUI(donationUI, "");
                break;
            case "task10":
                setPopupUI(broBarrackUI, "");
                break;
            case "task11":
                openAt(broInfoUI, "chatTab");
                break;
            case "task12":
                setPopupUI(Stage.Screens.Find("chatUI"), "");
                break;
            case "task13":
                setPopupUI(councilUI, "");
                break;
            case "task14":
                chooseOrOffer("BlackSuite");
                break;
            case "task15":
                openAt(shopEntranceUI, "shield");
                break;
            case "task16" or "task17":
                setPopupUI(casinoUI, "");
                break;
            case "task18":
                chooseOrOffer("Bank");
                break;
            case "task19" when !i.canAvenge && i.canAvengeFellows:
                openAt(broInfoUI, "wantedTab");
                break;
            case "task19":
                openAt(messageUI, "defenseTab");
                break;
            default:
                leadToTask("battle");
                break;
        }
    }

    private void openAt(SceneObject screen, string tab)
    {
        setPopupUI(screen, "");
        Stage.Screens.Find(screen.Name + "/" + tab).Get<CtlMutexElement>().OnPointerDown(null);
    }

    /// <summary>Opens the upgrade window of the player's highest building of a type. If he has none, this shows him the type in the shop.</summary>
    private void leadToBuilding(string type)
    {
        if (buildingOf(type) is not { } standing)
        {
            offer(type);
            return;
        }
        choose(standing);
        openUpgrade(standing.Get<Building>().buildingID);
    }

    /// <summary>The highest building of a type, or null.</summary>
    private SceneObject buildingOf(string type) =>
        i.bestBuilding(type) is { } best
            ? buildingUIRoot.Children.FirstOrDefault(item => item.Get<Building>() is { } building && i.d.db.At("buildings", building.buildingID) == best)
            : null;

    /// <summary>Chooses the player's highest building of a type, so that its buttons appear. If he has none, this shows him the type in the shop.</summary>
    private void chooseOrOffer(string type)
    {
        if (buildingOf(type) is { } standing) choose(standing);
        else offer(type);
    }

    /// <summary>Chooses a building as if it had been pressed.</summary>
    private void choose(SceneObject building)
    {
        building.Get<CtlBuildingAnimation>().bringIntoView();
        setPopupButtons(building.Get<Building>().buildingID);
        activeBuildingObj = building;
    }

    /// <summary>
    /// Shows a building in the shop. If the player buys it, it appears in the middle of the view, not where he last pressed the ground.
    /// </summary>
    internal void offer(string buildType)
    {
        clickPosition = middleOfView;
        openBuildingShop(buildType);
        buildButton(buildType).Get<Animator>().Play("info");
    }

    private void bring(string buildType)
    {
        clickPosition = middleOfView;
        buildButton(buildType).Get<BtnBuild>().doBuild(buildType);
    }

    private SceneObject buildButton(string buildType) => Stage.Screens.Find($"shopBuildingUI/{buildType}/btnBuild");

    private static void scrollTo(SceneObject row) => row?.GetInParents<ScrollView>()?.ScrollTo(row);
}
