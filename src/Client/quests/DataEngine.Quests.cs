namespace Quorvel.Client;

/// <summary>Completes quests, and chooses those that the screens show.</summary>
public partial class DataEngine
{
    /// <summary>Opens and completes quests, and pays their rewards. Null on the server, which fights battles without a player's quests.</summary>
    public Task tk;

    public virtual XSONObject getQuest(string taskKey) => d.db.At("tasks", taskKey);

    public virtual XSONObject getQuestInfo(string taskKey) => d.db.At("Tasks", taskKey);

    public virtual bool isQuestFinished(string taskKey) => d.db.Int("tasks", taskKey, "done") == 1;

    /// <summary>Must be called after a change that may open or complete a quest.</summary>
    public virtual void updateQuests() => tk?.needUpdate = true;

    /// <summary>Completes a quest, so that its reward can be claimed. Called for quests that are done by opening a screen or pressing a button.</summary>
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

    /// <summary>Whether the player's store has enough space to claim all quest rewards now without losing much time sand.</summary>
    public bool hasRoomForQuests => new StoreRoom(this, "timeSand").Regretted(tk.getClaimableTimeSand()) == 0;

    /// <summary>The guide's task that is open now; the daily reward if none is open.</summary>
    public virtual string getAvaiableGuideTask()
    {
        if (isQuestFinished(Task.Guide[^1]) && d.db.Int("tasks", Task.Guide[^1], "assigned") == 1) return Task.DailyReward;
        foreach (var key in Task.Guide)
            if (d.db.Int("tasks", key, "assigned") == 1 && !isQuestFinished(key)) return key;
        return Task.DailyReward;
    }

    /// <summary>The quests for the list: first those whose rewards can be claimed, then the next one or two of each kind.</summary>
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

    /// <summary>
    /// A random quest that the player can work on now; "" if there is none. Only the first such quest of each kind can be picked, and none of the guide's tasks.
    /// </summary>
    public virtual string getAvaiableQuestsNotice()
    {
        var (open, taken) = (new List<string>(), new Dictionary<string, int>());
        foreach (var key in d.db.Keys("Tasks").Except(Task.Guide))
            if (isClaimedLater(key) && !isQuestFinished(key) && new QuestTerms(this, key).canBeDone && isAmongFirst(key, taken, 1)) open.Add(key);
        var drawn = random.Next(0, open.Count);
        return open.Count == 0 ? "" : open[drawn];
    }

    /// <summary>Whether a quest on the list still asks for this scroll.</summary>
    internal bool isQuestFor(string scroll) => getAvaiableQuests().Exists(key => !isQuestFinished(key) && new QuestTerms(this, key).thing == scroll);

    /// <summary>Whether a quest has opened but its reward hasn't been claimed yet. A quest that a newer version of the game has removed doesn't count.</summary>
    private bool isClaimedLater(string key) => getQuest(key) is { } task && task.Int("assigned") == 1 && task.Int("rewarded") == 0 && getQuestInfo(key) is not null;

    /// <summary>Returns whether a quest is among the first of its kind, and counts it in "taken". Kinds that aren't listed here count as one kind.</summary>
    /// <param name="most">How many quests of a kind are among the first. For kinds that ask for scrolls, it is always one.</param>
    private bool isAmongFirst(string key, Dictionary<string, int> taken, int most)
    {
        var kind = getQuestInfo(key).Text("category");
        if (kind is not ("scrolls" or "compoundScrolls" or "buildings" or "civilizations" or "battles" or "gloryMedals" or "strategy" or "interact" or "council")) kind = "";
        var before = taken.GetValueOrDefault(kind);
        taken[kind] = before + 1;
        return before < (kind is "scrolls" or "compoundScrolls" ? 1 : most);
    }
}
