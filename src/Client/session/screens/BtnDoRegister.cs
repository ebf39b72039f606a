using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Sends the registration form, which either creates a new account or gives a guest's account a name and a password.</summary>
public class BtnDoRegister : GameBehaviour, IPointerDown
{
    private const int ShortestName = 3, ShortestPassword = 4;

    [Scene("registerUI")] public CtlRegisterUI ctlRegisterUI;

    public virtual void OnPointerDown(PointerEvent pointer) => doReg();

    public virtual void doReg()
    {
        var form = ctlRegisterUI;
        var (name, password, invitation) = (u.censorInput(form.username), u.censorInput(TextFilter.password(form.password)), u.censorInput(form.invitationStr));
        var wrong = name.Count(static letter => !char.IsWhiteSpace(letter)) < ShortestName ? "RegNameLeast"
            : form.isNameJustCut ? "MaxUsername"
            : password == "" ? "RegPwdNeed"
            : form.isPasswordCut ? "MaxPwd"
            : password.Length < ShortestPassword ? "RegPwdLeast"
            : form.nation == "" ? "RegNationNeed"
            : form.password.Contains('"') ? "RegPwdIllegal"
            : null;
        if (wrong is not null)
        {
            u.toast(i.lng.getText(wrong), "red");
            return;
        }
        u.waiting = true;
        if (form.isBind) i.bindAccount(name, password, invitation, form.nation, form.longitude, form.latitude);
        else i.register(name, password, invitation, form.nation, form.longitude, form.latitude);
    }
}

/// <summary>Leaves the form. A guest who wanted a name returns to his city, everybody else to the start screen's choices.</summary>
public class BtnRegisterReturn : GameBehaviour, IPointerDown
{
    [Scene("startUI")] public CtlStartUI ctlStartUI;
    [Scene("registerUI")] public CtlRegisterUI ctlRegisterUI;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        ctlStartUI.showChoices();
        if (ctlRegisterUI.isBind) u.endBindOverlay();
    }
}
