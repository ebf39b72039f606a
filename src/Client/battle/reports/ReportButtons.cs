using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A button in the row of a report.</summary>
public abstract class ReportButton : GameBehaviour, IPointerDown
{
    /// <summary>"attack" or "defense".</summary>
    public string mode;

    public string urid;

    public abstract void OnPointerDown(PointerEvent pointer);
}

/// <summary>Deletes a report. The next report moves up into its row, so a double click must not delete that one, too.</summary>
public class BtnReportDel : ReportButton
{
    private OnePress press;

    public override void OnPointerDown(PointerEvent pointer)
    {
        if (!press.Take(i)) return;
        if (mode == "attack") i.deleteAttackReportByURID(urid);
        if (mode == "defense") i.deleteDefenseReportByURID(urid);
        u.ctlMessageUI.fillLists();
    }
}

public class BtnReportInfo : ReportButton
{
    public override void OnPointerDown(PointerEvent pointer)
    {
        switch (mode)
        {
            case "attack":
                u.ctlMessageUI.activeAttackURID = urid;
                u.ctlMessageUI.openAttackReportUI();
                break;
            case "defense":
                u.ctlMessageUI.activeDefenseURID = urid;
                u.ctlMessageUI.openDefenseReportUI();
                break;
        }
    }
}

/// <summary>The message that a battle has ended. A press on it opens the battle's report.</summary>
public class BtnToldBattle : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (u.toastMsg.shownReport is not { } urid) return;
        u.toastMsg.endEarly();
        u.openReport(urid);
    }
}

/// <summary>Opens the report of the last battle. While the army is still fighting, the button only says so.</summary>
public class BtnLastBattle : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer)
    {
        var last = i.getAllAttackReports().list.LastOrDefault(static report => report.Flag("handled") && report.Text("mode") != "spyMarch");
        if (u.isMatchBattling()) u.toast(i.lng.getText("BattleNeedWait"), "normal");
        else if (last is null) u.toast(i.lng.getText("NoAttackReports"), "normal");
        else u.openAttackReport(last.Text("urid"));
    }
}

/// <summary>Opens the player's scrolls and items.</summary>
public class BtnToInventory : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer)
    {
        u.ctlNoticeUI?.finishNotice("n30");
        u.ctlMessageUI.attackReportUI.Active = false;
        u.setPopupUI(u.inventoryUI, "");
    }
}
