/*
 * On a press, opens the missions, the daily tasks, the shop or the palace's buttons, depending on
 * isNormalTask and the guide's present task. OnEnabled clears isNormalTask, so a caller that wants
 * the missions has to set it after the button is enabled.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Leads to where the guide's present task is done.</summary>
public class BtnGuideDetails : GameBehaviour, IPointerDown
{
    /// <summary>It leads to the missions in place of the guide.</summary>
    public bool isNormalTask;

    public override void OnEnabled() => isNormalTask = false;

    public virtual void OnPointerDown(PointerEvent pointer) => openGuideDetails();

    public virtual void openGuideDetails()
    {
        var key = i.getAvaiableGuideTask();
        if (isNormalTask) u.setPopupUI(u.missionUI, "");
        else if (key == DataEngine.DailyReward) u.setPopupUI(u.dailyTaskUI, "");
        else if (i.getQuestInfo(key).Text("targetObj") is not "palaceLv" and var target) openShopAt(target);
        else
        {
            u.setPopupButtons(u.palaceObj.Get<Building>().buildingID);
            u.activeBuildingObj = u.palaceObj;
        }
    }

    /// <param name="target">As "campLv".</param>
    private void openShopAt(string target)
    {
        u.unsetPopupButtons(false);
        var shop = Stage.Screens.Find("shopBuildingUI");
        u.setPopupUI(shop, "");
        // The entry's name is the target with a capital and without its last two characters:
        // "campLv" gives "C" + "amp".
        shop.GetInChildren<ScrollView>().ScrollTo(Stage.Screens.Find("shopBuildingUI/" + char.ToUpperInvariant(target[0]) + target[1..^2]));
    }
}
