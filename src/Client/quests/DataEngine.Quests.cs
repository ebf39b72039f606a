namespace Quorvel.Client;

/// <summary>What the quests and missions of the game learn of the player's deeds.</summary>
public partial class DataEngine
{
    /// <summary>Something has changed that quests may wait for.</summary>
    public virtual void updateQuests()
    {
    }

    /// <summary>Every 5 seconds: looks at the quests again where something has changed.</summary>
    public virtual void checkQuests()
    {
    }

    /// <summary>The guide's task is done; its reward can be claimed.</summary>
    public virtual void finishTask(string index)
    {
        if (string.IsNullOrEmpty(index) || d.db.At("tasks", index) is not { } task)
        {
            xDebug.Log("unknown task " + index);
            return;
        }
        task.SetField("done", 1);
        sync.setTask(index);
        updateQuests();
    }

    /// <param name="battle">"pvp" or "pve".</param>
    public virtual void addMissionPoints(string battle)
    {
    }
}
