using System.Collections.Concurrent;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The names, pictures, numbers and prices of scrolls and items.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject inventoryUI;
    [Scene("inventoryUI")] public CtlInventoryUI ctlInventoryUI;
    [Scene("inventoryUI/inventoryActivateUI")] public SceneObject inventoryActivateUI;
    [Scene("inventoryUI/inventoryActivateUI")] public CtlInventoryActivate ctlInventoryActivate;
    [Scene("inventoryUI/inventoryOperateUI")] public SceneObject inventoryOperateUI;
    [Scene("inventoryUI/inventoryOperateUI")] public CtlInventoryOperate ctlInventoryOperate;

    /// <summary>
    /// The ids of scrolls and items that have already been looked up, by name. Lists ask for them every second, and the tables may be long.
    /// </summary>
    private readonly ConcurrentDictionary<string, string> idsByName = [];

    public virtual string getScrollIDByName(string scrollName)
    {
        var (scrolls, compounds) = (i.d.db.At("Scrolls"), i.d.db.At("CompoundScrolls"));
        if (scrollName is null) return "";
        if (idsByName.TryGetValue(scrollName, out var known) && (isNamed(scrolls.At(known)) || isNamed(compounds.At(known)))) return known;
        for (var at = 0; at < scrolls?.Count || at < compounds?.Count; at++)
        {
            if (isNamed(scrolls?[at])) return idsByName[scrollName] = scrolls.keys[at];
            if (isNamed(compounds?[at])) return idsByName[scrollName] = compounds.keys[at];
        }
        return "";

        bool isNamed(XSONObject row) => row.At("scrollName")?.str == scrollName;
    }

    public virtual string getItemIDByName(string itemName)
    {
        if (idOfItem(i.d.db, itemName) is { } id) return id;
        xDebug.Log("无法找到物品名称 " + itemName);
        return "";
    }

    /// <summary>The number in an item's id; 0 for a name that no item has.</summary>
    public virtual int getItemIDIntByName(string itemName) => itemNumber(i.d.db, itemName);

    /// <summary>For example, "Archer: Aim (Scroll)"; empty for an unknown id.</summary>
    public virtual string getInventoryItemName(string itemType, string itemID) =>
        inventoryRow(itemType, itemID, nameof(getInventoryItemName)) is null ? "" : text(itemID + "Name") + " (" + text(itemType == "item" ? "Item" : "Scroll") + ")";

    /// <summary>The name that the table gives a scroll or an item. Its picture has the same name.</summary>
    public virtual string getInventoryItemKeyName(string itemType, string itemID) =>
        inventoryRow(itemType, itemID, nameof(getInventoryItemKeyName)).Text(itemType == "item" ? "itemName" : "scrollName");

    /// <summary>What a scroll teaches; empty for items.</summary>
    public virtual string getInventoryItemDesc(string itemType, string itemID) =>
        itemType == "item" || inventoryRow(itemType, itemID, nameof(getInventoryItemDesc)) is null ? "" : text(itemID + "Desc");

    public virtual Sprite getInventoryItemSprite(string itemType, string itemID) => spriteOf(getInventoryItemKeyName(itemType, itemID));

    public virtual int getInventoryItemCountNr(string itemType, string itemID, int itemLv) => countOf(i.d.db, itemType, itemID, itemLv);
    public virtual string getInventoryItemCount(string itemType, string itemID, int itemLv) => getNumberText(getInventoryItemCountNr(itemType, itemID, itemLv));

    /// <summary>How much money the player gets for one copy.</summary>
    public virtual int getInventoryItemSellPriceNr(string itemType, string itemIndex, int itemLv) => (int)new SaleTerms(i, itemType, itemIndex, itemLv).price;
    public virtual string getInventoryItemSellPrice(string itemType, string itemID, int itemLv) => getNumberText(getInventoryItemSellPriceNr(itemType, itemID, itemLv));

    /// <summary>The kinds and ids of the scrolls that need this item for an activation. The player's own scrolls are at the front.</summary>
    public IEnumerable<(string Type, string ID)> getScrollsThatNeed(string itemID)
    {
        var name = getInventoryItemKeyName("item", itemID);
        return from type in (string[])["scroll", "compoundScroll"]
               let table = i.d.db.At(NumberedIDs.Table(type))
               where table is not null
               from id in table.keys
               where table.Text(id, "part1") == name || table.Text(id, "part2") == name
               orderby countOf(i.d.db, type, id, 1) > 0 descending
               select (type, id);
    }

    private int itemNumber(XSONObject owner, string itemName) => idOfItem(owner, itemName) is { } id ? i.getNumberFromString(id) : 0;

    private string idOfItem(XSONObject owner, string itemName)
    {
        var items = owner.At("items");
        if (itemName is null) return null;
        if (idsByName.TryGetValue(itemName, out var known) && isNamed(items.At(known))) return known;
        for (var at = 0; at < items?.Count; at++)
            if (isNamed(items[at])) return idsByName[itemName] = items.keys[at];
        return null;

        bool isNamed(XSONObject item) => item.At("itemName")?.str == itemName;
    }

    private static int countOf(XSONObject owner, string type, string id, int lv) =>
        NumberedIDs.Section(type) is { } section ? owner.Int(section, id ?? "", type == "item" ? "count" : NumberedIDs.Count(lv)) : 0;

    private XSONObject inventoryRow(string itemType, string itemID, string asked)
    {
        var table = itemType == "item" ? "items" : NumberedIDs.Table(itemType);
        if (table is null) return null;
        var row = i.d.db.At(table, itemID);
        if (row is null) xDebug.LogError("unknown itemID " + asked + (itemType == "item" ? " itemid " + itemID : ""));
        return row;
    }
}
