using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The reward for coming back, and the tasks of the day.</summary>
public class CtlDailyTaskUI : LiveView
{
    [Scene] public Text dailyCountdown;
    [Scene] public ResourceCell rewardTimeSand, rewardExp, rewardGem;
    [Scene] public SceneObject claimReward, rewardClaimed;
    [Scene] public List<CtlDailyTaskShell> dailyTaskList;

    private long second;

    public override void OnEnabled()
    {
        second = -1;
        i.finishTask("task5");
        // A player who has finished the guide's tasks knows the way here, so no notice has to show it to him.
        if (i.isQuestFinished(Task.Guide[^1])) u.ctlNoticeUI?.finishNotice("n23");
        var info = i.getQuestInfo(Task.DailyReward);
        rewardTimeSand.Show(info.Long("timeSand"));
        rewardExp.Show(info.Long("expGained"));
        rewardGem.Show(info.Long("gem"));
        base.OnEnabled();
        // The list can't scroll to a row until the rows have been laid out.
        Stage.Post(showReady);
    }

    /// <summary>Scrolls to the first reward that can be claimed. A mark on the main display says that there is one, but it may be far down the list.</summary>
    private void showReady()
    {
        if (claimableTask is { } ready) ready.Object.GetInParents<ScrollView>().ScrollTo(ready.Object);
    }

    /// <summary>The first task that is done and not rewarded yet, or null.</summary>
    public CtlDailyTaskContent claimableTask => dailyTaskList.Find(task => new DailyTaskTerms(i, task.taskID).isClaimable)?.Object.GetInChildren<CtlDailyTaskContent>();

    public override void updateUI()
    {
        claimReward.Active = i.isDailyRewardReady();
        rewardClaimed.Active = !claimReward.Active;
        foreach (var task in dailyTaskList) task.updateUI();
        if (second == i.d.serverTime / 1000) return;
        second = i.d.serverTime / 1000;
        var left = i.d.db.Long("playerInfo", "dailyNoticeUntil") - i.d.serverTime;
        u.showCountdown(dailyCountdown, left, i.lng.getText("DailyNext").Replace("[1]", u.getCountdownText(left)));
    }

    public virtual void claimDailyReward()
    {
        if (!i.isDailyRewardReady()) return;
        u.askRoom([("timeSand", i.getQuestInfo(Task.DailyReward).Long("timeSand"))], "ClaimAnyway", () =>
        {
            i.getDailyRewards();
            u.ctlAudio?.chestOpen();
            u.flyGoods(claimReward, "timeSand", "gem");
        });
    }
}
