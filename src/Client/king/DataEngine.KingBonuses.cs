namespace Quorvel.Client;

/// <summary>The bonuses of the king's items while they are in a slot, in percent.</summary>
public partial class DataEngine
{
    private static readonly string[] policyBonuses =
    [
        "moneyBuff", "materialBuff", "civResBuff", "trainTSBuff", "trainSpyTSBuff", "trainMoneyBuff", "trainSpyMaterialBuff", "evolveTimeBuff",
        "civBuildingTimeBuff", "militaryBuildingTimeBuff", "resourceBuildingTimeBuff", "alchemyTimeBuff", "spyMarchTimeBuff",
        "civBuildingResBuff", "militaryBuildingResBuff", "resourceBuildingResBuff",
    ];

    private static readonly string[] equipmentBonuses = [.. Names.Units.Select(unit => unit + "Atk"), .. Names.Units.Select(unit => unit + "HP")];

    public virtual string getKingAdvantageMainBuffTypeByID(string type, string advantageID) => string.IsNullOrEmpty(advantageID) ? "" : kingItem(type, advantageID).Text("fixedBuff");

    public virtual int getKingAdvantageMainBuffNumberByID(string type, string advantageID) =>
        string.IsNullOrEmpty(advantageID) ? 0 : getKingAdvantageMainBuffNumberByLv(type, getKingAdvantageMainAttrLv(type, advantageID));

    public virtual int getKingAdvantageMainBuffNumberByLv(string type, int lv) => kingLevel(type, lv).Int("effect");

    /// <summary>
    /// Adds up the bonuses of the items in the slots. The server's battles call this even for computer players, who have no king: all their bonuses are 0.
    /// </summary>
    public virtual XSONObject getKingAdvantageFullBuff(string type)
    {
        var total = XSONObject.obj;
        foreach (var bonus in type == "policy" ? policyBonuses : type == "equipment" ? equipmentBonuses : []) total.AddField(bonus, 0);
        for (var slot = 0; slot < king(type).At("slotData")?.Count; slot++)
        {
            var id = getSlotID(type, slot);
            if (allowDebug) xDebug.Log($" 王国优势 类型 {type} slot index {slot} advantageID {id}");
            if (getKingAdvantageMainBuffTypeByID(type, id) is not "" and var main)
            {
                var effect = getKingAdvantageMainBuffNumberByID(type, id);
                add(main, effect);
                if (allowDebug) xDebug.Log($" 王国优势 {slot} advantageID {id} mainBuffType {main} mainBuffEffect {effect}");
            }
            if (getKingAdvantageAttachAttrTypeByID(type, id) is not "" and var attached)
            {
                var effect = getKingAdvantageAttachAttrEffectByID(type, id);
                add(attached, effect);
                if (allowDebug) xDebug.Log($" 王国优势 attachBuffType {attached} attachBuffEffect {effect}");
            }
        }
        player?.SetField(type + "Buff", total);
        tellKingship();
        return total;

        void add(string bonus, int effect) => total.SetField(bonus, total.Int(bonus) + effect);
    }

    /// <summary>Tells the server that the king's bonuses have changed.</summary>
    public virtual void tellKingship() => sync?.setKingshipBuff();

    public virtual int getKingAdvantageAttachAttrPercentByID(string type, string advantageID) =>
        getKingAdvantageAttachAttrPercentByLv(type, getKingAdvantageAttachAttrLv(type, advantageID));

    /// <summary>The size of the second bonus in percent: a share of the main bonus, but at least 1.</summary>
    public virtual int getKingAdvantageAttachAttrEffectByID(string type, string advantageID)
    {
        var effect = getKingExtraEffect(type, advantageID, getKingAdvantageAttachAttrLv(type, advantageID));
        xDebug.Log($" 获取附加属性数值 type {type} advantageID {advantageID}  effect {getKingAdvantageAttachAttrPercentByID(type, advantageID)}"
            + $" mainAttrEffect {getKingAdvantageMainBuffNumberByID(type, advantageID)} finalEffect {effect}");
        return effect;
    }

    /// <summary>The size of the second bonus at the given level, in percent.</summary>
    internal int getKingExtraEffect(string type, string advantageID, int lv) =>
        Math.Max(1, Round.ToInt(getKingAdvantageMainBuffNumberByID(type, advantageID) * (getKingAdvantageAttachAttrPercentByLv(type, lv) / 100f)));

    public virtual int getKingAdvantageAttachAttrPercentByLv(string type, int lv) => kingConfig(type).Int("secondAttrLv", "lv" + lv, "effect");
}
