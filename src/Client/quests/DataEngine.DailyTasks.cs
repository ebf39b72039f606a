namespace Quorvel.Client;

/// <summary>What the player gets each day: a reward for coming back, and tasks with rewards of their own.</summary>
public partial class DataEngine
{
    public static readonly string[] DailyTasks = [.. Enumerable.Range(1, 19).Select(static number => "task" + number)];

    public virtual void incDailyTaskNumber(string taskID, int inc)
    {
        dailyTask(taskID)["current"].IncNumber(inc);
        sync.setDailyTaskData();
    }

    public virtual void setDailyTaskNumber(string taskID, int nr)
    {
        dailyTask(taskID).SetField("current", nr);
        sync.setDailyTaskData();
    }

    public virtual bool isDailyRewardReady() => d.db.Int("tasks", Task.DailyReward, "assigned") == 1;

    /// <summary>Whether the daily reward, or the reward for a task of the day, can be claimed.</summary>
    public virtual bool isDailyGainReady()
    {
        if (isDailyRewardReady()) return true;
        foreach (var taskID in DailyTasks)
            if (new DailyTaskTerms(this, taskID).isClaimable) return true;
        return false;
    }

    public virtual void getDailyRewards()
    {
        if (!isDailyRewardReady()) return;
        var info = getQuestInfo(Task.DailyReward);
        var (exp, gem) = (info.Int("expGained"), info.Int("gem"));
        d.db["tasks"][Task.DailyReward].SetField("assigned", 0);
        sync.setTask(Task.DailyReward);
        incExp(exp);
        var timeSand = earn("timeSand", info.Long("timeSand"));
        incGem(gem);
        // This also saves everything above.
        incVIPPoints(1);
        xDebug.LogError("每日任务assigned=0 ");
        u.toast(lng.getText("DailyRewardHint").Replace("[1]", u.getNumberText(exp)).Replace("[2]", u.getNumberText(timeSand)).Replace("[3]", u.getNumberText(gem)) + " VIP x1", "green");
        analysisEvent("DailyRewardGem", "", "", gem);
        analysisEvent("DailyRewardExp", "", "", exp);
        analysisEvent("DailyRewardTimesand", "", "", timeSand);
    }

    /// <summary>
    /// Pays the reward for a task of the day. Returns false if there is nothing to claim. The reward consists of scrolls. Once the
    /// player's palace is high enough for the kingship, it may consist of items for the king instead.
    /// </summary>
    public virtual bool claimDailyTask(string taskID)
    {
        if (!new DailyTaskTerms(this, taskID).isClaimable) return false;
        var isKings = random.Next(0, 100) <= 50 && isUnlocked("kingshipUnlockPalaceLv");
        dailyRewards = isKings ? getKingAdvantageItem("star1", false, false) : getScrollItems();
        dailyTask(taskID).SetField("rewarded", true);
        sync.setDailyTaskData();
        claimRewardInXSONArray(dailyRewards, false);
        syncLocalDB();
        return true;
    }

    private XSONObject dailyTask(string taskID)
    {
        var tasks = player["dailyTask"];
        if (!tasks.HasField(taskID)) tasks.SetField(taskID, new XSONObject("""{"current":0,"rewarded":false}"""));
        return tasks[taskID];
    }
}
