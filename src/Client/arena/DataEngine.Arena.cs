namespace Quorvel.Client;

/// <summary>The reset of the arena's prices every 20 hours, and the reward that a place in its ranking earns every eight hours.</summary>
public partial class DataEngine
{
    private const long ArenaDay = 20 * Hour, ArenaRewardPeriod = 8 * Hour;

    private XSONObject arena => player.At("arena");
    private XSONObject arenaPrizes => d.db.At("gameSettings", "arenaControl", "rewardControl");

    /// <summary>Called once a second. When the arena's day of 20 hours is over, attacks are cheap again.</summary>
    public virtual void checkArenaReset()
    {
        if (arena is null)
        {
            player.SetField("arena", XSONObject.obj.With(
                ("searchTimes", 1), ("attackTimes", 1), ("arenaCoin", 0), ("arenaNextReward", d.serverTime), ("nextReset", d.serverTime + ArenaDay)));
        }
        else if (arena.Long("nextReset") < d.serverTime) arena.Set(("searchTimes", 1), ("attackTimes", 1), ("nextReset", d.serverTime + ArenaDay));
        else return;
        sync.setArenaData();
        syncLocalDB();
    }

    /// <summary>Whether the player was at the top when the server last told his place. Nobody is left whom he could challenge.</summary>
    internal bool isFirstInArena => arenaMatchData.Int("arenaRank") == 1;

    public virtual bool isArenaRewardsReady() => allowDebug || getArenaRewardsCountdown() <= 0;

    public virtual long getArenaRewardsCountdown() => arena.Long("arenaNextReward") - d.serverTime;

    /// <param name="percent">0 in the upper half of the ranking, 1 in the lower.</param>
    public virtual int getArenaStarLv(int percent) =>
        arenaMatchData is null ? 1 : bandOf(arenaPrizes, "star", percent, 1, "玩家竞技场排名 star出错 ");

    public virtual int getArenaRankLv(int rank) => bandOf(arenaPrizes, "rank", rank, 16, "玩家竞技场排名 rank出错 ");

    public virtual int getArenaRankCoinNumber(int rank) => arenaPrizes.Int($"rank{getArenaRankLv(rank)}Coin");
    public virtual int getArenaRankGemNumber(int rank) => arenaPrizes.Int($"rank{getArenaRankLv(rank)}Gem");

    /// <summary>Gives the player the reward for his current place, as the server last reported it.</summary>
    public virtual void getArenaRewards()
    {
        if (!isArenaRewardsReady() || arenaMatchData is null) return;
        var rank = arenaMatchData.Int("arenaRank");
        var star = getArenaStarLv(Round.ToInt(rank / (float)Math.Max(1, arenaMatchData.Int("arenaSize"))));
        arena.SetField("arenaNextReward", d.serverTime + ArenaRewardPeriod);
        sync.setArenaData();
        arenaRewards = startingWith(getKingAdvantageItem("star" + star, false, false), ("arenaCoin", getArenaRankCoinNumber(rank)), ("gem", getArenaRankGemNumber(rank)));
        if (allowDebug) xDebug.LogError($"arenaRewards 原始 {arenaRewards.Count} 内容 {arenaRewards.ToLogString()}");
        claimRewardInXSONArray(arenaRewards, false);
        syncLocalDB();
        u.showRewards("Arena");
    }
}
