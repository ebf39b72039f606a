namespace Quorvel.Client;

/// <summary>VIP points are only ever gained. They give a level from 1 to 10.</summary>
public partial class DataEngine
{
    public const int HighestVIPLevel = 10;

    public virtual int getVIPPoints() => player.Int("vip", "currentPoints");

    /// <summary>Adds points, from any thread, with all that a new level opens.</summary>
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

    /// <param name="levels">The table of them.</param>
    /// <param name="points">What a player has gained.</param>
    public static int getVIPLevelByPoints<T>(T levels, long points) where T : TreeNode<T>, new()
    {
        for (var level = HighestVIPLevel; level > 1; level--)
            if (levels.At("v" + level) is { } row && points >= row.Long("points")) return level;
        return 1;
    }

    public virtual int getVIPPointsToLevel(int targetLv) =>
        targetLv > HighestVIPLevel ? 0 : Math.Max(0, vipRow(targetLv).Int("points") - getVIPPoints());

    /// <summary>How far the player is from this level to the next, 1 at the highest.</summary>
    public virtual float getVIPProcess() => cacheVIPProcess == -1 ? cacheVIPProcess = updateVIPProcess() : cacheVIPProcess;

    public virtual float updateVIPProcess()
    {
        var level = getVIPLevel();
        if (level >= HighestVIPLevel) return 1;
        var (here, next) = (vipRow(level).Int("points"), vipRow(level + 1).Int("points"));
        return (float)(getVIPPoints() - here) / (next - here);
    }

    /// <summary>The present level's name in the tables.</summary>
    private string vipKey => "v" + getVIPLevel();

    private XSONObject vipRow(int level) => d.db.At("gameSettings", "vip", "v" + level);
}
