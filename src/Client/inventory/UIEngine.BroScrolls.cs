/*
 * Answers the questions of the activation screen from the brotherhood's stock instead of the
 * player's. Scroll tables and scroll ids are shared by both, so those lookups go to the player's
 * methods; counts, money, uses and item ids come from the brotherhood's record. For each price,
 * one method computes the number, others turn it into text, compare it with the stock, and pick a
 * sign for the result. The helpers countOf, cost, bonus and usesAndMost also serve the player's
 * queries, so a change to them affects both.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// What the scrolls of the player's brotherhood cost and give. Activating one uses up five times as many copies and items as activating one of his own.
/// </summary>
public partial class UIEngine
{
    /// <summary>
    /// Looked up again at each use, so a replaced record is noticed at once.
    /// </summary>
    private XSONObject bro => i.d.db.At("brotherhood");

    public virtual string getBroScrollActivateCom1ID(string itemType, string itemID) => getScrollActivateCom1ID(itemType, itemID);
    public virtual string getBroScrollActivateCom2ID(string itemType, string itemID) => getScrollActivateCom2ID(itemType, itemID);
    public virtual int getBroScrollActivateComCount(int itemQuality) => i.getBroScrollActivateComCount(itemQuality);
    /// <summary>
    /// Only copies at level 1 count; the quality decides how many are needed.
    /// </summary>
    public virtual bool getBroScrollActivateComCheck(int itemQuality, string comID) => countOf(bro, "scroll", comID, 1) >= getBroScrollActivateComCount(itemQuality);
    public virtual Sprite getBroScrollActivateComCheckSign(int itemQuality, string comID) => checkSign(getBroScrollActivateComCheck(itemQuality, comID));

    public virtual string getBroScrollAttrBonus(string itemType, string itemID, int itemLv, string attrName) =>
        bonus(inventoryScroll(itemType, itemID, "getBroScroll xxx Bonus"), itemLv, attrName);

    /// <summary>
    /// The scroll's row holds the part's name, not its id. The id is looked up in the brotherhood's
    /// own items, and the level plays no part in it.
    /// </summary>
    public virtual string getBroScrollActiveItem1ID(string itemType, string itemID, int itemLv) => getBroItemIDByName(part(itemType, itemID, "part1"));
    public virtual string getBroScrollActiveItem2ID(string itemType, string itemID, int itemLv) => getBroItemIDByName(part(itemType, itemID, "part2"));
    public virtual int getBroScrollActiveItemCountNr(string itemType, string itemID, int itemLv) => ActivationTerms.BrotherhoodFactor * ActivationTerms.PartsAt(itemLv);
    public virtual string getBroScrollActiveItemCount(string itemType, string itemID, int itemLv) => getBroScrollActiveItemCountNr(itemType, itemID, itemLv).ToString();
    /// <summary>
    /// The level 1 is only a filler, because countOf ignores the level of items.
    /// </summary>
    public virtual bool getBroScrollActiveItem1Check(string itemType, string itemID, int itemLv) =>
        countOf(bro, "item", getBroScrollActiveItem1ID(itemType, itemID, itemLv), 1) >= getBroScrollActiveItemCountNr(itemType, itemID, itemLv);
    public virtual bool getBroScrollActiveItem2Check(string itemType, string itemID, int itemLv) =>
        countOf(bro, "item", getBroScrollActiveItem2ID(itemType, itemID, itemLv), 1) >= getBroScrollActiveItemCountNr(itemType, itemID, itemLv);
    public virtual Sprite getBroScrollActiveItem1CheckSign(string itemType, string itemID, int itemLv) => checkSign(getBroScrollActiveItem1Check(itemType, itemID, itemLv));
    public virtual Sprite getBroScrollActiveItem2CheckSign(string itemType, string itemID, int itemLv) => checkSign(getBroScrollActiveItem2Check(itemType, itemID, itemLv));

    /// <summary>
    /// Unlike copies and parts, money and time sand aren't multiplied by BrotherhoodFactor: the
    /// price is the table's number times the factor for the quality.
    /// </summary>
    public virtual int getBroScrollActiveResCountNr(string itemType, string itemID, int itemLv) => cost(scroll(itemType, itemID), "money", itemLv);
    public virtual string getBroScrollActiveResCount(string itemType, string itemID, int itemLv) => getNumberText(getBroScrollActiveResCountNr(itemType, itemID, itemLv));
    public virtual bool getBroScrollActiveResCheck(string itemType, string itemID, int itemLv) => bro.Long("money") >= getBroScrollActiveResCountNr(itemType, itemID, itemLv);
    public virtual Sprite getBroScrollActiveResCheckSign(string itemType, string itemID, int itemLv) => checkSign(getBroScrollActiveResCheck(itemType, itemID, itemLv));
    public virtual int getBroScrollActiveTimeSandCountNr(string itemType, string itemID, int itemLv) => cost(scroll(itemType, itemID), "timeSand", itemLv);
    public virtual string getBroScrollActiveTimeSandCount(string itemType, string itemID, int itemLv) => getNumberText(getBroScrollActiveTimeSandCountNr(itemType, itemID, itemLv));
    public virtual bool getBroScrollActiveTimeSandCheck(string itemType, string itemID, int itemLv) => bro.Long("timeSand") >= getBroScrollActiveTimeSandCountNr(itemType, itemID, itemLv);
    public virtual Sprite getBroScrollActiveTimeSandCheckSign(string itemType, string itemID, int itemLv) => checkSign(getBroScrollActiveTimeSandCheck(itemType, itemID, itemLv));

    /// <summary>
    /// The limit is the same at each level, while the player's depends on the level.
    /// </summary>
    public virtual int getBroScrollActiveMaxTimes2(int itemLv) => 30;
    public virtual string getBroScrollActiveMaxTimes(int itemLv) => mostUses(5, getBroScrollActiveMaxTimes2(itemLv));
    /// <summary>
    /// Uses are counted for each level separately. After 29 uses the check still holds, after 30 it
    /// fails.
    /// </summary>
    public virtual bool getBroScrollActiveTimesCheck(string itemType, string scrollIndex, int scrollLv) => usesOf(bro, itemType, scrollIndex, scrollLv) < getBroScrollActiveMaxTimes2(scrollLv);
    /// <summary>
    /// The test of the type keeps items out, for which countOf would find a count.
    /// </summary>
    public virtual bool getBroScrollActiveStorageCheck(string itemType, string scrollIndex, int scrollLv) =>
        itemType is "scroll" or "compoundScroll" && countOf(bro, itemType, scrollIndex, scrollLv) > 0;

    public virtual string getBroScrollActiveTimes(string itemType, string itemID, int itemLv)
    {
        // Gives "0/0" for an item, a recipe or an unknown scroll.
        var (used, most) = usesAndMost(bro, itemType, itemID, itemLv, getBroScrollActiveMaxTimes2(itemLv), "getBroScrollActiveTimes ");
        return used + "/" + most;
    }

    public virtual string getBroScrollIDByName(string scrollName) => getScrollIDByName(scrollName);

    public virtual string getBroItemIDByName(string itemName)
    {
        // idOfItem shares its remembered ids with the player's lookups. It accepts one only if the
        // item stored under it in this record has the right name, so an id remembered for one
        // owner can't give the other a wrong item.
        if (idOfItem(bro, itemName) is { } id) return id;
        xDebug.LogError("can't find item id for : " + itemName);
        return "";
    }

    /// <summary>
    /// An unknown name gives 0 and, unlike in getBroItemIDByName, isn't logged.
    /// </summary>
    public virtual int getBroItemIDIntByName(string itemName) => itemNumber(bro, itemName);
    public virtual int getBroInventoryItemCountNr(string itemType, string itemID, int itemLv) => countOf(bro, itemType, itemID, itemLv);
    public virtual string getBroInventoryItemCount(string itemType, string itemID, int itemLv) => getNumberText(getBroInventoryItemCountNr(itemType, itemID, itemLv));
}
