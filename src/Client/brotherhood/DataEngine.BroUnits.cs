namespace Quorvel.Client;

/// <summary>The brotherhood's soldiers, asked for like the player's own.</summary>
public partial class DataEngine
{
    public virtual int getBroCurrentUnitPhaseByType(string unitType)
    {
        if (d.db.At("brotherhood", "units", unitType) is { } soldiers) return soldiers.Int("unitPhase");
        xDebug.LogError("bro unit data " + d.db.At("brotherhood", "units")?.ToLogString());
        xDebug.LogError("unknown unitType  getBroCurrentUnitPhaseByType " + unitType);
        return 0;
    }

    public virtual bool isBroUnitUnlocked(string testType) =>
        d.db.At("Units", testType ?? "") is { } soldier && getBroCurrentUnitPhaseByType(soldier.Text("unitType")) >= soldier.Int("unitPhase");
}
