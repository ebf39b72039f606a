using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The building stays where it stands now: a new one is entered and begun, a moved one has its new place.</summary>
public class BtnYes : GameBehaviour, IPointerDown
{
    public CtlBuildingAnimation target;

    /// <summary>Pale where there is no room. Pressed, it says so.</summary>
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
            // The city has no room for another one after all.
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

    private void tellNotices(CtlNoticeUI notices)
    {
        switch (target.buildType)
        {
            case "EvolutionLab": notices?.finishNotice("n19"); break;
            case "Bank": notices?.finishNotice("n15"); break;
            case "Treasury": notices?.finishNotice("n16"); break;
            case "Factory": notices?.finishNotice("n17"); break;
            case "Warehouse": notices?.finishNotice("n18"); break;
            case "Barrack": notices?.startNotice("n5"); break;
            case "Camp":
                notices?.finishNotice("n6");
                notices?.finishNotice("n6b");
                notices?.startNotice("n6c");
                break;
        }
    }
}

/// <summary>A new building is taken back, a moved one returns to its old place.</summary>
public class BtnNo : GameBehaviour, IPointerDown
{
    public CtlBuildingAnimation target;

    public virtual void OnPointerDown(PointerEvent pointer) => target.cancel();
}
