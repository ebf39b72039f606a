/*
 * A press leads to the missions if isNormalTask is set, to the daily tasks for the daily reward,
 * and otherwise to a place chosen by the quest's "targetObj". For that, choose selects a building
 * that already stands, and openShopAt shows a building's entry in the shop.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Leads to where the guide's present task is done.</summary>
public class BtnGuideDetails : GameBehaviour, IPointerDown
{
    /// <summary>It leads to the missions in place of the guide.</summary>
    public bool isNormalTask;

    /// <summary>
    /// Enabling clears the flag, so it has to be set afterwards.
    /// </summary>
    public override void OnEnabled() => isNormalTask = false;

    public virtual void OnPointerDown(PointerEvent pointer) => openGuideDetails();

    public virtual void openGuideDetails()
    {
        var key = i.getAvaiableGuideTask();
        if (isNormalTask) u.setPopupUI(u.missionUI, "");
        else if (key == Task.DailyReward) u.setPopupUI(u.dailyTaskUI, "");
        else
        {
            switch (i.getQuestInfo(key).Text("targetObj"))
            {
                case "palaceLv":
                    choose(u.palaceObj);
                    break;
                // Without a barrack, the next case offers one in the shop.
                case "train" when u.barrackObj is { } barrack:
                    choose(barrack);
                    break;
                case "train":
                    openShopAt("Barrack");
                    break;
                case "battle":
                    u.battleButtonInner.Get<BtnBattleOpenUI>().OnPointerDown(null);
                    break;
                case "quest":
                    u.setPopupUI(u.missionUI, "");
                    break;
                case "daily":
                    u.setPopupUI(u.dailyTaskUI, "");
                    break;
                case var building:
                    // The first letter is raised and the last two characters are cut off: "farmLv"
                    // becomes "Farm".
                    openShopAt(char.ToUpperInvariant(building[0]) + building[1..^2]);
                    break;
            }
        }
    }

    private void choose(SceneObject building)
    {
        u.setPopupButtons(building.Get<Building>().buildingID);
        u.activeBuildingObj = building;
    }

    private void openShopAt(string buildType)
    {
        u.unsetPopupButtons(false);
        var shop = Stage.Screens.Find("shopBuildingUI");
        u.setPopupUI(shop, "");
        // The entry's name must equal buildType, since the scroll target and the button are both
        // found by it.
        shop.GetInChildren<ScrollView>().ScrollTo(Stage.Screens.Find("shopBuildingUI/" + buildType));
        Stage.Screens.Find($"shopBuildingUI/{buildType}/btnBuild").Get<Animator>().Play("info");
    }
}
