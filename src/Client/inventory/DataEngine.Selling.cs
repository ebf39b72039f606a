/*
 * Exchanges copies of a scroll or an item for money. Both sales build SaleTerms first and return
 * false, with nothing changed, unless it allows the amount. Then take lowers the stored count and
 * the money is added; the player's sale ends with syncLocalDB, the brotherhood's with a request
 * that repeats its details.
 */
namespace Quorvel.Client;

/// <summary>Sells scrolls and items of the player or of his brotherhood.</summary>
public partial class DataEngine
{
    public virtual bool sellInventoryItem(string itemType, string itemIndex, int itemLv, int sellAmount)
    {
        var terms = new SaleTerms(this, itemType, itemIndex, itemLv);
        if (!terms.Allows(sellAmount)) return false;
        lock (Database.gate)
        {
            take(d.db, itemType, itemIndex, itemLv, sellAmount);
            earn("money", sellAmount * terms.price);
            if (itemType == "item") sync.setItem(itemIndex);
            else tellScroll(itemType, itemIndex);
        }
        syncLocalDB();
        return true;
    }

    public virtual bool sellBroInventoryItem(string itemType, string itemIndex, int itemLv, int sellAmount)
    {
        var terms = new SaleTerms(this, itemType, itemIndex, itemLv, ofBrotherhood: true);
        if (!terms.Allows(sellAmount)) return false;
        var money = sellAmount * terms.price;
        take(d.db["brotherhood"], itemType, itemIndex, itemLv, sellAmount);
        d.db["brotherhood"]["money"].IncNumber(money);
        // held was read before take ran, so the amount is subtracted here.
        if (allowDebug) xDebug.Log($"itemIndex {itemIndex} itemLv {itemLv}after sell count ======== {terms.held - sellAmount}");
        r.brotherhoodSellItem(BSONObject.obj.With(
            ("itemType", itemType), ("itemIndex", itemIndex), ("itemLv", itemLv), ("sellAmount", sellAmount), ("sellMoney", money)));
        return true;
    }

    /// <summary>
    /// Scrolls have a count for each level, such as "lv3Count", but items have just one.
    /// </summary>
    private static void take(XSONObject owner, string type, string index, int lv, int amount) =>
        owner[NumberedIDs.Section(type)][index][type == "item" ? "count" : NumberedIDs.Count(lv)].IncNumber(-amount);
}
