namespace Quorvel.Client;

/// <summary>
/// Each of the king's items can have a second bonus. The player pays gems to have it chosen at random. Its size is a share of the main bonus, and
/// each of its levels from 1 to 5 makes that share larger.
/// </summary>
public partial class DataEngine
{
    private const int HighestExtraLevel = 5;

    private XSONObject extraLevel(string type, string id) => kingConfig(type).At("secondAttrLv", "lv" + getKingAdvantageAttachAttrNextLv(type, id));

    public virtual int getKingAdvantageAttachAttrRandomPrice(string type) => kingConfig(type).Int("randomBuffPrice");

    /// <summary>Chooses a new second bonus at random, which may be the same as the old one. The caller charges the gems.</summary>
    public virtual void randomKingAdvantageAttachAttr(string type, string advantageID)
    {
        var bonuses = kingConfig(type)["buffTypes"];
        var drawn = bonuses[random.Next(0, bonuses.Count)].str;
        if (!checkKingAdvantageRandomBuffMinLv(type, advantageID) || player.Long("gem") < getKingAdvantageAttachAttrRandomPrice(type)) return;
        king(type)[advantageID].SetField("attachBuffType", drawn);
        refreshKing();
        bm.updateKingBuff();
        keepKing();
    }

    public virtual int getKingAdvantageRandomBuffMinLv(string type) => kingConfig(type).Int("attachBuffMinLv");
    public virtual bool checkKingAdvantageRandomBuffMinLv(string type, string advantageID) => getKingAdvantageMainAttrLv(type, advantageID) >= getKingAdvantageRandomBuffMinLv(type);

    public virtual string getKingAdvantageAttachAttrType(string type, string advantageID) => king(type).Text(advantageID, "attachBuffType");
    public virtual string getKingAdvantageAttachAttrTypeByID(string type, string advantageID) => string.IsNullOrEmpty(advantageID) ? "" : getKingAdvantageAttachAttrType(type, advantageID);
    public virtual bool isKingAdvantageAttachAttrInited(string type, string advantageID) => getKingAdvantageAttachAttrType(type, advantageID) != "";
    public virtual bool isKingAdvantageAttachAttrValid(string type, string advantageID) => getKingAdvantageAttachAttrTypeByID(type, advantageID) != "";

    public virtual int getKingAdvantageAttachAttrLv(string type, string advantageID) => king(type).Int(advantageID, "attachLv");
    public virtual int getKingAdvantageAttachAttrNextLv(string type, string advantageID) => Math.Min(HighestExtraLevel, getKingAdvantageAttachAttrLv(type, advantageID) + 1);

    public virtual string getKingAdvantageAttachAttrUpgradeItemID(string type, string advantageID) => extraLevel(type, advantageID).Text("itemType");
    public virtual int getKingAdvantageAttachAttrUpgradeItemNumber(string type, string advantageID) => extraLevel(type, advantageID).Int("needNumber");
    public virtual int getKingAdvantageAttachAttrUpgradeTime(string type, string advantageID) => extraLevel(type, advantageID).Int("time");
    public virtual bool checkKingAdvantageAttachAttrUpgradeItem(string type, string advantageID) =>
        kingStock(type).Long(getKingAdvantageAttachAttrUpgradeItemID(type, advantageID)) >= getKingAdvantageAttachAttrUpgradeItemNumber(type, advantageID);

    public virtual bool isKingAdvantageItemAttachAttrUpgrading(string type, string advantageID) =>
        !checkKingAdvantageAttachAttrUpgrading(type) && king(type).Text("attachHarvestID") == advantageID;

    /// <summary>False while the second bonus of an item of this kind is being raised to its next level.</summary>
    public virtual bool checkKingAdvantageAttachAttrUpgrading(string type) => !king(type).Flag("attachUpgrading");

    public virtual long getKingAdvantageItemAttachAttrUpgradeCountdown(string type) => king(type).Long("attachUpgradeUntil") - d.serverTime;

    /// <summary>Starts to raise the second bonus to its next level. This is possible even before a bonus has been chosen.</summary>
    public virtual void upgradeKingAdvantageAttachAttr(string type, string advantageID)
    {
        if (!canUpgradeKingExtra(type, advantageID)) return;
        var time = getKingAdvantageAttachAttrUpgradeTime(type, advantageID);
        kingStock(type)[getKingAdvantageAttachAttrUpgradeItemID(type, advantageID)].IncNumber(-getKingAdvantageAttachAttrUpgradeItemNumber(type, advantageID));
        king(type).Set(("attachUpgrading", true), ("attachUpgradeUntil", d.serverTime + time * 1000L),
            ("attachHarvestID", advantageID), ("attachHarvestLv", getKingAdvantageAttachAttrLv(type, advantageID) + 1));
        keepKing();
    }

    internal bool canUpgradeKingExtra(string type, string advantageID) =>
        getKingAdvantageAttachAttrLv(type, advantageID) < HighestExtraLevel && checkKingAdvantageRandomBuffMinLv(type, advantageID)
        && checkKingAdvantageAttachAttrUpgradeItem(type, advantageID) && isKingAdvantageAllowUpgrade(type);

    /// <summary>Raises the second bonus to its next level if the time that this takes is over.</summary>
    public virtual void checkKingAdvantageAttachAttrUpgradeProcess(string type)
    {
        var own = king(type);
        if (!own.Flag("attachUpgrading") || d.serverTime < own.Long("attachUpgradeUntil")) return;
        own.At(own.Text("attachHarvestID"))?["attachLv"].IncNumber(1);
        own.Set(("attachUpgrading", false), ("attachUpgradeUntil", 1), ("attachHarvestID", ""), ("attachHarvestLv", 1));
        refreshKing();
        keepKing();
    }
}
