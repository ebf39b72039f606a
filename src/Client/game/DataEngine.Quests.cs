namespace Quorvel.Client;

/// <summary>What the quests and missions of the game learn of the player's deeds.</summary>
public partial class DataEngine
{
    /// <summary>Something has changed that quests may wait for.</summary>
    public virtual void updateQuests()
    {
    }

    /// <param name="battle">"pvp" or "pve".</param>
    public virtual void addMissionPoints(string battle)
    {
    }
}
