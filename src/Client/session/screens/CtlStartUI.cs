using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The first screen of a player without an account: register, log in, or play at once as a guest.</summary>
public class CtlStartUI : GameBehaviour
{
    [Scene] public SceneObject initUI, accountsUI, registerUI, loginUI, lockedUI;

    [Scene("gameTitle")] public Text gameTitleText;
    [Scene("regBtn")] public Text regBtnText;
    [Scene("loginBtn")] public Text loginBtnText;
    [Scene("tryBtn")] public Text tryBtnText;

    public bool activeRegister;
    public bool activeLogin;
    public bool activeTrial;

    /// <summary>Applies the requests. One for a form stays in force until another takes its place or the player goes back.</summary>
    public override void OnFixedStep()
    {
        if (i.accountsListed && !i.initAsyncFinished)
        {
            // The link gets ready while the player looks at the accounts: if he is faster, he waits for it.
            if (activeRegister || activeLogin || activeTrial) u.waiting = !i.otherKeyUI.Active;
            return;
        }
        if (activeRegister)
        {
            activeLogin = false;
            Show(registerUI);
        }
        if (activeLogin) Show(loginUI);
        if (!activeTrial) return;
        activeTrial = activeRegister = activeLogin = false;
        u.waiting = true;
        Show(null);
        i.autoRegister();
    }

    /// <summary>The city has taken this screen's place: whoever has to choose again begins with the choices, not at an earlier form.</summary>
    public override void OnDisabled() => showChoices();

    /// <summary>Back from a form.</summary>
    public virtual void showChoices()
    {
        activeTrial = activeRegister = activeLogin = false;
        Show(null);
    }

    /// <summary>The game goes on with a stored account after all.</summary>
    public void hideChoices() => initUI.Active = lockedUI.Active = false;

    /// <summary>A player at one of the forms stays there, except for a guest who wanted a name and is no longer playing.</summary>
    public virtual void showChoicesUnlessBusy()
    {
        if (registerUI.Active && registerUI.Get<CtlRegisterUI>().isBind) showChoices();
        else if (!registerUI.Active && !loginUI.Active) Show(null);
    }

    /// <summary>Shows one of the forms in place of the choices, or the choices, with this device's accounts if they are listed.</summary>
    private void Show(SceneObject form)
    {
        initUI.Active = form is null && !i.accountsListed;
        accountsUI.Active = form is null && i.accountsListed;
        lockedUI.Active = form is null && i.d is { } d && (d.lockedAccount ?? d.refusedAccount ?? (object)d.absentAccount) is not null;
        registerUI.Active = form == registerUI;
        loginUI.Active = form == loginUI;
    }
}
