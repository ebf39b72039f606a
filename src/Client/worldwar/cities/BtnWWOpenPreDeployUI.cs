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
        u.ctlWorldWarUI.glideTo(ucid);
        if (i.refusalOf(ucid, i.cityData[ucid].Int("st")) is { } reason)
        {
            u.toast(i.lng.getText(reason), "red");
            return;
        }
        ctlWWBattlePreUI.ucid = ucid;
        ctlWWBattlePreUI.OnEnabled();
        u.wwPreDeployUI.Active = true;
    }
}
