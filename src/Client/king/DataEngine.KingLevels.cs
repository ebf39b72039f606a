namespace Quorvel.Client;

/// <summary>
/// The king's items are policies and equipment. Each item has a main bonus with 25 levels. Each level costs scepters and three kinds of
/// material, whose quality depends on the level. It also takes time, and the palace must have a high enough level. The player can raise only
/// one policy and one piece of equipment at a time.
/// </summary>
public partial class DataEngine
{
    private const int HighestKingLevel = 25;

    private static readonly string[] materialPlaces = ["1", "2", "3"];

    private XSONObject kingLevel(string type, int lv) => kingConfig(type).At("mainAttrLv", "lv" + lv);
    private XSONObject kingNextLevel(string type, string id) => kingLevel(type, getKingAdvantageMainAttrNextLv(type, id));
    private XSONObject kingItem(string type, string id) => kingConfig(type).At(type == "policy" ? "policies" : "equipments", id);

    /// <summary>The player's materials for policies or equipment.</summary>
    private XSONObject kingStock(string type) => player.At("king", type == "policy" ? "policyItems" : type == "equipment" ? "equipmentItems" : type + "Items");

    /// <summary>Offers to sell the player the scepters and materials that he lacks for the next level. He pays with gems.</summary>
    public virtual void gemRequestKingAdvantageMainAttrBuy(string type, string id)
    {
        gemUsageInfo = getKingAdvantageMainAttrUpgradeGemInfo(type, id);
        var price = gemUsageInfo.Int("price");
        offerGemUsage(() => price);
    }

    public virtual XSONObject getKingAdvantageMainAttrUpgradeGemInfo(string type, string id)
    {
        var (usage, quality) = (newGemUsage("buyKingMainAttrItems", lng.getText("GemRequestBuyItem")), getKingAdvantageMainAttrNextQuality(type, id));
        usage.Set(("type", type), ("id", id), ("quality", quality));
        var (prices, price) = (d.db.At("gameSettings", "shopControl", "gemAddon"), 0);

        var missing = getKingAdvantageMainAttrNeedSceptreNumber(type, id) - player.Long("king", "sceptre" + quality);
        if (missing > 0)
        {
            usage.Set(("sceptre", 1), ("sceptre" + quality, missing));
            price = costs("sceptre", missing);
        }
        foreach (var place in materialPlaces)
        {
            var material = getKingAdvantageMainAttrNeedItemID(type, id, place);
            missing = getKingAdvantageMainAttrNeedItemNumber(type, id, place) - kingStock(type).Long(material + quality);
            if (missing <= 0) continue;
            usage.Set(("item" + place + "ID", material), (material + quality, missing));
            price += costs("kingItem", missing);
        }
        usage.SetField("price", price);
        return usage;

        // The prices in the tables are in hundredths of a gem.
        int costs(string thing, long count) => Math.Max(1, Round.ToInt(prices.Int(thing + quality) / 100f * count));
    }

    public virtual bool upgradeKingAdvantageMainAttrCheck(string type, string id)
    {
        if (string.IsNullOrEmpty(id)) return false;
        if (getKingAdvantageMainAttrLv(type, id) >= HighestKingLevel)
        {
            xDebug.LogError("已经到达最高级别，无法升级 " + id);
            return false;
        }
        var (palace, sceptres, free) = (checkKingAdvantageMainAttrPalace(type, id), checkKingAdvantageMainAttrSceptre(type, id), isKingAdvantageAllowUpgrade(type));
        var materials = Array.ConvertAll(materialPlaces, place => checkKingAdvantageMainAttrItem(type, id, place));
        xDebug.Log($"升级王国优势 类型 {type} id {id} palaceCheck {palace} sceptreCheck {sceptres} item1Check {materials[0]} item2Check {materials[1]} item3Check {materials[2]} upgradingCheck {free}");
        return palace && sceptres && !materials.Contains(false) && free;
    }

    /// <summary>Whether the item can be raised now: its main bonus or, if that has reached the highest level, its second one.</summary>
    internal bool canRaiseKingItem(string type, string id) => getKingAdvantageMainAttrLv(type, id) < HighestKingLevel
        ? upgradeKingAdvantageMainAttrCheck(type, id)
        : isKingAdvantageAttachAttrInited(type, id) && canUpgradeKingExtra(type, id);

    public virtual void upgradeKingAdvantageMainAttr(string type, string id)
    {
        if (!upgradeKingAdvantageMainAttrCheck(type, id)) return;
        var (quality, time) = (getKingAdvantageMainAttrNextQuality(type, id), getKingAdvantageMainAttrUpgradeTime(type, id));
        player["king"]["sceptre" + quality].IncNumber(-getKingAdvantageMainAttrNeedSceptreNumber(type, id));
        foreach (var place in materialPlaces)
            kingStock(type)[getKingAdvantageMainAttrNeedItemID(type, id, place) + quality].IncNumber(-getKingAdvantageMainAttrNeedItemNumber(type, id, place));
        king(type).Set(("upgrading", true), ("upgradeUntil", d.serverTime + time * 1000L), ("harvestID", id), ("harvestLv", getKingAdvantageMainAttrLv(type, id) + 1));
        keepKing();
    }

    /// <summary>Finishes the level of the item that is being raised, if its time is over.</summary>
    public virtual void checkKingAdvantageMainAttrUpgradeProcess(string type)
    {
        var own = king(type);
        if (!own.Flag("upgrading") || d.serverTime < own.Long("upgradeUntil")) return;
        own.At(own.Text("harvestID"))?["mainLv"].IncNumber(1);
        own.Set(("upgrading", false), ("upgradeUntil", 1), ("harvestID", ""), ("harvestLv", 1));
        refreshKing();
        bm.updateKingBuff();
        keepKing();
    }

    public virtual int getKingAdvantageMainAttrUpgradeTime(string type, string id) => kingNextLevel(type, id).Int("time");

    /// <summary>The level of an item's main bonus. If the item is missing from the player's record, it is added there with level 1.</summary>
    public virtual int getKingAdvantageMainAttrLv(string type, string id)
    {
        if (string.IsNullOrEmpty(id)) return 1;
        if (king(type).At(id) is { } item) return item.Int("mainLv");
        xDebug.LogError($" 出现了 无法言说的错误。 key 值丢失 {type} id {id} 重置数据");
        king(type)?.SetField(id, XSONObject.obj.With(("mainLv", 1), ("attachLv", 1), ("attachBuffType", "")));
        return 1;
    }

    public virtual int getKingAdvantageMainAttrNextLv(string type, string id) => Math.Min(HighestKingLevel, getKingAdvantageMainAttrLv(type, id) + 1);

    public virtual string kingAdvantageMainAttrLvToQuality(string type, int lv) => kingLevel(type, lv).Text("quality");
    public virtual string getKingAdvantageMainAttrNextQuality(string type, string id) => kingNextLevel(type, id).Text("quality");
    public virtual string getKingAdvantageMainAttrQuality(string type, string id) => kingAdvantageMainAttrLvToQuality(type, getKingAdvantageMainAttrLv(type, id));

    public virtual int getKingAdvantageMainAttrUpgradePalace(string type, string id) => kingNextLevel(type, id).Int("unlockPalace");
    public virtual bool checkKingAdvantageMainAttrPalace(string type, string id) => d.db.Int("buildings", "palaceLv") >= getKingAdvantageMainAttrUpgradePalace(type, id);

    public virtual int getKingAdvantageMainAttrNeedSceptreNumber(string type, string id) => kingNextLevel(type, id).Int("needSceptreNumber");
    public virtual bool checkKingAdvantageMainAttrSceptre(string type, string id) =>
        player.Long("king", "sceptre" + getKingAdvantageMainAttrNextQuality(type, id)) >= getKingAdvantageMainAttrNeedSceptreNumber(type, id);

    /// <param name="itemIndex">"1", "2" or "3".</param>
    public virtual string getKingAdvantageMainAttrNeedItemID(string type, string advantageID, string itemIndex) => kingItem(type, advantageID).Text("itemType" + itemIndex);

    public virtual int getKingAdvantageMainAttrNeedItemNumber(string type, string advantageID, string itemIndex) => kingNextLevel(type, advantageID).Int("needItemNumber");

    public virtual bool checkKingAdvantageMainAttrItem(string type, string advantageID, string itemIndex) =>
        kingStock(type).Long(getKingAdvantageMainAttrNeedItemID(type, advantageID, itemIndex) + getKingAdvantageMainAttrNextQuality(type, advantageID))
            >= getKingAdvantageMainAttrNeedItemNumber(type, advantageID, itemIndex);

    public virtual bool isKingAdvantageItemMainAttrUpgrading(string type, string advantageID) => !checkKingAdvantageMainAttrUpgrading(type) && king(type).Text("harvestID") == advantageID;
    public virtual long getKingAdvantageItemMainAttrUpgradeCountdown(string type) => king(type).Long("upgradeUntil") - d.serverTime;

    /// <summary>Whether no item of this kind is being raised.</summary>
    public virtual bool isKingAdvantageAllowUpgrade(string type) => checkKingAdvantageMainAttrUpgrading(type) && checkKingAdvantageAttachAttrUpgrading(type);

    /// <summary>Whether no item of this kind is being raised to the next level of its main bonus.</summary>
    public virtual bool checkKingAdvantageMainAttrUpgrading(string type) => !king(type).Flag("upgrading");

    /// <summary>Called once a second. Finishes the levels whose time is over, and announces them.</summary>
    private void finishKingUpgrades()
    {
        foreach (var type in kingKinds)
        {
            var id = king(type).Text("harvestID");
            checkKingAdvantageMainAttrUpgradeProcess(type);
            if (id != "" && king(type).Text("harvestID") == "") u.tellRaised("KingItemRaised", id, getKingAdvantageMainAttrLv(type, id));
        }
        foreach (var type in kingKinds)
        {
            var id = king(type).Text("attachHarvestID");
            checkKingAdvantageAttachAttrUpgradeProcess(type);
            if (id == "" || king(type).Text("attachHarvestID") != "") continue;
            bm.updateKingBuff();
            u.tellRaised("KingExtraRaised", id, getKingAdvantageAttachAttrLv(type, id));
        }
    }

    /// <summary>Saves the king's record and soon sends it to the server, which uses it in battles.</summary>
    private void keepKing()
    {
        sync.setKingData();
        syncLocalDB();
        tellSoon();
    }

    private void refreshKing() => u?.ctlKingAdvantageUI2?.needUpdate = true;
}
