namespace Quorvel.Client;

/// <summary>Uses the player's boosters and boxes. An item is used up before it gives anything, so that it can't be used twice.</summary>
public partial class DataEngine
{
    /// <summary>Uses up one copy of the item. Returns false if the player has none, or if the item is neither a booster nor a box.</summary>
    public virtual bool usePlayerItem(string itemID)
    {
        var (item, items) = (d.db.At("gameSettings", "itemControl", itemID), player["items"]);
        if (items.Int(itemID) < 1) return false;
        switch (item.Text("type"))
        {
            case "unitBuff":
                items[itemID].IncNumber(-1);
                d.db["buff"].SetField(itemID, Math.Max(d.db.Long("buff", itemID), d.serverTime) + item.Long("time") * 1000);
                // Battles are fought on the server, so it has to know about the booster at once.
                sync.setBuff();
                tellSoon();
                break;
            case "treasureBox":
                var rewards = item.Text("subType") == "kingship" ? getKingAdvantageItem(item.At("city")?.str ?? "star1", false, false) : getScrollItems();
                items[itemID].IncNumber(-1);
                boxRewards = rewards;
                claimRewardInXSONArray(rewards, false);
                u.showRewards("BOX");
                break;
            default:
                return false;
        }
        sync.setPlayerItems();
        syncLocalDB();
        return true;
    }
}
