namespace Quorvel.Client;

/// <summary>What themes to come will answer. Until then nothing is gained and nothing forbidden.</summary>
public partial class DataEngine
{
    public virtual void checkKingAdvantageMainAttrUpgradeProcess(string kind) { }
    public virtual void checkKingAdvantageAttachAttrUpgradeProcess(string kind) { }
    public virtual void checkChestOpenProcess() { }
    public virtual void addChest(string chestType) { }
    public virtual void incBroCoin(int inc) { }
    public virtual int decBroWarChance() => 0;
    public virtual bool isBrotherhoodInWar() => d.db.Int("brotherhood", "warStatus") == 2;
    public virtual XSONObject getKingAdvantageItem(string cityLv, bool isTreasureBox, bool isVIPTreasureBox) => XSONObject.arr;
    public virtual XSONObject getKingAdvantageFullBuff(string type) => XSONObject.obj;
    public virtual string getKingAdvantageMainBuffTypeByID(string type, string advantageID) => "";
    public virtual int getKingAdvantageMainBuffNumberByID(string type, string advantageID) => 0;
    public virtual string getKingAdvantageAttachAttrTypeByID(string type, string advantageID) => "";
    public virtual int getKingAdvantageAttachAttrPercentByID(string type, string advantageID) => 0;
    public virtual int getKingAdvantageAttachAttrEffectByID(string type, string advantageID) => 0;
    public virtual void getRandomRewards(string source) { }
    public virtual void broMemberSearchBattle() { }
    public virtual void getBroMemberMatch(string id) => u.waiting = false;
    public virtual void getRTSInitData() { }
}
