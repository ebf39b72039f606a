using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The row of a task of the day. It is hidden from players who don't have the task. If the task is locked, the row says what unlocks it.</summary>
public class CtlDailyTaskShell : GameBehaviour
{
    public string taskID = "";

    [Scene] public SceneObject lockCover, vipIcon;
    [Scene] public Text lockDesc;

    public override void OnEnabled() => updateUI();

    public virtual void updateUI()
    {
        var terms = new DailyTaskTerms(i, taskID);
        Object.Active = terms.isShown;
        if (!Object.Active) return;
        vipIcon.Active = terms.vipLv > 0;
        lockCover.Active = terms.isLocked;
        if (!terms.isLocked) return;
        lockDesc.Value = terms.needsVIP ? "VIP Lv. " + terms.vipLv : terms.needsPalace ? i.lng.getText("TownHallLv") + terms.palaceLv : i.lng.getText("BtnBrotherhood");
        lockDesc.Instead = terms.needsPalace && !terms.needsVIP ? u.getBuildingNameByType("Palace") + " Lv. " + terms.palaceLv : null;
    }
}
