namespace Quorvel.Client;

/// <summary>How far the player is with the tasks of the day.</summary>
public partial class DataEngine
{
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

    private XSONObject dailyTask(string taskID)
    {
        var tasks = player["dailyTask"];
        if (!tasks.HasField(taskID)) tasks.SetField(taskID, new XSONObject("""{"current":0,"rewarded":false}"""));
        return tasks[taskID];
    }
}
