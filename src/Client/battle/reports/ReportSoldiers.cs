using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>One type of soldier on one side of a battle: how many there were, and how many fell.</summary>
public abstract class ReportUnit : GameBehaviour
{
    private static readonly XSONObject Nothing = XSONObject.obj;

    /// <summary>Whether the soldiers belong to the player who was attacked, not to the attacker.</summary>
    public bool isDefender;

    /// <summary>Whether the soldiers were borrowed from the brotherhood. If so, the report says which type they are.</summary>
    public bool isBroArmy;

    public string unitType = "";

    [Scene] public Image UnitIcon;
    [Scene] public Text TypeName, UnitName, UnitNr;
    [Scene] public Image[] stars;

    protected abstract XSONObject Report { get; }

    public override void OnEnabled()
    {
        var report = Report ?? Nothing;
        var units = report.At(isDefender ? "defenderUnits" : "attackerUnits");
        var lost = report.At(isBroArmy ? isDefender ? "defenderBroUnitsLost" : "broUnitsLost" : isDefender ? "defenderUnitsLost" : "unitsLost");
        var soldiers = units.At(isBroArmy ? "broArmy" : unitType);
        if (isBroArmy)
        {
            Object.Active = soldiers.At("own") is not null;
            if (!Object.Active) return;
            unitType = soldiers.Text("unitType");
        }
        // If the report lacks the army or its losses, both numbers are shown as 0. For borrowed soldiers, missing losses only mean that none fell.
        var known = units is not null && (isBroArmy || lost.At(unitType) is not null);
        var phase = units is null ? 1 : soldiers.Int("unitPhase");
        UnitIcon.Sprite = u.getUnitImageByTypePhase(unitType, phase);
        TypeName.Value = u.getUnitTypeShowName(unitType);
        UnitName.Value = u.getUnitShowNameByTypePhase(unitType, phase);
        var own = u.getNumberText(known ? soldiers.Long("own") : 0);
        var fallen = u.getNumberText(!known ? 0 : lost is { IsArray: true, Count: > 0 } ? lost[0].Long() : lost.Long(unitType));
        (UnitNr.Value, UnitNr.Instead) = (own + "-" + u.getRedText(fallen), own + u.getRedText(" -" + fallen));
        updateStars(soldiers.Int("star"));
        if (!isBroArmy) Object.ShowPresence(stars, known && soldiers.Long("own") > 0);
    }

    public virtual void updateStars(int starCount) => stars.Light(starCount);
}

public class CtlAttackReportUnit : ReportUnit
{
    protected override XSONObject Report => i.getAttackReportByURID(u.ctlMessageUI.activeAttackURID);
}

public class CtlDefenseReportUnit : ReportUnit
{
    protected override XSONObject Report => i.getDefenseReportByURID(u.ctlMessageUI.activeDefenseURID);
}

/// <summary>The percentages by which the attack and the health of one type of soldier were raised.</summary>
public abstract class ReportBuff : GameBehaviour
{
    public bool isDefender;
    public string unitType = "";

    [Scene] public Text atkBuff, hpBuff;

    protected abstract XSONObject Report { get; }

    public override void OnEnabled()
    {
        var buffs = Report.At(isDefender ? "defenderBuffList" : "attackerBuffList");
        atkBuff.Value = "+ " + buffs.Long(unitType + "AtkBuff") + " %";
        hpBuff.Value = "+ " + buffs.Long(unitType + "HealthBuff") + " %";
    }
}

public class CtlAttackReportBuff : ReportBuff
{
    protected override XSONObject Report => i.getAttackReportByURID(u.ctlMessageUI.activeAttackURID);
}

public class CtlDefenseReportBuff : ReportBuff
{
    protected override XSONObject Report => i.getDefenseReportByURID(u.ctlMessageUI.activeDefenseURID);
}
