using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Scrolls and items by kind and id.</summary>
public partial class UIEngine
{
    [Scene(Optional = true)] public SceneObject inventoryUI, inventoryActivateUI, inventoryOperateUI;

    /// <summary>"Archer: Aim (Scroll)"; nothing for an unknown one.</summary>
    public virtual string getInventoryItemName(string itemType, string itemID) =>
        inventoryRow(itemType, itemID, nameof(getInventoryItemName)) is null ? "" : text(itemID + "Name") + " (" + text(itemType == "item" ? "Item" : "Scroll") + ")";

    /// <summary>The name that its picture has, too.</summary>
    public virtual string getInventoryItemKeyName(string itemType, string itemID) =>
        inventoryRow(itemType, itemID, nameof(getInventoryItemKeyName)).Text(itemType == "item" ? "itemName" : "scrollName");

    public virtual Sprite getInventoryItemSprite(string itemType, string itemID) => spriteOf(getInventoryItemKeyName(itemType, itemID));

    private XSONObject inventoryRow(string itemType, string itemID, string asked)
    {
        var table = itemType switch { "scroll" => "Scrolls", "compoundScroll" or "recipe" => "CompoundScrolls", "item" => "items", _ => null };
        if (table is null) return null;
        var row = i.d.db.At(table, itemID);
        if (row is null) xDebug.LogError("unknown itemID " + asked + (itemType == "item" ? " itemid " + itemID : ""));
        return row;
    }
}
