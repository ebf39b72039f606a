namespace Quorvel.Client;

/// <summary>Picks random rewards for chests and prizes.</summary>
public partial class DataEngine
{
    /// <summary>Does nothing. It is called after deeds such as donations and arena battles, with the name of the deed.</summary>
    public virtual void getRandomRewards(string label) { }

    public virtual XSONObject getScrollItems()
    {
        var items = XSONObject.arr;
        for (var drawn = 0; drawn < 10; drawn++) items.Add(getRewardItem());
        return items;
    }

    /// <summary>Picks a random scroll or item. A player without barracks always gets a scroll.</summary>
    public virtual XSONObject getRewardItem()
    {
        var draw = Stage.Random.NextDouble();
        if (d.db.Int("buildings", "barrackLv") > 0 && draw >= 0.5 && getItem("", 1) is { Count: > 0 } items) return reward("item", 1, items[0].str);
        return reward("scroll", 1, getScroll("", 1)[0].str);
    }

    /// <summary>Picks a random resource. The reward is worth as much as the given amount of money, plus the council's bonus.</summary>
    public virtual XSONObject getRewardResource(int amount)
    {
        var draw = Stage.Random.NextDouble();
        var value = bm.getCasinoResourceFinal(amount);
        return draw switch
        {
            < 0.25 => reward("money", value),
            < 0.5 => reward("material", value),
            < 0.75 => reward("civilizationRes", value / 10),
            _ => reward("timeSand", (long)(value / 3.3f)),
        };
    }

    public virtual XSONObject getRewardGem(int amount) =>
        reward("gem", random.Next(1, Math.Max(Round.ToInt(MathF.Pow(amount, 0.7f) * 0.03f), 2)));

    private static XSONObject reward(string type, long amount, string index = null)
    {
        var record = XSONObject.obj.With(("type", type), ("amount", amount));
        if (index is not null) record.SetField("index", index);
        return record;
    }
}
