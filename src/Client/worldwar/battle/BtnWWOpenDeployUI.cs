using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Opens the screen on which the player chooses the soldiers for the fight for a city.</summary>
public class BtnWWOpenDeployUI : GameBehaviour, IPointerDown
{
    /// <summary>The city's id. The screen that contains this button sets it.</summary>
    public string ucid = "";

    [Scene("wwDeployUI")] public CtlWWDeployUI ctlWWDeployUI;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (i.marchRefusalOf(ucid, i.cityData.At(ucid).Int("st")) is { } reason)
        {
            u.toast(i.lng.getText(reason == "DeployPlayerTSHint" && i.isPresident() ? "DeployBroTSHint" : reason), "red");
            return;
        }
        ctlWWDeployUI.ucid = ucid;
        ctlWWDeployUI.initVars();
        ctlWWDeployUI.Object.Active = true;
    }
}
