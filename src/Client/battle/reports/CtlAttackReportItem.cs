/*
 * Fills one row of the report list from the attack report at the row's index, and passes presses
 * on to its info button. The index must be set before manualUpdate, which draws the row and gives
 * both buttons the report's urid, so that they act on the report shown last.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>One of the player's attacks, in the list of reports.</summary>
public class CtlAttackReportItem : AttackReport, IPointerDown
{
    /// <summary>
    /// The first two amounts already include the honor bonus, the same totals that decide in
    /// ShowLoot whether those cells appear.
    /// </summary>
    private static readonly string[] spoils = ["oppLootMoneyWithReward", "oppLootMaterialWithReward", "oppLootCivRes", "oppLootTimeSand", "oppLootGem"];

    public string urid;
    public int index;

    [Scene] public Image sign, oppNation;
    [Scene("msgTime")] public Text msgTimeText;
    [Scene] public SceneObject msgRewards;
    [Scene("infoButton")] public BtnReportInfo btnReportInfo;
    [Scene("deleteButton")] public BtnReportDel btnReportDel;

    public override void OnStarted() => u.ctlNoticeUI?.startNotice("n29");

    /// <summary>A press anywhere on the row opens the report.</summary>
    public virtual void OnPointerDown(PointerEvent pointer)
    {
        // manualUpdate hides this button for spy reports, so a press on their row does nothing.
        if (btnReportInfo.Object.Active) btnReportInfo.OnPointerDown(pointer);
    }

    public virtual void manualUpdate()
    {
        if (i.getAttackReportByIndex(index) is not { } report)
        {
            // Nothing below shows the row again, so a reused row must be activated by its caller.
            Object.Active = false;
            return;
        }
        urid = report.Text("urid");
        ShowResult(report);
        // In historical battles, the opponent has no flag.
        oppNation.SpriteName = report.Text("defenderPlayerInfo", "nation") is { Length: > 0 } nation ? nation : SpriteLibrary.None;
        oppNation.Object.Active = oppNation.SpriteName != SpriteLibrary.None;
        u.showAge(msgTimeText, i.d.serverTime - report.Long("validTimestamp"));
        msgRewards.Active = Array.Exists(spoils, name => report.Long(name) != 0);
        ShowLoot(report, "+");
        (btnReportInfo.urid, btnReportInfo.mode) = (btnReportDel.urid, btnReportDel.mode) = (urid, "attack");
        var ofSpies = report.Text("mode") == "spyMarch";
        btnReportInfo.Object.Active = !ofSpies;
        sign.SpriteName = ofSpies ? "btnSpyMarch" : "btnHistory";
        // The sign only stands in for a missing flag: a spy report with a nation shows the flag
        // alone.
        sign.Object.Active = !oppNation.Object.Active;
    }
}
