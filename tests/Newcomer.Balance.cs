using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>What his deeds cost and bring.</summary>
public sealed partial class Newcomer
{
    public static readonly string[] Resources = ["money", "material", "timeSand", "civilizationRes"];

    /// <summary>What he gains and spends. Soldiers count what they cost, the king's things what they are worth in gems.</summary>
    public static readonly string[] GoodsNames = [.. Resources, "gems", "army", "king's things", "arena coins", "honor"];

    /// <summary>How often he did what, and what it changed in all, in the order of <see cref="GoodsNames"/>.</summary>
    public SortedDictionary<string, (int Times, long[] Change)> Balance { get; } = [];

    private long[] Goods => [.. Resources.Select(Stock), player.Long("gem"), game.getCurrentUnitTotalValue(), KingWorth / 100, player.Long("arena", "arenaCoin"), game.getPlayerHonor()];

    /// <summary>What he has received in all, whatever he has spent since: the same goods.</summary>
    public long[] Earned { get; } = new long[GoodsNames.Length];

    private long[] counted;

    private void Count()
    {
        var goods = Goods;
        for (var at = 0; counted is not null && at < goods.Length; at++) Earned[at] += Math.Max(0, goods[at] - counted[at]);
        counted = goods;
    }

    private void Book(string kind, long[] before)
    {
        var (times, change) = Balance.GetValueOrDefault(kind, (0, new long[before.Length]));
        Balance[kind] = (times + 1, [.. change.Zip(Goods, before).Select(sum => sum.First + sum.Second - sum.Third)]);
    }
}
