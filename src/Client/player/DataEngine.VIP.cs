namespace Quorvel.Client;

/// <summary>VIP points are only ever gained. They give a level from 1 to 10.</summary>
public partial class DataEngine
{
    public const int HighestVIPLevel = 10;

    public virtual int getVIPPoints() => player.Int("vip", "currentPoints");

    /// <summary>Adds points, and unlocks everything that a new level offers. Callable from any thread.</summary>
    public virtual void incVIPPoints(int incPoints)
    {
        var old = getVIPLevel();
        player["vip"]["currentPoints"].IncNumber(incPoints);
        cacheVIPLv = updateVIPLevel();
        cacheVIPProcess = updateVIPProcess();

        u.toast(lng.getText("VIPPointsNotice").Replace("[1]", u.getNumberText(incPoints)), "green");
        if (cacheVIPLv > old)
        {
            u.toast(lng.getText("VIPLvUpNotice").Replace("[1]", u.getNumberText(cacheVIPLv)), "green", 5);
            checkKingSlotUnlock();
            checkChestSlotUnlock();
            u.vipLvUpSignal = true;
        }
        if (incPoints > 3) player["vip"]["vipNextRefresh"].SetNumber(0);
        syncLocalDB();
        r.updateVIPPoints();
        analysisEvent("VIPPointsInc", "Inc", "", incPoints);
    }

    public virtual int getVIPLevel() => cacheVIPLv == -1 ? cacheVIPLv = updateVIPLevel() : cacheVIPLv;

    public virtual int updateVIPLevel() => getVIPLevelByPoints(getVIPPoints());

    public virtual int getVIPLevelByPoints(int points) => getVIPLevelByPoints(d.db.At("gameSettings", "vip"), points);

    /// <param name="levels">The table of the levels.</param>
    /// <param name="points">The points that a player has gained.</param>
    public static int getVIPLevelByPoints<T>(T levels, long points) where T : TreeNode<T>, new()
    {
        for (var level = HighestVIPLevel; level > 1; level--)
            if (levels.At("v" + level) is { } row && points >= row.Long("points")) return level;
        return 1;
    }

    public virtual int getVIPPointsToLevel(int targetLv) =>
        targetLv > HighestVIPLevel ? 0 : Math.Max(0, vipRow(targetLv).Int("points") - getVIPPoints());

    /// <summary>The player's progress toward the next level, from 0 to 1. It is 1 at the highest level.</summary>
    public virtual float getVIPProcess() => cacheVIPProcess == -1 ? cacheVIPProcess = updateVIPProcess() : cacheVIPProcess;

    public virtual float updateVIPProcess()
    {
        var level = getVIPLevel();
        if (level >= HighestVIPLevel) return 1;
        var (here, next) = (vipRow(level).Int("points"), vipRow(level + 1).Int("points"));
        return (float)(getVIPPoints() - here) / (next - here);
    }

    /// <summary>The name of the player's level in the tables.</summary>
    private string vipKey => "v" + getVIPLevel();

    private XSONObject vipRow(int level) => d.db.At("gameSettings", "vip", "v" + level);
}
