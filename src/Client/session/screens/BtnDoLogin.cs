/*
 * A press checks the stored name and password, keeps other spellings of the password in
 * i.otherForms, and then logs in or, when an account is being added, calls loginTest.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Sends the log-in form.</summary>
public class BtnDoLogin : GameBehaviour, IPointerDown
{
    [Scene("loginUI")] public CtlLoginUI ctlLoginUI;

    public virtual void OnPointerDown(PointerEvent pointer) => doLogin();

    public virtual void doLogin()
    {
        var typed = ctlLoginUI.password;
        var (name, password) = (u.censorInput(ctlLoginUI.username), u.censorInput(TextFilter.password(typed)));
        if (name == "")
        {
            u.toast(i.lng.getText("RegNameNeed"), "red");
            return;
        }
        if (typed.Contains('"'))
        {
            u.toast(i.lng.getText("RegPwdIllegal"), "red");
            return;
        }
        var cut = typed[..Math.Min(typed.Length, CtlRegisterUI.LongestPassword)];
        // Keeps the unfiltered text and its first 18 characters, the length to which registration
        // cuts, unless they equal the password sent. If filtering changes nothing in 20
        // characters, only the 18-character form remains.
        i.otherForms = new(new[] { typed, cut }.Select(u.censorInput).Distinct().Where(other => other != password).Select(other => Row.Of(("username", name), ("password", other))));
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
