namespace Quorvel.Client;

/// <summary>Honor puts the player on one of thirty stages, in one of ten groups. The stage limits the loot of a battle.</summary>
public partial class DataEngine
{
    public const int HonorStages = 30, HonorGroups = 10, OpenEnd = 99_999;

    public virtual int getPlayerHonor() => d.db.Int("battles", "gloryMedals");

    public virtual int getCurrentHonorStageNr() => stageOf(ref cacheHonor, ref cacheHonorStage, "", HonorStages);
    public virtual int getCurrentHonorGroupNr() => stageOf(ref cacheHonor2, ref cacheHonorGroup, "group", HonorGroups);

    /// <summary>The key under which the settings describe the player's stage.</summary>
    public virtual string getHonorStageNr()
    {
        var (honor, stages) = (getPlayerHonor(), d.db.At("gameSettings", "honorControl"));
        for (var at = 0; at < stages?.Count; at++)
            if (!stages.keys[at].Contains("group") && honor >= stages[at].Int("min") && honor <= stages[at].Int("max")) return stages.keys[at];
        return "1";
    }

    // If no stage covers the player's honor, he keeps the stage that was found last.
    private int stageOf(ref int known, ref int stage, string prefix, int count)
    {
        var honor = getPlayerHonor();
        if (honor == known) return stage;
        known = honor;
        for (var number = 1; number <= count; number++)
        {
            if (d.db.At("gameSettings", "honorControl", prefix + number) is not { } row || honor < row.Int("min")) continue;
            var end = row.Int("max");
            if (honor > (end == 0 && prefix != "" ? OpenEnd : end)) continue;
            stage = number;
            break;
        }
        return stage = Math.Max(1, stage);
    }
}
