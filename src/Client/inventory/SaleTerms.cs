namespace Quorvel.Client;

/// <summary>What one copy of a scroll or an item sells for, and how many copies its owner has.</summary>
public readonly struct SaleTerms
{
    public readonly long price;
    public readonly int held;

    /// <summary>False for recipes, which can't be sold, and for an unknown scroll, item or level.</summary>
    public readonly bool exists;

    public SaleTerms(DataEngine i, string type, string index, int lv, bool ofBrotherhood = false)
    {
        var (db, isItem) = (i.d.db, type == "item");
        var settings = db.At("gameSettings");
        var row = type == "recipe" ? null : db.At(isItem ? "items" : NumberedIDs.Table(type) ?? "", index);
        exists = row is not null && (isItem || lv is >= 1 and <= 5);
        if (!exists) return;
        held = (ofBrotherhood ? db.At("brotherhood") : db).Int(NumberedIDs.Section(type), index, isItem ? "count" : NumberedIDs.Count(lv));
        // The player's own items are worth more with each level of his palace. Each level of a scroll doubles its price.
        price = isItem
            ? settings.Long("itemSellBase") * (ofBrotherhood ? 1 : Math.Max(1, db.Int("buildings", "palaceLv")))
            : (long)(settings.Int("scrollSellRatio") / 100f * row.Int("money")) << (lv - 1);
    }

    public bool Allows(int amount) => exists && amount > 0 && held >= amount;
}
