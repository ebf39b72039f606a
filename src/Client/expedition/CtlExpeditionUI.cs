using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>An expedition: its opponents in order, and what is left of the army. There is one fight every ten seconds.</summary>
public class CtlExpeditionUI : LiveView
{
    internal const int BattleTime = 10_000;
    private const int Moment = 500;

    [Scene] public SceneObject phase1UI, phase2UI, attackBtn;
    [Scene] public ReasonSign attackReason;
    [Scene] public Button trainButton;
    [Scene] public Text trainButtonTitle;
    [Scene("enemyList")] public List<CtlExpeditionEnemyUI> enemyItemList;
    [Scene("unitLeftUI")] public List<CtlExpeditionLeftUnit> unitsLeft;
    [Scene("expeditionNotice")] public Text noticeText;

    /// <summary>When the next opponent is fought, in the server's time.</summary>
    public long battleStartTime;

    /// <summary>The place of the opponent whose soldiers are shown: the one that was pressed or fought last.</summary>
    public int chosen;

    public override void OnEnabled()
    {
        battleStartTime = i.d.serverTime + Moment;
        chosen = Math.Max(0, i.getExpeditionFights() - 1);
        for (var place = 0; place < enemyItemList.Count; place++)
        {
            var row = enemyItemList[place];
            row.Object.Active = place < i.expeditionOppList?.Count;
            (row.place, row.battleUntil) = (place, 0);
        }
        base.OnEnabled();
    }

    public override void updateUI()
    {
        if (i.expeditionOppList is null) return;
        var running = i.isExpeditionRunning();
        if (running && !i.isExpeditionOver() && i.d.serverTime >= battleStartTime)
        {
            var place = i.getExpeditionFights();
            showSoldiers();
            i.fightExpedition();
            battleStartTime = i.d.serverTime + BattleTime;
            if (place < enemyItemList.Count) (chosen, enemyItemList[place].battleUntil) = (place, battleStartTime);
        }
        (phase1UI.Active, phase2UI.Active) = (!running, running);
        var isReady = i.canStartExpedition();
        attackBtn.Allow(isReady);
        attackReason.Say(isReady ? null : i.lng.getText("BattleNeedTroop"));
        trainButton.Style = trainButtonTitle.Style = isReady ? "steel" : "primary";
        // Neither the losses nor the result is shown before the fight is over.
        var isFighting = enemyItemList.Exists(static row => row.isFighting);
        if (running)
        {
            var end = !i.hasExpeditionToLose() ? "ExpeditionDone" : i.isExpeditionLost() ? "ExpeditionOver" : "ExpeditionWon";
            noticeText.Value = isFighting || !i.isExpeditionOver() ? i.lng.getText("ExpeditionUnderWay") : (i.isExpeditionLost() ? tellDefeat() : "") + i.lng.getText(end);
        }
        foreach (var row in enemyItemList) if (row.Object.Active) row.updateUI();
        if (!isFighting) showSoldiers();
    }

    /// <summary>Says how close the player came to a victory.</summary>
    private string tellDefeat() => u.tellMissed("VictoryMissed", i.getMissedStar(0, i.getExpeditionFight(i.getExpeditionFights() - 1).Int("destroyed"))) + "\n";

    private void showSoldiers()
    {
        foreach (var soldiers in unitsLeft) soldiers.updateUI();
    }

    public virtual void startBattle()
    {
        i.startExpedition();
        battleStartTime = i.d.serverTime;
        updateUI();
    }

    /// <summary>Closes the screen, which ends an expedition that is under way. If soldiers or closed chests would be lost, the player is asked first.</summary>
    public virtual void quit()
    {
        if (i.hasExpeditionToLose()) u.ctlConfirmUI.ask(i.lng.getText("QuitExpeditionHint"), confirmQuit, "Quit");
        else if (i.isExpeditionRunning()) confirmQuit();
        else u.unsetPopupUI();
    }

    public virtual void confirmQuit()
    {
        i.leaveExpedition();
        u.unsetPopupUI();
    }

    public virtual void tryResurrect() => u.ctlConfirmUI.ask(i.lng.getText("ResurrectHint"), confirmResurrect);

    public virtual void confirmResurrect()
    {
        if (i.resurrectExpedition()) battleStartTime = i.d.serverTime + Moment;
    }
}
