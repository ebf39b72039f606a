namespace Quorvel.Client;

/// <summary>What the player does with boosters and boxes. The item is used up first, and saved together with what it brings.</summary>
public partial class DataEngine
{
    /// <summary>False, and nothing is used up, when the player has none of it, or when it is for something else.</summary>
    public virtual bool usePlayerItem(string itemID)
    {
        var (item, items) = (d.db.At("gameSettings", "itemControl", itemID), player["items"]);
        if (items.Int(itemID) < 1) return false;
        switch (item.Text("type"))
        {
            case "unitBuff":
                items[itemID].IncNumber(-1);
                d.db["buff"].SetField(itemID, Math.Max(d.db.Long("buff", itemID), d.serverTime) + item.Long("time") * 1000);
                // The next battle is fought with what the server knows.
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
