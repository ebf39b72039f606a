/*
 * Works out what upgrading, activating and crafting a scroll takes, what the scroll gives, and
 * whether the player has enough for it. Most questions have a family of methods: the one ending in
 * Nr computes a number, and the others turn it into text, compare it with the player's stock, and
 * pick a sign for the result. Nothing is spent here; the answers are computed from the current
 * record at each call. The private helpers at the end also serve the brotherhood's queries, and
 * those that read a stock or uses get the owner's record as an argument.
 */
using System.Globalization;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What scrolls cost and give. In the methods about activations, "itemLv" is the scroll's quality.</summary>
public partial class UIEngine
{
    /// <summary>
    /// Shows the copies needed before the copies held. Held copies are those at itemLv itself, the
    /// level to be upgraded.
    /// </summary>
    public virtual string getScrollUpgradeCount(string itemType, string itemID, int itemLv) =>
        $"{DataEngine.CopiesForNext}/{copiesOf(itemType, itemID, itemLv, nameof(getScrollUpgradeCount))}";
    public virtual bool getScrollUpgradeCheck(string itemType, string itemID, int itemLv) =>
        copiesOf(itemType, itemID, itemLv, nameof(getScrollUpgradeCheck)) >= DataEngine.CopiesForNext;
    public virtual Sprite getScrollUpgradeCheckSign(string itemType, string itemID, int itemLv) => checkSign(getScrollUpgradeCheck(itemType, itemID, itemLv));

    /// <summary>
    /// Recipes must be singled out: inventoryScroll would find the compound scroll's row for them
    /// and give its price.
    /// </summary>
    public virtual int getScrollUpgradeResCountNr(string itemType, string itemID, int itemLv) =>
        itemType == "recipe" ? 0 : cost(inventoryScroll(itemType, itemID, nameof(getScrollUpgradeResCountNr)), "money", itemLv);
    public virtual string getScrollUpgradeResCount(string itemType, string itemID, int itemLv) => getNumberText(getScrollUpgradeResCountNr(itemType, itemID, itemLv));
    public virtual bool getScrollUpgradeResCheck(string itemType, string itemID, int itemLv) => hasMoney(getScrollUpgradeResCountNr(itemType, itemID, itemLv));
    public virtual Sprite getScrollUpgradeResCheckSign(string itemType, string itemID, int itemLv) => checkSign(getScrollUpgradeResCheck(itemType, itemID, itemLv));

    /// <summary>
    /// Empty below level 1 and from the top level on, so getUpgradeChance is asked only about
    /// levels that have a next one.
    /// </summary>
    public virtual string getScrollUpgradeSuccessRate(string itemType, string itemID, int itemLv) =>
        itemLv < 1 || isScrollMaximum(itemType, itemID, itemLv) ? "" : $"{DataEngine.getUpgradeChance(itemLv)}%";
    /// <summary>
    /// The top level is the same for all scrolls, so only itemLv matters.
    /// </summary>
    public virtual bool isScrollMaximum(string itemType, string itemID, int itemLv) => itemLv >= DataEngine.TopScrollLevel;

    /// <summary>
    /// The flag decides whether a countdown runs; without it, a harvestTime that is still stored is
    /// ignored.
    /// </summary>
    public virtual string getScrollUpgradeCountdown() =>
        getCountdownText(i.d.db.Flag("scrolls", "upgrading") ? i.d.db.Long("scrolls", "harvestTime") - i.d.serverTime : 0);

    /// <summary>How much the scroll adds to an attribute, such as "+12"; empty if it adds nothing.</summary>
    public virtual string getScrollAttrBonus(string itemType, string itemID, int itemLv, string attrName) =>
        bonus(inventoryScroll(itemType, itemID, "getScroll xxx Bonus"), itemLv, attrName);

    /// <summary>
    /// How much power the player's soldiers of a type have gained from scrolls, and how much they need for the given star. Null if no scroll can make
    /// them stronger.
    /// </summary>
    internal (int Power, int Needed)? getWayToStar(string unitType, int star)
    {
        // unitPower adds 100 to most for each scroll that unlocks the unit, whether or not the
        // player has it.
        var (power, most) = i.unitPower(i.d.db, getCurrentUnitNameByType(unitType));
        // Without this exit, the range below would be empty and First would throw.
        if (most == 0) return null;
        // Tries each power from 1 up and takes the first that reaches the star, so the limits stay
        // in getUnitStarByPercent alone. Inside the lambda, power is the tried value, not the
        // player's. With two scrolls, most is 200, and 4 stars need a share of 0.5, so needed is
        // 100. The star must be at most 5, or First finds nothing and throws.
        var needed = Enumerable.Range(1, most).First(power => i.getUnitStarByPercent((float)power / most) >= star);
        // Surplus power is cut off: 130 of a needed 100 is returned as 100 of 100.
        return (Math.Min(power, needed), needed);
    }

    /// <summary>The first scroll that an activation uses up: the scroll itself, or one of the two that a compound scroll joins.</summary>
    public virtual string getScrollActivateCom1ID(string itemType, string itemID) => itemType switch
    {
        "scroll" => itemID,
        "compoundScroll" => getScrollCraftCom1ID(itemID),
        _ => null,
    };

    /// <summary>
    /// The type isn't looked at. An id without a row in CompoundScrolls gives a null name, which
    /// getScrollIDByName turns into an empty id.
    /// </summary>
    public virtual string getScrollActivateCom2ID(string itemType, string itemID) => getScrollCraftCom2ID(itemID);
    public virtual int getScrollActivateComCount(int itemQuality) => i.getScrollActivateComCount(itemQuality);
    /// <summary>
    /// Copies above level 1 don't count, however many there are.
    /// </summary>
    public virtual bool getScrollActivateComCheck(int itemQuality, string comID) => countOf(i.d.db, "scroll", comID, 1) >= getScrollActivateComCount(itemQuality);
    public virtual Sprite getScrollActivateComCheckSign(int itemQuality, string comID) => checkSign(getScrollActivateComCheck(itemQuality, comID));

    /// <summary>
    /// The row names its parts, so the id must be looked up among the player's items. A type other
    /// than the two kinds of scroll has no part; the lookup then logs the failure and returns an
    /// empty id.
    /// </summary>
    public virtual string getScrollActiveItem1ID(string itemType, string itemID) => getItemIDByName(part(itemType, itemID, "part1"));
    public virtual string getScrollActiveItem2ID(string itemType, string itemID) => getItemIDByName(part(itemType, itemID, "part2"));
    public virtual int getScrollActiveItemCountNr(string itemType, string itemID, int itemLv) => ActivationTerms.PartsAt(itemLv);
    public virtual string getScrollActiveItemCount(string itemType, string itemID, int itemLv) => getScrollActiveItemCountNr(itemType, itemID, itemLv).ToString();
    /// <summary>
    /// Items have no levels, so the 1 passed to countOf has no effect.
    /// </summary>
    public virtual bool getScrollActiveItem1Check(string itemType, string itemID, int itemLv) =>
        countOf(i.d.db, "item", getScrollActiveItem1ID(itemType, itemID), 1) >= getScrollActiveItemCountNr(itemType, itemID, itemLv);
    public virtual bool getScrollActiveItem2Check(string itemType, string itemID, int itemLv) =>
        countOf(i.d.db, "item", getScrollActiveItem2ID(itemType, itemID), 1) >= getScrollActiveItemCountNr(itemType, itemID, itemLv);
    public virtual Sprite getScrollActiveItem1CheckSign(string itemType, string itemID, int itemLv) => checkSign(getScrollActiveItem1Check(itemType, itemID, itemLv));
    public virtual Sprite getScrollActiveItem2CheckSign(string itemType, string itemID, int itemLv) => checkSign(getScrollActiveItem2Check(itemType, itemID, itemLv));

    /// <summary>
    /// Money goes through MoneyEach, while time sand below is read straight from the table. Both
    /// are then multiplied by the factor for the quality.
    /// </summary>
    public virtual int getScrollActiveResCountNr(string itemType, string itemID, int itemLv) =>
        ActivationTerms.MoneyEach(i, scroll(itemType, itemID)) * ActivationTerms.FactorAt(itemLv);
    public virtual string getScrollActiveResCount(string itemType, string itemID, int itemLv) => getNumberText(getScrollActiveResCountNr(itemType, itemID, itemLv));
    public virtual bool getScrollActiveResCheck(string itemType, string itemID, int itemLv) => hasMoney(getScrollActiveResCountNr(itemType, itemID, itemLv));
    public virtual Sprite getScrollActiveResCheckSign(string itemType, string itemID, int itemLv) => checkSign(getScrollActiveResCheck(itemType, itemID, itemLv));

    public virtual int getScrollActiveTimeSandCountNr(string itemType, string itemID, int itemLv) => cost(scroll(itemType, itemID), "timeSand", itemLv);
    public virtual string getScrollActiveTimeSandCount(string itemType, string itemID, int itemLv) => getNumberText(getScrollActiveTimeSandCountNr(itemType, itemID, itemLv));
    public virtual bool getScrollActiveTimeSandCheck(string itemType, string itemID, int itemLv) => hasTimeSand(getScrollActiveTimeSandCountNr(itemType, itemID, itemLv));
    public virtual Sprite getScrollActiveTimeSandCheckSign(string itemType, string itemID, int itemLv) => checkSign(getScrollActiveTimeSandCheck(itemType, itemID, itemLv));

    // These methods report a limit on how often a scroll can be used at each level. The game ignores this limit.
    public virtual int getScrollActiveMaxTimes2(int itemLv) => itemLv switch { >= 1 and <= 4 => 5, 5 => 2, _ => 0 };
    public virtual string getScrollActiveMaxTimes(int itemLv) => mostUses(itemLv, getScrollActiveMaxTimes2(itemLv));
    /// <summary>
    /// Repeats the limits of getScrollActiveMaxTimes2 for levels 1 to 5, so change both together.
    /// </summary>
    public virtual bool getScrollActiveTimesCheck(string itemType, string scrollIndex, int scrollLv) => usesOf(i.d.db, itemType, scrollIndex, scrollLv) < (scrollLv < 5 ? 5 : 2);
    /// <summary>
    /// Without the test of the type, items would pass, because countOf counts them too.
    /// </summary>
    public virtual bool getScrollActiveStorageCheck(string itemType, string scrollIndex, int scrollLv) =>
        itemType is "scroll" or "compoundScroll" && countOf(i.d.db, itemType, scrollIndex, scrollLv) > 0;

    public virtual string getScrollActiveTimes(string itemType, string itemID, int itemLv)
    {
        var (used, most) = usesAndMost(i.d.db, itemType, itemID, itemLv, getScrollActiveMaxTimes2(itemLv), "getScrollActiveTimes ");
        // Turns red once the limit is reached: at level 5, "1/2" is green and "2/2" is red. Items
        // and recipes give a red "0/0".
        return used < most ? getGreenText(used + "/" + most) : getRedText(used + "/" + most);
    }

    /// <summary>
    /// The table holds the name of the joined scroll, which is turned into its id here.
    /// </summary>
    public virtual string getScrollCraftCom1ID(string itemID) => getScrollIDByName(i.d.db.At("CompoundScrolls", itemID, "com1")?.str);
    public virtual string getScrollCraftCom2ID(string itemID) => getScrollIDByName(i.d.db.At("CompoundScrolls", itemID, "com2")?.str);
    /// <summary>
    /// Expects the id of a plain scroll that is to be joined, not of the compound scroll as its
    /// neighbours do. With four copies at level 1 it gives "1/4".
    /// </summary>
    public virtual string getScrollCraftItemCount(string itemID) => "1/" + getInventoryItemCountNr("scroll", itemID, 1);
    public virtual bool getScrollCraftCom1Check(string itemID) => new CraftTerms(i, itemID).hasCom1;
    public virtual bool getScrollCraftCom2Check(string itemID) => new CraftTerms(i, itemID).hasCom2;
    public virtual Sprite getScrollCraftCom1CheckSign(string itemID) => checkSign(getScrollCraftCom1Check(itemID));
    public virtual Sprite getScrollCraftCom2CheckSign(string itemID) => checkSign(getScrollCraftCom2Check(itemID));
    /// <summary>
    /// Crafting has no quality, so the table's price is used without a factor.
    /// </summary>
    public virtual int getScrollCraftResCountNr(string itemID) => i.d.db.Int("CompoundScrolls", itemID, "money");
    public virtual string getScrollCraftResCount(string itemID) => getNumberText(getScrollCraftResCountNr(itemID));
    public virtual bool getScrollCraftResCheck(string itemID) => hasMoney(getScrollCraftResCountNr(itemID));
    public virtual Sprite getScrollCraftResCheckSign(string itemID) => checkSign(getScrollCraftResCheck(itemID));
    public virtual int getScrollCraftTimeSandCountNr(string itemID) => i.d.db.Int("CompoundScrolls", itemID, "timeSand");
    public virtual string getScrollCraftTimeSandCount(string itemID) => getNumberText(getScrollCraftTimeSandCountNr(itemID));
    public virtual bool getScrollCraftTimeSandCheck(string itemID) => hasTimeSand(getScrollCraftTimeSandCountNr(itemID));
    public virtual Sprite getScrollCraftTimeSandCheckSign(string itemID) => checkSign(getScrollCraftTimeSandCheck(itemID));

    private bool hasMoney(long cost) => i.held("money") >= cost;
    private bool hasTimeSand(long cost) => i.held("timeSand") >= cost;

    /// <summary>
    /// The level is the quality of the activation, or the scroll's level for an upgrade.
    /// </summary>
    private static int cost(XSONObject row, string resource, int lv) => row.Int(resource) * ActivationTerms.FactorAt(lv);

    /// <summary>
    /// The gain grows evenly with the level: 4 in the table gives "+12" at level 3, and 500 gives
    /// "+1,500". A level outside 1 to 5 counts as 0 and gives an empty text. The invariant culture
    /// keeps the comma the same in each language.
    /// </summary>
    private static string bonus(XSONObject row, int lv, string attrName) =>
        row.Int(attrName) * (lv is >= 1 and <= 5 ? lv : 0) is not 0 and var gain ? gain.ToString("+#,#", CultureInfo.InvariantCulture) : "";

    /// <summary>
    /// Each level has its own field, such as "lv3Used". Items and recipes have no uses, so they
    /// give 0 before the record is read.
    /// </summary>
    private static int usesOf(XSONObject owner, string type, string id, int lv) =>
        type is "scroll" or "compoundScroll" ? owner.Int(NumberedIDs.Section(type), id ?? "", $"lv{lv}Used") : 0;

    private (int Used, int Most) usesAndMost(XSONObject owner, string type, string id, int lv, int most, string asked)
    {
        if (type is not ("scroll" or "compoundScroll")) return default;
        // The id is checked against the tables, not the owner's record, so a scroll that the owner
        // lacks isn't logged as unknown.
        if (scroll(type, id) is not null) return (usesOf(owner, type, id, lv), most);
        xDebug.LogError("unknown itemID " + asked);
        return default;
    }

    /// <summary>
    /// The translated text must contain "[1]" for the level and "[2]" for the limit; their order is
    /// free.
    /// </summary>
    private string mostUses(int lv, int most) => text("ActivateMaxHint").Replace("[1]", lv.ToString()).Replace("[2]", most.ToString());

    private int copiesOf(string type, string id, int lv, string asked)
    {
        if (type is not ("scroll" or "compoundScroll")) return 0;
        // Only reports the missing record; the count is still taken afterwards.
        if (i.d.db.At(NumberedIDs.Section(type), id) is null) xDebug.LogError("unknown itemID " + asked);
        return countOf(i.d.db, type, id, lv);
    }

    /// <summary>
    /// Recipes are refused here, although Table knows them. An unknown id gives null without a log
    /// entry, so callers that want one must write it themselves.
    /// </summary>
    private XSONObject scroll(string type, string id) => type is "scroll" or "compoundScroll" ? i.d.db.At(NumberedIDs.Table(type), id ?? "") : null;

    /// <summary>
    /// Differs from scroll in two ways: a recipe gives the row of its compound scroll, and an
    /// unknown id is logged under the name in asked. Items are stopped first, because inventoryRow
    /// would return their row.
    /// </summary>
    private XSONObject inventoryScroll(string type, string id, string asked) => type == "item" ? null : inventoryRow(type, id, asked);

    private string part(string type, string id, string name) => scroll(type, id).At(name)?.str;
}
