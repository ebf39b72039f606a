namespace Quorvel.Client;

/// <summary>Which quests the screens show.</summary>
public partial class DataEngine
{
    /// <summary>The quests themselves; null where battles are fought without a player's screens.</summary>
    public Task tk;

    public virtual XSONObject getQuest(string taskKey) => d.db.At("tasks", taskKey);

    public virtual XSONObject getQuestInfo(string taskKey) => d.db.At("Tasks", taskKey);

    public virtual bool isQuestFinished(string taskKey) => d.db.Int("tasks", taskKey, "done") == 1;

    /// <summary>Something has changed that quests may wait for.</summary>
    public virtual void updateQuests() => tk?.needUpdate = true;

    /// <summary>For quests that only a screen can see finished: the quest is reached, and its reward can be claimed.</summary>
    public virtual void finishTask(string index)
    {
        if (string.IsNullOrEmpty(index) || getQuest(index) is not { } task)
        {
            xDebug.Log("unknown task " + index);
            return;
        }
        if (isQuestFinished(index)) return;
        task.SetField("done", 1);
        sync.setTask(index);
        u.tellQuestDone(index);
        updateQuests();
    }

    /// <summary>Claiming all waiting rewards would lose nothing worth asking about.</summary>
    public bool hasRoomForQuests => new StoreRoom(this, "timeSand").Regretted(tk.getClaimableTimeSand()) == 0;

    /// <summary>The task that the guide shows now; the daily reward when it has no more.</summary>
    public virtual string getAvaiableGuideTask()
    {
        if (isQuestFinished(Task.Guide[^1]) && d.db.Int("tasks", Task.Guide[^1], "assigned") == 1) return Task.DailyReward;
        foreach (var key in Task.Guide)
            if (d.db.Int("tasks", key, "assigned") == 1 && !isQuestFinished(key)) return key;
        return Task.DailyReward;
    }

    /// <summary>Everything that can be claimed, then the next quests of each kind.</summary>
    public virtual List<string> getAvaiableQuests()
    {
        startTimeTrace();
        var (finished, open, taken) = (new List<string>(), new List<string>(), new Dictionary<string, int>());
        foreach (var key in d.db.Keys("Tasks"))
        {
            if (key == Task.DailyReward || !isClaimedLater(key)) continue;
            if (isQuestFinished(key)) finished.Add(key);
            else if (new QuestTerms(this, key).hasPlace && isAmongFirst(key, taken, 2)) open.Add(key);
        }
        timeTrace("getAvaiableQuests 总耗时");
        return [.. finished, .. open];
    }

    /// <summary>A random quest that the player can do something for now, drawn from one of each kind; "" for none.</summary>
    public virtual string getAvaiableQuestsNotice()
    {
        var (open, taken) = (new List<string>(), new Dictionary<string, int>());
        foreach (var key in d.db.Keys("Tasks"))
            if (isClaimedLater(key) && !isQuestFinished(key) && new QuestTerms(this, key).canBeDone && isAmongFirst(key, taken, 1)) open.Add(key);
        var drawn = random.Next(0, open.Count);
        return open.Count == 0 ? "" : open[drawn];
    }

    /// <summary>One of the quests on the list asks for this scroll, and hasn't been reached.</summary>
    internal bool isQuestFor(string scroll) => getAvaiableQuests().Exists(key => !isQuestFinished(key) && new QuestTerms(this, key).thing == scroll);

    /// <summary>What a release has dropped is no longer a quest.</summary>
    private bool isClaimedLater(string key) => getQuest(key) is { } task && task.Int("assigned") == 1 && task.Int("rewarded") == 0 && getQuestInfo(key) is not null;

    /// <summary>All kinds without a rule of their own count as one kind.</summary>
    private bool isAmongFirst(string key, Dictionary<string, int> taken, int most)
    {
        var kind = getQuestInfo(key).Text("category");
        if (kind is not ("scrolls" or "compoundScrolls" or "buildings" or "civilizations" or "battles" or "gloryMedals" or "strategy" or "interact" or "council")) kind = "";
        var before = taken.GetValueOrDefault(kind);
        taken[kind] = before + 1;
        return before < (kind is "scrolls" or "compoundScrolls" ? 1 : most);
    }
}
