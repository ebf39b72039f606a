using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>From the fight for a city to the choice of soldiers for it.</summary>
public class BtnWWOpenDeployUI : GameBehaviour, IPointerDown
{
    /// <summary>The city, which its screen names.</summary>
    public string ucid = "";

    [Scene("wwDeployUI")] public CtlWWDeployUI ctlWWDeployUI;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        var star = i.cityData.At(ucid).Int("st");
        if (i.isCityDeployable(ucid, star))
        {
            ctlWWDeployUI.ucid = ucid;
            ctlWWDeployUI.initVars();
            ctlWWDeployUI.Object.Active = true;
        }
        else if (!i.checkCityDeployTS(ucid)) u.toast(i.lng.getText(i.isPresident() ? "DeployBroTSHint" : "DeployPlayerTSHint"), "red");
        else u.toast(i.lng.getText(i.checkCityDeployTime(ucid, star) ? "AllianceMemberOnly" : "AttackTimeMissed"), "red");
    }
}
