namespace Quorvel.Client;

/// <summary>Asks the player whether he wants to pay gems for something. If there is nothing to pay for, the question doesn't appear.</summary>
public partial class DataEngine
{
    public virtual void gemRequestFinishBuilding(string newMode, string buildingID, string msg) =>
        offerToEnd(newMode, "buildingID", buildingID, d.db.At("buildings", buildingID), msg);

    public virtual void gemRequestFinishStrategyUpgrading(string strategyID, string msg) =>
        offerToEnd("finishStrategyUpgrading", "strategyID", strategyID, d.db.At("strategies", strategyID), msg);

    public virtual void gemRequestFinishCivilizationUpgrading(string civilizationID, string msg) =>
        offerToEnd("finishCivilizationUpgrading", "civilizationID", civilizationID, d.db.At("civilizations", "civilization" + civilizationID), msg);

    public virtual void gemRequestFinishScrollUpgrading(string newMode, string msg)
    {
        gemUsageInfo = newGemUsage(newMode, msg);
        offerGemUsage(() => d.db["scrolls"].Flag("upgrading") ? calcTimeToGem(d.db.Long("scrolls", "harvestTime") - d.serverTime) : 0);
    }

    /// <summary>Offers to finish opening the chest at once.</summary>
    public virtual void gemRequestOpenChest(string newMode, int slotIndex, string msg)
    {
        gemUsageInfo = newGemUsage(newMode, msg);
        gemUsageInfo.SetField("slotIndex", slotIndex);
        offerGemUsage(() => getChestOpenPrice());
    }

    public virtual void gemRequestClearCampaignCD()
    {
        gemUsageInfo = newGemUsage("clearCampaignCD", lng.getText("GemRequestGeneral"));
        offerGemUsage(() => getAICampaignPausePrice());
    }

    /// <summary>Offers as much stamina as is missing.</summary>
    public virtual void gemRequestBuyStamina()
    {
        gemUsageInfo = newGemUsage("buyStamina", lng.getText("RefillConfirm"));
        gemUsageInfo.SetField("add", missingStamina);
        offerGemUsage(() => calcTimeToGem(60_000L * keepToRoom("add", missingStamina) * d.db.Int("gameSettings", "pvpControl", "staminaMinPrice")));
    }

    public virtual void gemRequestBuyResource(string newMode, string resType, int resCount, string msg)
    {
        gemUsageInfo = newGemUsage(newMode, msg);
        gemUsageInfo.Set(("resType", resType), ("resCount", resCount));
        offerGemUsage(() => calcResourceToGem(keepToRoom("resCount", resourceVacancy(resType)), resType));
    }

    /// <summary>Lowers the offered amount if the player doesn't have enough space for it, and returns the new amount.</summary>
    private int keepToRoom(string amount, int room)
    {
        if (gemUsageInfo.Int(amount) > room) gemUsageInfo.SetField(amount, Math.Max(0, room));
        return gemUsageInfo.Int(amount);
    }

    /// <summary>Offers to finish the upgrade of one of the king's items at once.</summary>
    /// <param name="attrType">"main" or "attach": the bonus that is being raised.</param>
    public virtual void gemRequestFinishAdvantageUpgrading(string newMode, string type, string advantageID, string attrType, string msg)
    {
        gemUsageInfo = newGemUsage(newMode, msg);
        gemUsageInfo.Set(("type", type), ("advantageID", advantageID), ("attrType", attrType));
        offerGemUsage(() => !isKingAtWork(type, advantageID, attrType) ? 0
            : calcTimeToGem(attrType == "main" ? getKingAdvantageItemMainAttrUpgradeCountdown(type) : getKingAdvantageItemAttachAttrUpgradeCountdown(type)));
    }

    public virtual void gemRequestRandomAdvantageAttr(string newMode, string type, string advantageID, string msg)
    {
        gemUsageInfo = newGemUsage(newMode, msg);
        gemUsageInfo.Set(("type", type), ("advantageID", advantageID));
        offerGemUsage(() => getKingAdvantageAttachAttrRandomPrice(type));
    }

    private void offerToEnd(string mode, string field, string id, XSONObject work, string msg)
    {
        gemUsageInfo = newGemUsage(mode, msg);
        gemUsageInfo.SetField(field, id);
        offerGemUsage(() => priceToEnd(work));
    }

    private static XSONObject newGemUsage(string mode, string msg) => XSONObject.obj.With(("mode", mode), ("promMsg", msg));

    /// <param name="price">Returns the current price, which may change while the player thinks.</param>
    private void offerGemUsage(Func<int> price)
    {
        gemUsageInfo.SetField("price", price());
        offeredPrice = (gemUsageInfo, price);
        if (gemUsageInfo.Int("price") == 0) return;
        ctlGemUsageUI.allowUpdate = true;
        gemUsageUI.Active = true;
    }
}
