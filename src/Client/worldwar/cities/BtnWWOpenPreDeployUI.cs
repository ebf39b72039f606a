using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Opens the window with the fight for a city, or says why it is closed to the player. Both the city's row and the button on it do this.</summary>
public class BtnWWOpenPreDeployUI : GameBehaviour, IPointerDown
{
    public CtlWWBattlePreUI ctlWWBattlePreUI => u.wwPreDeployUI.Get<CtlWWBattlePreUI>();
    public CtlWorldWarCityItem ctlWorldWarCityItem => Object.GetInParents<CtlWorldWarCityItem>();

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        var ucid = ctlWorldWarCityItem.ucid;
        u.ctlWorldWarUI.glideTo(ucid);
        if (i.closedBy(ucid, i.cityData[ucid].Int("st")) is { } reason)
        {
            // A row that shows the button for loot has no countdown to the next fight, so the message says how long the player has to wait.
            var hidden = reason == "AttackTimeMissed" && ctlWorldWarCityItem.lootButton.Object.Active;
            u.toast(hidden ? i.lng.getText("Waiting") + " " + u.getReadableCountdownText(ctlWorldWarCityItem.deployStart - i.d.serverTime) : i.lng.getText(reason), "red");
            return;
        }
        u.ctlWorldWarUI.uncover();
        ctlWWBattlePreUI.ucid = ucid;
        ctlWWBattlePreUI.OnEnabled();
        u.wwPreDeployUI.Active = true;
    }
}
