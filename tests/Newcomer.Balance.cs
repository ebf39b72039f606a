using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>What the newcomer spends and gains by his deeds.</summary>
public sealed partial class Newcomer
{
    /// <summary>The goods that he gains and spends. Soldiers are counted at their price, the king's things at their worth in gems.</summary>
    public static readonly string[] GoodsNames = [.. Names.Resources, "gems", "army", "king's things", "arena coins", "honor"];

    /// <summary>
    /// For each kind of deed, how often he did it and by how much it changed each of the goods in total, in the order of <see cref="GoodsNames"/>.
    /// </summary>
    public SortedDictionary<string, (int Times, long[] Change)> Balance { get; } = [];

    private long[] Goods => [.. Names.Resources.Select(Stock), player.Long("gem"), game.getCurrentUnitTotalValue(), KingWorth / 100, player.Long("arena", "arenaCoin"), game.getPlayerHonor()];

    /// <summary>
    /// How much of each of the goods he has received in total, in the order of <see cref="GoodsNames"/>. What he spends isn't subtracted.
    /// </summary>
    public long[] Earned { get; } = new long[GoodsNames.Length];

    private long[] counted;

    private void Count()
    {
        var goods = Goods;
        if (counted is not null)
        {
            var gains = goods.Zip(counted, static (now, before) => Math.Max(0, now - before)).ToArray();
            for (var at = 0; at < gains.Length; at++) Earned[at] += gains[at];
            Bring("", [gains[0], gains[1], gains[Array.IndexOf(GoodsNames, "gems")]]);
        }
        counted = goods;
    }

    private void Book(string kind, long[] before)
    {
        var (times, change) = Balance.GetValueOrDefault(kind, (0, new long[before.Length]));
        Balance[kind] = (times + 1, [.. change.Zip(Goods, before).Select(sum => sum.First + sum.Second - sum.Third)]);
    }

    /// <summary>
    /// The deeds that earn something at once, and the source that each of them belongs to. All other deeds only spend, or are rewarded later.
    /// </summary>
    private static readonly Dictionary<string, string> sources = new()
    {
        ["fights (normal)"] = "raids", ["fights (campaign)"] = "the campaign", ["fights (war)"] = "brotherhood's wars", ["explores"] = "expeditions",
        ["bets"] = "the casino", ["spends"] = "brotherhood's coins", ["empties"] = "chests",
    };

    /// <summary>
    /// The money, material and gems that each source has brought on each day. The first day is 1. The source "" is everything that came in, including
    /// the city's own income and gifts.
    /// </summary>
    public Dictionary<(string Source, int Day), long[]> Brought { get; } = [];

    public static readonly string[] BroughtNames = ["money", "material", "gems"];

    /// <summary>Notes what a source has brought. What the city itself has earned in the meantime doesn't count.</summary>
    private void Note(string source, long[] before, long since)
    {
        var seconds = (game.d.serverTime - since) / 1000.0;
        Bring(source, [
            Stock("money") - before[0] - (long)(seconds * Income("Bank", game.bm.getMoneyProductBuff())),
            Stock("material") - before[1] - (long)(seconds * Income("Factory", game.bm.getMaterialProductBuff())),
            player.Long("gem") - before[Array.IndexOf(GoodsNames, "gems")],
        ]);
    }

    private void Bring(string source, long[] gains)
    {
        var day = (source, (int)(Minute / 1440) + 1);
        if (!Brought.TryGetValue(day, out var sum)) Brought[day] = sum = new long[gains.Length];
        for (var at = 0; at < gains.Length; at++) sum[at] += Math.Max(0, gains[at]);
    }

    /// <summary>What the city's buildings of a type earn in a second.</summary>
    private double Income(string type, float buff) =>
        (1 + buff) * db["buildings"].list.Where(building => building.Text("type") == type).Sum(building => db.Long("Buildings", type, "lv" + building.Int("lv"), "auto")) / 60;
}
