namespace Quorvel.Client;

/// <summary>The first tasks lead a new player through the building of his city, one after the other.</summary>
public partial class DataEngine
{
    public const string DailyReward = "task13";

    private static readonly string[] guideTasks = [.. Enumerable.Range(1, 12).Select(static number => "task" + number)];

    /// <summary>The task that the guide shows now; the daily reward when it has no more.</summary>
    public virtual string getAvaiableGuideTask()
    {
        if (isQuestFinished(guideTasks[^1])) return DailyReward;
        foreach (var key in guideTasks)
            if (d.db.Int("tasks", key, "assigned") == 1 && !isQuestFinished(key)) return key;
        return DailyReward;
    }

    public virtual bool isQuestFinished(string taskKey) => d.db.Int("tasks", taskKey, "done") == 1;

    public virtual XSONObject getQuestInfo(string taskKey) => d.db.At("Tasks", taskKey);

    /// <summary>Every second until the guide's tasks are done: notes what the player has reached, and opens the next.</summary>
    public virtual void guideTask()
    {
        var open = d.db.Int("buildings", "palaceLv") >= 1 && d.db.Flag("playerInfo", "notice", "n3Finished");
        foreach (var key in guideTasks)
        {
            if (d.db.At("tasks", key) is not { } task || getQuestInfo(key) is not { } info || info.Text("category") != "guide") continue;
            if (open && task.Int("assigned") == 0) Mark("assigned");
            if (task.Int("assigned") == 1 && task.Int("done") == 0 && built(info.Text("targetObj")) >= info.Int("targetLv"))
            {
                Mark("done");
                u.ctlNoticeSystem?.newTaskDone = true;
            }
            open = task.Int("assigned") == 1 && task.Int("done") == 1;

            void Mark(string field)
            {
                task.SetField(field, 1);
                sync.setTask(key);
            }
        }
    }

    /// <summary>The palace counts by its level, others by their number.</summary>
    private int built(string target) => target switch
    {
        "palaceLv" => d.db.Int("buildings", target),
        "campLv" or "bankLv" or "treasuryLv" or "factoryLv" or "warehouseLv" or "evolutionLabLv" => d.db.Int("buildings", target[..^2] + "Nr"),
        _ => -1,
    };
}
