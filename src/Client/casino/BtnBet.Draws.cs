using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Picks random prizes. Two pools, one for gold and one for gems, record how much the player has staked and won. While he has staked more than he has won, he
/// gets larger amounts of resources, and otherwise smaller ones. So over many bets, the prizes are worth as much as the stakes.
/// </summary>
public partial class BtnBet
{
    private static readonly Odds goldOdds = new("goldBet", Things: 0.5f), goldTenOdds = new("goldBet", Things: 0.7f),
        gemOdds = new("gemBet", Things: 0.7f, Least: 1), gemTenOdds = new("gemBet", Things: 0.9f, Least: 2);

    private const double GoldPerGem = 33.3, GemPower = 1.43;

    /// <param name="Things">The share of draws that give a scroll or an item, not a resource.</param>
    /// <param name="Least">In a bet with gems, the amount of a resource is multiplied by a random number between Least and Least + 1.</param>
    private readonly record struct Odds(string Pool, float Things, int Least = 0);

    /// <summary>How many draws out of a hundred give a scroll or an item.</summary>
    internal int thingsPercent => Round.ToInt(100 * (isGoldBetOnce ? goldOdds : isGoldBetTenTimes ? goldTenOdds : isGemBetOnce ? gemOdds : gemTenOdds).Things);

    private XSONObject player => i.d.db["playerInfo"];

    public virtual XSONObject getRewardResource(long amount, bool isGem)
    {
        var sand = i.d.db.Long("gameSettings", "betControl", isGem ? "gemTsThres" : "goldTsThres") / 100f;
        var kind = Stage.Random.NextSingle();
        var worth = i.bm.getCasinoResourceFinal(amount);
        if (kind >= sand) return prize("timeSand", timeSandFor(worth, isGem));
        return kind < 0.3f ? prize("money", worth) : kind < 0.7f ? prize("material", worth) : prize("civilizationRes", worth / 10);
    }

    /// <summary>A prize in gems. Nothing uses this, because the casino pays no gems.</summary>
    public virtual XSONObject getRewardGem(long amount) => prize("gem", (long)Math.Max(1, Math.Pow(amount, 0.7) * 0.01));

    /// <summary>Picks a random scroll or item, in the same way as for a chest.</summary>
    public virtual XSONObject getRewardItem() => i.getRewardItem();

    private XSONObject drawAll(int times, in Odds odds, long worth, bool counts)
    {
        i.beginDayOfLoot();
        var prizes = XSONObject.arr;
        while (prizes.Count < times) prizes.Add(draw(odds, worth, counts));
        return prizes;
    }

    /// <param name="worth">What the stake for one draw is worth in gold.</param>
    /// <param name="counts">Whether the draw is added to the pool.</param>
    private XSONObject draw(in Odds odds, long worth, bool counts)
    {
        var pool = i.d.db["bet"][odds.Pool];
        var isThing = Stage.Random.NextSingle() < odds.Things;
        var (taken, given) = (pool.Long("inputSum"), pool.Long("outputSum"));
        var luck = between(0.5f) + (double)(taken - given) / (taken + 1);
        // When the player has won far more than he has staked, a prize may be zero, but never negative.
        var paid = isThing ? worth : (long)Math.Max(0, luck * worth);
        var won = isThing ? getRewardItem()
            : odds.Least == 0 ? getRewardResource(paid, isGem: false) : getRewardResource((long)(between(odds.Least) * (double)paid), isGem: true);
        if (!counts) return won;
        pool["inputSum"].IncNumber(worth);
        pool["outputSum"].IncNumber(paid);
        return won;
    }

    private static long worthOf(in BetTerms terms) => terms.isGem ? (long)Math.Pow(terms.stake * GoldPerGem, GemPower) : terms.stake;

    /// <summary>The more time sand the player has won today, the less of it he wins in bets with gold.</summary>
    private long timeSandFor(long worth, bool isGem)
    {
        if (isGem) return (long)(worth / 3.3);
        var won = (long)((long)(worth / 6.8) * (double)getTsReduce());
        player["dailyResourceControl"]["timeSandLoot"].IncNumber(won);
        return won;
    }

    private float getTsReduce()
    {
        var limits = i.d.db["gameSettings"]["resControlv2"];
        var won = player.Long("dailyResourceControl", "timeSandLoot");
        var (limit, suppress, max) = (limits.Long("tsLimit"), limits.Long("tsSupress"), limits.Long("tsMax"));
        var factor = DataEngine.shareLeft(won, limit, suppress, max, limits.Long("tsSupressRatio") / 100f, limits.Long("tsMaxRatio") / 100f);
        if (i.allowDebug) xDebug.Log($"casino time sand {won} of {limit}, {suppress}, {max}: {factor}");
        return factor;
    }

    private float between(float least) => least + Stage.Random.NextSingle();

    private static XSONObject prize(string type, long amount) => XSONObject.obj.With(("type", type), ("amount", amount));
}
