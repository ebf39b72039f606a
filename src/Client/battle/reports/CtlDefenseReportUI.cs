using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The full report of an attack on the player. He can ask his brotherhood to take revenge on the attacker.</summary>
public class CtlDefenseReportUI : DefenseReport
{
    [Scene] public Text defenseReportTitle, attackerUnitLostTitle, defenseUnitLostTitle, notice, broRevengeTitle, broRevengeName, councilBuffNr;
    [Scene] public SceneObject broArmy, broArmy2, broRevenge, broRevengePanel, councilBuffPanel;
    [Scene] public Image broRevengeIcon;

    public override void OnEnabled()
    {
        manualUpdate();
    }

    public virtual void manualUpdate()
    {
        if (i.getDefenseReportByURID(u.ctlMessageUI.activeDefenseURID) is not { } report)
        {
            Object.Active = false;
            return;
        }
        var kind = i.getBattleKind(report.Text("mode"));
        ShowResult(report, report.Int("stars") < 1);
        attackerUnitLostTitle.Value = report.Text("attackerName");
        defenseUnitLostTitle.Value = report.Text("defenderName");
        notice.Instead = HasLost && report.Int("stars") < 1 ? i.lng.getText("LootThoughBeaten") : null;
        broRevenge.Active = i.isPlayerInBrotherhood() && report.HasField("broRevengeRequested") && !report.Flag("broRevengeRequested");

        broRevengePanel.Active = report.Flag("isBroRevenge");
        if (kind.defenseTitle is { } title) resultText.Value = u.getRedText(i.lng.getText(broRevengePanel.Active ? "BroWanted" : title));
        if (broRevengePanel.Active)
        {
            broRevengeIcon.SpriteName = report.Text("attackerPlayerInfo", "brotherhoodIcon") is { Length: > 0 } sign ? sign : SpriteLibrary.None;
            broRevengeName.Value = report.Text("attackerPlayerInfo", "brotherhoodName");
        }

        var bonus = report.Int("councilAtkBuff");
        councilBuffPanel.Active = kind.look is { Council: true } && bonus >= 1;
        var words = i.lng.getText("CouncilWWBuff");
        // In languages that put a space after a percent sign, the translated words already begin with that space.
        if (councilBuffPanel.Active) (councilBuffNr.Value, councilBuffNr.Instead) = (bonus + "% " + words, bonus + "%" + words);
        // Each of these rows hides itself again if its side had borrowed no soldiers.
        broArmy.Active = broArmy2.Active = true;
    }

    public virtual void broRevengeRequest()
    {
        broRevenge.Active = false;
        if (i.getDefenseReportByURID(u.ctlMessageUI.activeDefenseURID) is { } report) i.askForRevenge(report);
    }
}
