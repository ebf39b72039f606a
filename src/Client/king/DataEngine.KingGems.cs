namespace Quorvel.Client;

/// <summary>What gems can do for the king's items.</summary>
public partial class DataEngine
{
    /// <param name="attrType">"main" or "attach"; anything else gives false.</param>
    private bool isKingAtWork(string type, string advantageID, string attrType) => attrType switch
    {
        "main" => isKingAdvantageItemMainAttrUpgrading(type, advantageID),
        "attach" => isKingAdvantageItemAttachAttrUpgrading(type, advantageID),
        _ => false,
    };

    private void finishAdvantage() => king(prepared("type")).SetField(prepared("attrType") == "main" ? "upgradeUntil" : "attachUpgradeUntil", AtOnce);

    private void tellFinishedAdvantage()
    {
        sync.setKingData();
        refreshKing();
        notePrice("gemFinishAdvantage");
        analysisEvent("gemFinishAdvantage", "", prepared("advantageID"), prepared("attrType") == "main" ? 1 : 2);
    }

    /// <summary>Gives the player the scepters and materials that he lacks for an item's next level.</summary>
    private void giveKingMaterial()
    {
        var quality = prepared("quality");
        if (gemUsageInfo.HasField("sceptre")) player["king"]["sceptre" + quality].IncNumber(gemUsageInfo.Long("sceptre" + quality));
        foreach (var place in materialPlaces)
            if (prepared("item" + place + "ID") is not "" and var material)
                kingStock(prepared("type"))[material + quality].IncNumber(gemUsageInfo.Long(material + quality));
        sync.setKingData();
        u?.ctlKingAdvantageUpgradeUI?.needUpdate = true;
        xDebug.Log($"{gemUsageInfo.ToLogString()}");
    }
}
