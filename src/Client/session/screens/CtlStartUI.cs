using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The start screen: the player registers, logs in, plays at once as a guest, or chooses one of this device's accounts.</summary>
public class CtlStartUI : GameBehaviour
{
    [Scene] public SceneObject initUI, accountsUI, registerUI, loginUI, lockedUI;

    [Scene("gameTitle")] public Text gameTitleText;
    [Scene("regBtn")] public Text regBtnText;
    [Scene("loginBtn")] public Text loginBtnText;
    [Scene("tryBtn")] public Text tryBtnText;
    [Scene] public Button trialChoice;

    public bool activeRegister;
    public bool activeLogin;
    public bool activeTrial;

    /// <summary>
    /// Carries out what the start screen's buttons have requested. A form that was requested stays open until the player leaves it.
    /// </summary>
    public override void OnFixedStep()
    {
        if (i.accountsListed && !i.initAsyncFinished)
        {
            // The game connects while the player looks at the accounts. If he chooses before the game is ready, he has to wait.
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

    /// <summary>
    /// Called when the city has replaced this screen. Closes the form that the player used,
    /// so that the screen begins with the choices when it opens again.
    /// </summary>
    public override void OnDisabled() => showChoices();

    public virtual void showChoices()
    {
        activeTrial = activeRegister = activeLogin = false;
        Show(null);
    }

    /// <summary>Hides the choices, because the game continues with a stored account after all.</summary>
    public void hideChoices() => initUI.Active = lockedUI.Active = false;

    /// <summary>
    /// Shows the choices, unless the player is registering or logging in. If the form in which a guest
    /// names his account is open, it is closed, because the guest's session has ended.
    /// </summary>
    public virtual void showChoicesUnlessBusy()
    {
        if (registerUI.Active && registerUI.Get<CtlRegisterUI>().isBind) showChoices();
        else if (!registerUI.Active && !loginUI.Active) Show(null);
    }

    /// <summary>Shows the given form. If it is null, the choices are shown instead, together with this device's accounts if they are listed.</summary>
    private void Show(SceneObject form)
    {
        initUI.Active = form is null && !i.accountsListed;
        accountsUI.Active = form is null && i.accountsListed;
        lockedUI.Active = form is null && i.d is { } d && (d.lockedAccount ?? d.refusedAccount ?? (object)d.absentAccount) is not null;
        // Below the name of an account that can't be opened now, nobody should begin a second city by mistake.
        tryBtnText.Instead = lockedUI.Active ? i.lng.getText("BtnNewCity") : null;
        Get<Dialog>().Accept = lockedUI.Active ? null : trialChoice;
        registerUI.Active = form == registerUI;
        loginUI.Active = form == loginUI;
    }
}
