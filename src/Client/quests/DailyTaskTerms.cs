namespace Quorvel.Client;

/// <summary>A task of the day: whether the player has it, why it may still be locked, and how far he has come.</summary>
public readonly struct DailyTaskTerms
{
    private const string Scrolls = "task2", ArenaFights = "task5", Membership = "task8", Revenge = "task19";

    private readonly DataEngine i;
    private readonly string taskID;

    /// <summary>
    /// Which players can do the task: "any", "nobro" (only those without a brotherhood), or "inbro" (only members of one). If the task needs a palace of
    /// a certain level, this is the name of the setting that holds that level.
    /// </summary>
    public readonly string kind;

    public readonly int current, target, vipLv, palaceLv;
    public readonly bool isShown, isRewarded, needsVIP, needsPalace, needsBrotherhood;

    public DailyTaskTerms(DataEngine i, string taskID)
    {
        (this.i, this.taskID) = (i, taskID);
        var (row, task) = (i.d.db.At("gameSettings", "dailyTask", taskID), i.d.db.At("playerInfo", "dailyTask", taskID));
        if (row is null || task is null) return;
        kind = row.Text("unlock");
        var isMember = i.isPlayerInBrotherhood();
        vipLv = row.Int("unlockVIP");
        var missingVIP = vipLv - i.getVIPLevel();
        palaceLv = kind.EndsWith("PalaceLv", StringComparison.Ordinal) ? i.d.db.Int("gameSettings", "pvpControl", kind) : 0;
        isShown = (palaceLv > 0 || kind is "any" or "nobro" or "inbro") && missingVIP < 2 && !(kind == "nobro" && isMember);
        needsVIP = missingVIP == 1;
        needsPalace = i.d.db.Int("buildings", "palaceLv") < palaceLv;
        needsBrotherhood = kind == "inbro" && !isMember;
        target = row.Int("target");
        // For this task, the player only has to be a member of a brotherhood.
        current = taskID == Membership && isMember ? target : task.Int("current");
        isRewarded = task.Flag("rewarded");
    }

    public bool isLocked => needsVIP || needsPalace || needsBrotherhood;

    /// <summary>The key of the text that says why nobody in the player's place could do the task now; null if he can do it.</summary>
    public string obstacle => current >= target ? null : taskID switch
    {
        Scrolls when i.hasMasteredScrolls => "ScrollsMastered",
        ArenaFights when i.isFirstInArena => "NobodyAbove",
        Revenge when !i.canAvenge && !i.canAvengeFellows => "NobodyToAvenge",
        _ => null,
    };

    public bool isClaimable => isShown && !isLocked && !isRewarded && current >= target;
}
