namespace Quorvel.Client;

/// <summary>
/// The quests. The database defines them in its section "Tasks". Another section, "tasks", records how far the player has come with each:
/// whether it has opened ("assigned"), is completed ("done"), and has been paid ("rewarded"). Any change that may advance a quest sets
/// <see cref="needUpdate"/>, so that all quests are checked.
/// </summary>
public partial class Task
{
    public DataEngine i;

    /// <summary>Whether all quests must be checked again.</summary>
    public volatile bool needUpdate;

    public UIEngine u => i.u;
    public CtlMissionUI ctlMissionUI => u.ctlMissionUI;
    public XSONObject Tasks => i.d.db["Tasks"];
    public XSONObject tasks => i.d.db["tasks"];

    public virtual void init(DataEngine game)
    {
        i = game;
        try
        {
            Tasks.RemoveField("_id");
            tasks.RemoveField("_id");
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
        }
        NameCivilizations();
        checkTasks();
        // If the player left a reward unclaimed in his last session, the main display marks it again.
        if (i.getAvaiableQuests() is [var first, ..] && i.isQuestFinished(first)) u.ctlNoticeSystem?.newTaskDone = true;
    }

    /// <summary>Called every 5 seconds.</summary>
    public virtual void update()
    {
        if (!needUpdate) return;
        needUpdate = false;
        checkTasks();
    }

    public virtual void checkTasks()
    {
        refreshInfo();
        guideTask();
        checkTask();
    }

    /// <summary>Pays the reward for a quest. The quest is marked as paid first, so that nothing is paid twice.</summary>
    public virtual void getReward(string key) => i.guard(() =>
    {
        if (Pay(key) is not { } booked) return;
        Tell(booked);
        ctlMissionUI?.fillQuestList();
    });

    public virtual void getAllRewards() => i.guard(() =>
    {
        i.startTimeTrace();
        var all = new Booked();
        foreach (var key in tasks.keys)
            if (Pay(key) is { } booked) all = new(all.TimeSand + booked.TimeSand, all.Gems + booked.Gems, all.Exp + booked.Exp);
        Tell(all);
        refreshInfo();
        checkTask();
        ctlMissionUI?.fillQuestList();
        i.timeTrace("getAllRewards 遍历总耗时");
    });

    /// <summary>The total time sand in all unclaimed rewards.</summary>
    public virtual long getClaimableTimeSand() => tasks.keys.Where(IsClaimable).Sum(key => Tasks[key].Long("timeSand"));

    /// <summary>Whether a quest's reward can be claimed. It can't if the game no longer has this quest.</summary>
    private bool IsClaimable(string key) =>
        tasks[key] is { IsObject: true } task && Tasks.HasField(key) && Is(task, "assigned") && Is(task, "done") && !Is(task, "rewarded");

    private void Tell(Booked booked) => u.tellClaimed(("timeSand", booked.TimeSand), ("gem", booked.Gems), ("exp", booked.Exp));

    /// <summary>
    /// Pays a quest's reward. Returns what the player really got, which is less than the reward if he has no room for all the time sand; null if there
    /// was nothing to pay.
    /// </summary>
    private Booked? Pay(string key)
    {
        if (!IsClaimable(key)) return null;
        var info = Tasks[key];
        var (exp, gem, timeSand) = ((long)info["expGained"].GetNumber(), (long)info["gem"].GetNumber(), (long)info["timeSand"].GetNumber());
        Mark(key, "rewarded");
        i.incExp(exp);
        i.incGem(gem);
        var stored = i.earn("timeSand", timeSand);
        i.analysisEvent("TaskRewarded" + key, "Rewarded", key, 1);
        if (gem >= 10) i.analysisEvent("GemFromTask", "0", key, gem);
        needUpdate = true;
        return new Booked(stored, gem, exp);
    }

    private readonly record struct Booked(long TimeSand, long Gems, long Exp);

    private static bool Is(XSONObject task, string state) => task[state].GetNumber() == 1;

    /// <summary>Sets the quest's next state ("assigned", "done" or "rewarded"), and uploads it to the server.</summary>
    private void Mark(string key, string state)
    {
        tasks[key].SetField(state, 1);
        i.sync.setTask(key);
        if (state != "done") return;
        u.tellQuestDone(key);
    }
}
