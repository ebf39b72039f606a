/*
 * Fills one row with a finished fight from the city's record. OnEnabled picks the report by
 * battleIndex and splits it into the two sides, then the base method reads the city and calls
 * updateUI to draw them. The caller therefore has to set ucid and battleIndex before it shows the
 * row.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A fight that is over: who won, and which soldiers each side had.</summary>
public class CtlWWBattleHistoryItem : CityRow
{
    /// <summary>The fight's place in the city's list "battleHistory".</summary>
    public int battleIndex;

    public XSONObject battleReport, attackerPlayerInfo, defenderPlayerInfo, attackerUnits, defenderUnits;

    [Scene] public Text attackerResult, attackerPlayerName, attackerBroName, defenderResult, defenderPlayerName, defenderBroName, time;
    [Scene] public Image attackerNation, attackerBroIcon, defenderNation, defenderBroIcon;
    [Scene] public List<CtlWWBattleHistoryItemUnit> attackerArmy, defenderArmy;

    public override void OnEnabled()
    {
        // The caller counts back from the end of the list: of 5 fights, the first row gets index
        // 4.
        battleReport = i.cityXSON.At(ucid, "battleHistory")?[battleIndex];
        (attackerPlayerInfo, defenderPlayerInfo) = (battleReport.At("attackerPlayerInfo"), battleReport.At("defenderPlayerInfo"));
        (attackerUnits, defenderUnits) = (battleReport.At("attackerUnits"), battleReport.At("defenderUnits"));
        // Comes last because it calls updateUI, which needs the fields set above.
        base.OnEnabled();
    }

    public override void updateUI()
    {
        // The stars are the attacker's: 1 or more means that he won, 0 that the defender did.
        var (won, lost) = (u.getGreenText(i.lng.getText("WIN")), u.getRedText(i.lng.getText("LOST")));
        (attackerResult.Value, defenderResult.Value) = battleReport.Int("stars") >= 1 ? (won, lost) : (lost, won);
        tellWho(attackerPlayerInfo, attackerNation, attackerPlayerName, attackerBroIcon, attackerBroName);
        tellArmy(attackerUnits, attackerArmy);
        tellWho(defenderPlayerInfo, defenderNation, defenderPlayerName, defenderBroIcon, defenderBroName);
        tellArmy(defenderUnits, defenderArmy);
        u.showAge(time, i.d.serverTime - battleReport.Long("validTimestamp"));
    }
}
