using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>An army that waits outside the city for its turn to fight.</summary>
public class CtlWWBattleWaitItem : CityRow
{
    /// <summary>The army's place in the city's list "battling".</summary>
    public int battleIndex;

    public XSONObject battleInfo, attackerPlayerInfo, attackerUnits;

    [Scene] public Image attackerNation, attackerBroIcon;
    [Scene] public Text attackerPlayerName, attackerBroName;
    [Scene] public List<CtlWWBattleWaitItemUnit> attackerArmy;

    public override void OnEnabled()
    {
        battleInfo = i.cityXSON.At(ucid, "battling")?[battleIndex];
        (attackerPlayerInfo, attackerUnits) = (battleInfo.At("data"), battleInfo.At("units"));
        base.OnEnabled();
    }

    public override void updateUI()
    {
        tellWho(attackerPlayerInfo, attackerNation, attackerPlayerName, attackerBroIcon, attackerBroName);
        tellArmy(attackerUnits, attackerArmy);
    }
}
