using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>An attack on the player, in the list of reports. He can take revenge for it once.</summary>
public class CtlDefenseReportItem : DefenseReport, IPointerDown
{
    public string urid, targetUUID;
    public int index;
    public bool canRevenge;

    [Scene] public Image oppNation;
    [Scene("msgTime")] public Text msgTimeText;
    [Scene("infoButton")] public BtnReportInfo btnReportInfo;
    [Scene("deleteButton")] public BtnReportDel btnReportDel;
    [Scene] public SceneObject revengeButton, gotAway;

    /// <summary>A press anywhere on the row opens the report.</summary>
    public virtual void OnPointerDown(PointerEvent pointer) => btnReportInfo.OnPointerDown(pointer);

    public virtual void manualUpdate()
    {
        if (i.getDefenseReportByIndex(index) is not { } report)
        {
            Object.Active = false;
            return;
        }
        (urid, targetUUID) = (report.Text("urid"), report.Text("attackerPlayerInfo", "uuid"));
        // The result must match the change in honor, which the row shows, too.
        ShowResult(report, report.HasField("defenderHonorInc") ? report.Long("defenderHonorInc") >= 0 : report.Int("stars") < 1);
        gotAway.Active = report.Int("stars") < 1 && HasLost;
        foreach (var cell in (ReadOnlySpan<ResourceCell>)[rewardMoney, rewardMaterial, rewardCivRes])
            cell.number.Instead = gotAway.Active ? cell.number.Value.TrimStart('-') : null;
        if (i.getBattleKind(report.Text("mode")).defenseTitle is { } title) resultText.Value = u.getRedText(i.lng.getText(title));
        oppNation.SpriteName = report.Text("attackerPlayerInfo", "nation") is { Length: > 0 } nation ? nation : SpriteLibrary.None;
        u.showAge(msgTimeText, i.d.serverTime - report.Long("validTimestamp"));
        (btnReportInfo.urid, btnReportInfo.mode) = (btnReportDel.urid, btnReportDel.mode) = (urid, "defense");
        revengeButton.Active = canRevenge = report.Flag("canRevenge");
    }

    /// <summary>Shows the attacker, so that the player can take revenge. For that, he needs an army at home.</summary>
    public virtual void revengeRequest()
    {
        if ((i.nobodyToFight ?? (u.isFighting ? "BattleNeedWait" : null)) is { } reason)
        {
            u.toast(i.lng.getText(reason), "red");
            return;
        }
        i.r.getTargetMatch(Row.Of(("targetUUID", targetUUID), ("urid", urid), ("isRevenge", true)));
        u.waiting = true;
    }
}
