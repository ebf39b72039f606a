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
        else if (i.getQuestInfo(key).Text("targetObj") == "palaceLv")
        {
            u.unsetPopupUI();
            u.setPopupButtons(u.palaceObj.Get<Building>().buildingID);
            u.activeBuildingObj = u.palaceObj;
        }
        else
        {
            u.unsetPopupButtons(false);
            u.setPopupUI(Stage.Screens.Find("shopBuildingUI"), "");
        }
    }
}
