using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Ends the session. The player can then choose from this device's accounts again.</summary>
public class BtnLogout : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer) => i.needRestart = true;
}

/// <summary>Opens the log-in form that adds another account to this device.</summary>
public class BtnSwitchAccount : GameBehaviour, IPointerDown
{
    public SceneObject switchLoginUI;

    public virtual void OnPointerDown(PointerEvent pointer) => switchLoginUI.Active = true;
}

/// <summary>Plays at once with a guest account.</summary>
public class BtnDoAutoRegister : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer) => doAutoReg();

    public virtual void doAutoReg()
    {
        u.waiting = true;
        i.autoRegister();
    }
}

/// <summary>Ends the program, just as closing the window does.</summary>
public class BtnApplicationTerminate : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer) => Stage.Platform.Quit();
}

/// <summary>Sends the invitation code that a friend gave the player.</summary>
public class BtnSetInvitation : GameBehaviour, IPointerDown
{
    public CtlAccountUI accountUI;

    public virtual void OnPointerDown(PointerEvent pointer) => doSetInvitation();

    public virtual void doSetInvitation()
    {
        var code = u.censorInput(accountUI.invitationStr);
        if (code == "")
        {
            u.toast(i.lng.getText("InvitationInputHint"), "red");
            return;
        }
        i.r.setInvitation(Row.Of(("invitationCode", code)));
    }
}
