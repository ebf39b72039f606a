using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How far the player has come with a task of the day, and its reward.</summary>
public class CtlDailyTaskContent : LiveView
{
    public string taskID = "";

    [Scene] public Text taskContent, processDesc;
    [Scene] public Image processGreen;
    [Scene] public SceneObject claimButton, rewardedImage;
    [Scene("claimButton")] public Animator chestAnimator;

    private (int, bool, string) shown;

    public override void OnEnabled()
    {
        shown = (-1, false, null);
        // A non-breaking space keeps the number from being alone on the second line.
        taskContent.Value = i.lng.getText(taskID + "Daily").Replace(" [1]", "\u00A0[1]").Replace("[1]", u.getGreenText(new DailyTaskTerms(i, taskID).target.ToString()));
        base.OnEnabled();
    }

    public override void updateUI()
    {
        var terms = new DailyTaskTerms(i, taskID);
        rewardedImage.Active = terms.isRewarded;
        claimButton.Active = !terms.isRewarded;
        claimButton.Allow(terms.isClaimable);
        chestAnimator.Call(terms.isClaimable);
        Get<Button>().ShowReady(terms.isClaimable);
        var now = (terms.current, terms.isLocked, terms.obstacle);
        if (shown == now) return;
        shown = now;
        processGreen.Fill = Math.Min(1, (float)terms.current / terms.target);
        processDesc.Value = terms.isLocked ? "" : terms.current + "/" + terms.target;
        // A number beyond the goal is shown as the goal.
        processDesc.Instead = now.obstacle is { } obstacle ? i.lng.getText(obstacle) : !terms.isLocked && terms.current > terms.target ? terms.target + "/" + terms.target : null;
    }

    /// <summary>Claims the reward. If the task isn't done yet, this takes the player to the place where he can do it.</summary>
    public virtual void press()
    {
        var terms = new DailyTaskTerms(i, taskID);
        if (terms.isClaimable) claimRewards();
        else if ((!terms.isLocked || terms.needsBrotherhood) && !terms.isRewarded) u.leadToDailyTask(taskID);
    }

    /// <summary>Claims this reward and all others that are ready, and then shows the contents of all their chests on one screen.</summary>
    public virtual void claimRewards()
    {
        var won = new List<XSONObject>();
        for (var next = this; next is not null && i.claimDailyTask(next.taskID); next = Object.GetInParents<CtlDailyTaskUI>().claimableTask) won.AddRange(i.dailyRewards.list);
        if (won.Count == 0) return;
        i.dailyRewards = new XSONObject([.. won]);
        u.ctlAudio?.chestOpen();
        u.showRewards("Daily");
    }
}
