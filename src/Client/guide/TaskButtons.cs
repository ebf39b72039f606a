namespace Quorvel.Client;

/// <summary>Completes a task when the player confirms that he has read its explanation.</summary>
public class BtnTaskFinish : GameBehaviour
{
    public string taskIndex = "";

    public virtual void finishTask()
    {
        if (string.IsNullOrEmpty(taskIndex)) xDebug.LogError("taskIndex empty " + taskIndex);
        else finishTask(taskIndex);
    }

    public virtual void finishTask(string index)
    {
        if (string.IsNullOrEmpty(index)) xDebug.LogError("index empty @finishTask" + index);
        else if (i.getQuest(index) is null) xDebug.LogError("位置task key  @finishTask" + index);
        else i.finishTask(index);
    }
}

/// <summary>Makes the guide check the city again.</summary>
public class BtnTaskRefreshGuide : GameBehaviour
{
    public virtual void refreshGuideTasks() => i.tk.refreshGuideInfo();
}
