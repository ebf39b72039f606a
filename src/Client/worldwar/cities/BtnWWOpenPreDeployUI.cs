using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>On a city's row and its button: opens the fight for the city while the player can take part, else says why he can't.</summary>
public class BtnWWOpenPreDeployUI : GameBehaviour, IPointerDown
{
    public CtlWWBattlePreUI ctlWWBattlePreUI => u.wwPreDeployUI.Get<CtlWWBattlePreUI>();
    public CtlWorldWarCityItem ctlWorldWarCityItem => Object.GetInParents<CtlWorldWarCityItem>();

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        var ucid = ctlWorldWarCityItem.ucid;
        var star = i.cityData[ucid].Int("st");
        u.ctlWorldWarUI.glideTo(ucid);
        if (!i.isCityDeployable(ucid, star))
        {
            u.toast(i.lng.getText(!i.checkCityDeployTS(ucid) ? "DeployPlayerTSHint" : !i.checkCityDeployTime(ucid, star) ? "AttackTimeMissed" : "AllianceMemberOnly"), "red");
            return;
        }
        ctlWWBattlePreUI.ucid = ucid;
        ctlWWBattlePreUI.OnEnabled();
        u.wwPreDeployUI.Active = true;
    }
}
