using Quorvel.Client;

namespace Quorvel.Bench;

/// <summary>Amounts of goods by their names, such as 5 "gem". Soldiers are goods, too. Nothing is ever listed with the amount 0.</summary>
sealed class Goods : SortedDictionary<string, long>
{
    public Goods(params IEnumerable<(string Good, long Amount)> amounts) : base(StringComparer.Ordinal)
    {
        foreach (var (good, amount) in amounts) Add(good, amount, 1);
    }

    public static Goods operator +(Goods left, Goods right) => Sum(left, right, 1);
    public static Goods operator -(Goods left, Goods right) => Sum(left, right, -1);

    /// <summary>The prizes of bets and boxes.</summary>
    public static Goods OfPrizes(BSONObject prizes) => new((prizes?.list ?? []).Select(static prize => prize.Text("type") switch
    {
        "policyItem" or "equipmentItem" or "sceptre" => (prize.Text("slotID") + prize.Text("slotQuality"), prize.Long("slotCount")),
        "pearl" or "obsidian" => (prize.Text("type"), prize.Long("slotCount")),
        "scroll" or "item" => (prize.Text("index"), 1),
        var good => (good, prize.Long("amount")),
    }));

    /// <summary>The amounts that a record lists by name, such as the prize in a letter.</summary>
    public static Goods Listed(BSONObject record) => new(record.Keys().Select(good => (good, record.Long(good))));

    /// <summary>What an order has taken from the player. Soldiers aren't included: wherever they march, they remain his.</summary>
    public static Goods OfPrice(BSONObject takes) => new Goods(("gem", takes.Long("gem")), ("broCoin", takes.Long("broCoin")), ("timeSand", takes.Long("tsCost")), ("honor", takes.Long("honor")))
        + Listed(takes["resource"]) + Listed(takes["item"]) + Listed(takes["scroll"]);

    public override string ToString() => Count == 0 ? "nothing" : string.Join(", ", this.Select(static good => $"{good.Value:+0;-0} {good.Key}"));

    private static Goods Sum(Goods left, Goods right, int sign)
    {
        var sum = new Goods(left.Select(static good => (good.Key, good.Value)));
        foreach (var (good, amount) in right) sum.Add(good, amount, sign);
        return sum;
    }

    private void Add(string good, long amount, int sign)
    {
        // The chest in a letter becomes one of two kinds of boxes, by chance.
        if (good is "chest" or "box1" or "box2") good = "box";
        var sum = this.GetValueOrDefault(good) + sign * amount;
        if (sum == 0) Remove(good);
        else this[good] = sum;
    }
}
