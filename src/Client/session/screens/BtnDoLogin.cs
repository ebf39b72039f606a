using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Sends the log-in form.</summary>
public class BtnDoLogin : GameBehaviour, IPointerDown
{
    [Scene("loginUI")] public CtlLoginUI ctlLoginUI;

    public virtual void OnPointerDown(PointerEvent pointer) => doLogin();

    public virtual void doLogin()
    {
        var (name, password) = (u.censorInput(ctlLoginUI.username), u.censorInput(ctlLoginUI.password));
        if (name == "")
        {
            u.toast(i.lng.getText("RegNameNeed"), "red");
            return;
        }
        if (ctlLoginUI.password.Contains('"'))
        {
            u.toast(i.lng.getText("RegPwdIllegal"), "red");
            return;
        }
        i.shortForm = ctlLoginUI.password.Length > CtlRegisterUI.LongestPassword
            ? Row.Of(("username", name), ("password", u.censorInput(ctlLoginUI.password[..CtlRegisterUI.LongestPassword]))) : null;
        if (!ctlLoginUI.isAccountAdd)
        {
            u.waiting = true;
            i.login(name, password);
        }
        else if (name == i.d.username) ctlLoginUI.Object.Active = false;
        else
        {
            u.waiting = true;
            i.r.loginTest(Row.Of(("username", name), ("password", password)));
        }
    }
}
