using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the player has for his policies and his equipment. A press on a thing exchanges it.</summary>
public class CtlKingItemUI : KingPanel
{
    [Scene("itemList")] public List<CtlKingItem> itemTransList;
    [Scene] public SceneObject noKingItems;

    /// <summary>Sceptres first, then by material; within each from the plain to the best.</summary>
    public override void updateUI()
    {
        base.updateUI();
        var at = 0;
        for (var quality = 1; quality <= 5; quality++) show("sceptre", "sceptre" + i.qualityIntToStr(quality));
        foreach (var type in (ReadOnlySpan<string>)["policy", "equipment"])
        {
            var materials = i.d.db["gameSettings"][type + "Config"]["itemArray"].list;
            List<string> known = [.. materials.SelectMany(material => Names.Qualities.Select(quality => material.str + quality)), type == "policy" ? "pearl" : "obsidian"];
            // What the table does not know is still the player's.
            var unknown = i.d.db.At("playerInfo", "king", type + "Items")?.keys.Except(known).ToArray() ?? [];
            if (unknown.Length > 0) xDebug.LogError($"unknown {type} items {string.Join(' ', unknown)}");
            foreach (var key in known.Concat(unknown)) show(type + "Item", key);
        }
        noKingItems.Active = at == 0;
        for (; at < itemTransList.Count; at++) itemTransList[at].Object.Active = false;

        void show(string type, string key)
        {
            if (at < itemTransList.Count && i.getKingStock(type, key) > 0) itemTransList[at++].show(type, key);
        }
    }
}
