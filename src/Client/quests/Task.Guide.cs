namespace Quorvel.Client;

/// <summary>The guide: the first quests, which show a new player step by step how to build his city. Also restarts the daily tasks each day.</summary>
public partial class Task
{
    public const string LargerPalace = "task11", DailyReward = "task13";

    public static readonly string[] Guide = [.. Enumerable.Range(1, 12).Select(static number => "task" + number)];

    /// <summary>Runs every second until the guide is done, and also whenever all quests are checked.</summary>
    public virtual void guideTask()
    {
        try
        {
            var open = hashTable["palaceLv"] >= 1 && i.d.db.Flag("playerInfo", "notice", "n3Finished");
            foreach (var key in Guide)
            {
                var (task, info) = (tasks[key], Tasks[key]);
                if (info["category"].str == "guide")
                {
                    if (open && !Is(task, "assigned")) Mark(key, "assigned");
                    if (Is(task, "assigned") && !Is(task, "done") && Built(info["targetObj"].str) >= info["targetLv"].GetNumber()) Mark(key, "done");
                }
                open = Is(task, "assigned") && Is(task, "done");
            }
            if (i.d.serverTime >= i.d.db["playerInfo"]["dailyNoticeUntil"].GetNumber()) BeginDay();
        }
        catch (Exception exception)
        {
            i.ExceptionHandler(exception);
        }
    }

    /// <summary>
    /// Begins a new day. The daily reward can be claimed again, and all tasks of the day start again, even those with an unclaimed reward.
    /// </summary>
    private void BeginDay()
    {
        var player = i.d.db["playerInfo"];
        player.SetField("dailyNoticeUntil", i.d.serverTime + DataEngine.PlayersDay);
        xDebug.LogError("每日任务分配 ");
        Mark(DailyReward, "assigned");
        foreach (var task in player["dailyTask"].list) task.Set(("current", 0), ("rewarded", false));
        i.sync.setDailyTaskData();
        // This also saves everything above.
        i.incVIPPoints(1);
    }

    /// <summary>How far the player has come with a quest that asks for a number, such as a building's level.</summary>
    internal int progressOf(XSONObject info) => info.Text("category") == "guide" ? Built(info.Text("targetObj")) : hashTable.GetValueOrDefault(info.Text("targetObj"));

    /// <summary>
    /// How far the player has come with a task of the guide: the palace's level, or the number of buildings of another type. -1 for a task that
    /// isn't about buildings. Such a task is marked as done by the screen on which the player does it.
    /// </summary>
    private int Built(string target) => target switch
    {
        "palaceLv" => hashTable["palaceLv"],
        "campLv" => hashTable["campNr"],
        "bankLv" => hashTable["bankNr"],
        "treasuryLv" => hashTable["treasuryNr"],
        "factoryLv" => hashTable["factoryNr"],
        "warehouseLv" => hashTable["warehouseNr"],
        "evolutionLabLv" => hashTable["evolutionLabNr"],
        _ => -1,
    };
}
