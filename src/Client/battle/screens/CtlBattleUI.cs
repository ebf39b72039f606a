using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The opponent on offer: who he is, how strong, what can be won, and what it costs. One button attacks him, another finds somebody else.</summary>
public partial class CtlBattleUI : LiveView
{
    /// <summary>The name of a kind of battle, such as "arena".</summary>
    public string mode = "normal";

    /// <summary>The opponent's id in the list of opponents for this <see cref="mode"/>.</summary>
    public string oppID = "";

    /// <summary>Covers the search button while the player can't pay for a search, and says why.</summary>
    [Scene] public ReasonSign searchReason;

    /// <summary>Covers the attack button while no soldier is at home, and says why.</summary>
    [Scene] public ReasonSign armyReason;

    /// <summary>The opponent's army, line by line.</summary>
    public XSONObject battleUnitsInfo;

    /// <summary>Whether every search ends without an opponent. Only tests set this.</summary>
    public bool emptyTest;

    private OnePress press;

    private BattleKind kind => i.getBattleKind(mode);

    public override void OnEnabled()
    {
        ShowBarrack();
        normalMatchButtonT.Value = tsMatchButtonT.Value = i.lng.getText("BtnMatch");
        Arrange();
        base.OnEnabled();
    }

    /// <summary>Updates prices and buttons, because stamina and time sand grow while the screen is open.</summary>
    public override void updateUI()
    {
        updateTSBattleInfo();
        searchReason.SayLack("timeSand", i.getMatchTS());
        armyReason.Say(i.nobodyToFight is { } lack ? i.lng.getText(lack) : null);
    }

    public override void OnFrame()
    {
        // Nobody was found: the player may search again.
        if (matchingUI.Active && !u.waiting && string.IsNullOrEmpty(oppID)) View(notStartedUI);
        base.OnFrame();
    }

    /// <summary>Shows the opponent whom <see cref="mode"/> and <see cref="oppID"/> now name.</summary>
    public virtual void refreshOppInfo()
    {
        // Whatever fails below, the player must not go on waiting.
        u.waiting = false;
        try
        {
            OnEnabled();
            updateOppInfo();
            View(matchedUI);
            if (Object.ActiveInScene) matchedUI.Get<Animator>().Play("Reveal");
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
        }
    }

    /// <summary>Looks for another opponent. Two quick presses pay for only one search.</summary>
    public virtual void OnMatchPointerDown()
    {
        if (kind.look is { Price: BattlePrice.Stamina } && !press.Take(i)) return;
        u.waiting = true;
        View(matchingUI);
        normalMatchButtonT.Value = tsMatchButtonT.Value = i.lng.getText("BtnReMatch");
        if (kind.search(oppID)) return;
        u.waiting = false;
        View(matchedUI);
    }

    public virtual void OnAttackPointerDown()
    {
        if ((!i.isOppCacheValid(mode, oppID) ? "TimeoutRematch" : i.nobodyToFight ?? (i.isAttackUnderWay() ? "BattleNeedWait" : null)) is { } reason)
        {
            u.toast(i.lng.getText(reason), "red");
            return;
        }
        u.canBattle = false;
        kind.pay();
        i.addAttackTarget(mode, oppID);
        i.finishTask("task3");
        oppID = "";
        u.ctlAudio?.selDrum();
        u.unsetPopupUI();
        // The attack begins in the frame in which it was paid for, so that the game can't end after the payment and before the attack.
        i.checkAttackTargets();
    }

    /// <summary>Forgets the opponent, because the player closes the screen without attacking him.</summary>
    public virtual void resetOppID()
    {
        oppID = "";
        kind.leave();
    }
}
