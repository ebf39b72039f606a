using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's scepters, and his materials for policies and equipment. All but pearls and obsidian can be exchanged with a press.</summary>
public class CtlKingItemUI : KingPanel
{
    [Scene] public SceneObject itemList, noKingItems;

    /// <summary>The cells that have been made so far. They are reused.</summary>
    public List<CtlKingItem> itemTransList = [];

    /// <summary>Scepters come first, then one material after the other. Each is listed from its lowest quality to its highest.</summary>
    public override void updateUI()
    {
        base.updateUI();
        var held = new List<(string Type, string Key)>();
        for (var quality = 1; quality <= 5; quality++) list("sceptre", "sceptre" + i.qualityIntToStr(quality));
        foreach (var type in (ReadOnlySpan<string>)["policy", "equipment"])
        {
            var materials = i.d.db["gameSettings"][type + "Config"]["itemArray"].list;
            List<string> known = [.. materials.SelectMany(material => Names.Qualities.Select(quality => material.str + quality)), type == "policy" ? "pearl" : "obsidian"];
            // Materials that the table doesn't know still belong to the player, so they are shown, too.
            var unknown = i.d.db.At("playerInfo", "king", type + "Items")?.keys.Except(known).ToArray() ?? [];
            if (unknown.Length > 0) xDebug.LogError($"unknown {type} items {string.Join(' ', unknown)}");
            foreach (var key in known.Concat(unknown)) list(type + "Item", key);
        }
        noKingItems.Active = held.Count == 0;
        itemTransList.Show(itemList, "KingThing", held.Count, (cell, at) => cell.show(held[at].Type, held[at].Key));

        void list(string type, string key)
        {
            if (i.getKingStock(type, key) > 0) held.Add((type, key));
        }
    }
}
