namespace Quorvel.Client;

/// <summary>The daily reward for the player's place in the ranking by honor.</summary>
public partial class DataEngine
{
    private XSONObject honorPrizes => d.db.At("gameSettings", "honorRewardControl");

    public virtual bool isHonorRewardsReady() => getHonorRewardsCountdown() <= 0;

    public virtual long getHonorRewardsCountdown() => player.Long("honorNextReward") - d.serverTime;

    public virtual int getHonorRankLv(int rank) => bandOf(honorPrizes, "rank", rank, 16, "玩家荣誉排名 rank出错 ");

    public virtual int getHonorRankGemNumber(int rank) => honorPrizes.Int($"rank{getHonorRankLv(rank)}Gem");

    public virtual void getHonorRewards()
    {
        if (!isHonorRewardsReady() || !playerHonorRankReceived) return;
        player.SetField("honorNextReward", d.serverTime + honorPrizes.Long("rewardPeriod") * Hour);
        honorRewards = startingWith(getScrollItems(), ("gem", getHonorRankGemNumber((int)XSONObject.Decode(playerHonorRank))));
        claimRewardInXSONArray(honorRewards, false);
        syncLocalDB();
        u.showRewards("Honor");
    }

    /// <summary>The number of the first band that contains the value, or "usual" if there is none.</summary>
    /// <param name="bands">The table of the bands, with fields such as "star1Min" and "star1Max".</param>
    private static int bandOf(XSONObject bands, string kind, int value, int usual, string complaint)
    {
        for (var band = 1; bands.At($"{kind}{band}Min") is not null; band++)
            if (bands.Int($"{kind}{band}Min") <= value && value <= bands.Int($"{kind}{band}Max")) return band;
        xDebug.LogError(complaint + value);
        return usual;
    }

    /// <summary>The list with its first records replaced by the given prizes. A prize of 0 is left out.</summary>
    private static XSONObject startingWith(XSONObject list, params ReadOnlySpan<(string Type, int Amount)> first)
    {
        var rewards = XSONObject.arr;
        foreach (var (type, amount) in first)
            if (amount > 0) rewards.Add(XSONObject.obj.With(("amount", amount), ("type", type)));
        for (var at = first.Length; at < list.Count; at++) rewards.Add(list[at]);
        return rewards;
    }
}
