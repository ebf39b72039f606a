using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Confirms the place of a building that is new or was moved. The construction of a new one then begins.</summary>
public class BtnYes : GameBehaviour, IPointerDown
{
    public CtlBuildingAnimation target;

    /// <summary>Fades the button while the building can't stay where it is. A press on the button then says so.</summary>
    public override void OnFrame() => Get<Image>().Alpha = target.checkCollision() ? 0.45f : 1;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (target.checkCollision())
        {
            u.toast(i.lng.getText("RelocateCant"), "red");
            return;
        }
        if (target.buildingInit) callBuildingInit();
        else target.endDrag(true);
    }

    public virtual void callBuildingInit()
    {
        if (target.Get<Building>().initSetting() is not { } id)
        {
            // While the player was choosing the place, the city reached the limit for this type of building.
            target.cancel();
            return;
        }
        i.endPlacing();
        target.setVaribles(false, target.buildType, 0, id);
        target.resetStatus();
        tellNotices(u.ctlNoticeUI);
        i.tk.refreshGuideInfo();
        i.updateQuests();
    }

    /// <summary>Ends the guide's notices that led to this building, and starts the next one.</summary>
    private void tellNotices(CtlNoticeUI notices)
    {
        if (notices is null) return;
        if (target.buildType != "Palace") notices.finishErrand(CtlNoticeUI.FirstBuilding);
        switch (target.buildType)
        {
            case "EvolutionLab": next("task10", "n19c"); break;
            case "Bank": next("task6", "n15c"); break;
            case "Treasury": next("task7", "n16c"); break;
            case "Factory": next("task8", "n17c"); break;
            case "Warehouse": next("task9", "n18c"); break;
            case "Barrack": notices.startNotice("n5"); break;
            case "Camp": next("task1", "n6c"); break;
        }

        void next(string task, string notice)
        {
            notices.finishErrand(task);
            notices.startNotice(notice);
        }
    }
}

/// <summary>Removes and refunds a new building, or returns a moved one to its old place.</summary>
public class BtnNo : GameBehaviour, IPointerDown
{
    public CtlBuildingAnimation target;

    public virtual void OnPointerDown(PointerEvent pointer) => target.cancel();
}
