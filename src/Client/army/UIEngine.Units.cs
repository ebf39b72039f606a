using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's soldiers in texts and pictures.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject barrackTrainUI;
    [Scene("barrackTrainUI/trainUI")] public SceneObject trainUI;

    public virtual bool isUnitTypeUnlocked(string unitType) => getUnitPhaseByType(unitType) != 0;
    public virtual int getUnitPhaseByType(string unitType) => i.d.db.Int("units", unitType, "unitPhase");

    public virtual Sprite getCurrentUnitImageByType(string unitType) => getUnitImageByTypePhase(unitType, getUnitPhaseByType(unitType));

    /// <summary>The picture of a type's soldiers in the given phase. If the type has no such phase, it's the picture of the first phase.</summary>
    public virtual Sprite getUnitImageByTypePhase(string unitType, int unitPhase) =>
        getSprite(soldier(unitType, unitPhase) ?? soldier(unitType, 1) ?? SpriteLibrary.None);

    public virtual string getCurrentUnitNameByType(string unitType) => getUnitNameByTypePhase(unitType, getUnitPhaseByType(unitType));

    public virtual string getUnitNameByTypePhase(string unitType, int unitPhase) =>
        soldier(unitType, unitPhase) ?? (unitType == "heavyInfantry" ? "Swordsman" : Names.Units.Contains(unitType) ? "" : null);

    public virtual string getCurrentUnitShowNameByType(string unitType) => getUnitShowNameByTypePhase(unitType, getUnitPhaseByType(unitType));
    public virtual string getUnitShowNameByTypePhase(string unitType, int unitPhase) => text(unitType + Math.Max(1, unitPhase));
    public virtual string getUnitShowNameByName(string unitName) => text(unitName);

    public virtual string getUnitTypeByUnitName(string unitName)
    {
        if (unitName == "null") return "";
        unitName = unitName.Replace(" ", "");
        foreach (var type in Names.Units)
            if (Names.PhasesOf(type).Contains(unitName)) return type;
        xDebug.LogError("错误兵种类型 @getUnitTypeByUnitName " + unitName);
        return "";
    }

    public virtual string getUnitItemAtkBuff(string unitType) => "+ " + i.getUnitItemAtkBuff(unitType) + "%";
    public virtual string getUnitItemHealthBuff(string unitType) => "+ " + i.getUnitItemHealthBuff(unitType) + "%";
    public virtual string getUnitItemAtkBuffCountdown(string unitType) => getCountdownText(i.getUnitItemAtkBuffCountdown(unitType));
    public virtual string getUnitItemHealthBuffCountdown(string unitType) => getCountdownText(i.getUnitItemHealthBuffCountdown(unitType));

    /// <summary>The text that says which level of the barracks unlocks a type.</summary>
    public virtual string getUnlockNotice(string unitType) => text("UnlockBarrackNotice").Replace("[1]", unlockingLevel(unitType));

    public virtual string getUnitTypeShowName(string unitType) => text(unitType);
    public virtual int getUnitTypeStar(string unitType) => i.d.db.Int("units", unitType, "star");

    /// <summary>How many stars are shown for a type: none before it is unlocked.</summary>
    internal int getShownStars(string unitType) => isUnitTypeUnlocked(unitType) ? getUnitTypeStar(unitType) : 0;

    /// <summary>The type, and what its soldiers are called now.</summary>
    internal string getUnitTitle(string unitType) => getUnitTypeShowName(unitType) + " - " + getCurrentUnitShowNameByType(unitType);

    /// <summary>The type, and what its soldiers are called in their first phase.</summary>
    internal string getFirstUnitTitle(string unitType) => getUnitTypeShowName(unitType) + " - " + getUnitShowNameByTypePhase(unitType, 1);

    public virtual string getUnitOwnedByType(string unitType) => getNumberText(i.getUnitOwnedByType(unitType));
    public virtual string getCurrentUnitPopulationByType(string unitType) => getNumberText(i.getCurrentUnitPopulationByType(unitType));
    public virtual string getCurrentUnitPriceByType(string unitType) => getNumberText(i.getCurrentUnitPriceByType(unitType));
    public virtual string getCurrentUnitTimeSandByType(string unitType) => getNumberText(i.getCurrentUnitTimeSandByType(unitType));

    public virtual string getUnitAttribute(string unitType, string attrName)
    {
        var value = i.getUnitAttribute(unitType, attrName);
        return value == 0 ? "" : getNumberText(value) + getUnitBuff(unitType, attrName, value);
    }

    /// <summary>What conquered cities and the king's equipment add to an attribute of the soldiers, such as their attack; "" if they add nothing.</summary>
    public virtual string getUnitBuff(string unitType, string attrName, int baseValue)
    {
        var bonus = gain(i.bm.unitBuff(unitType).Int(attrName));
        if (attrName is "atk" or "health") bonus += gain(i.bm.kingEquipmentBuff.Int(unitType + (attrName == "atk" ? "Atk" : "HP")));
        return bonus < 1 ? "" : getRedText("+" + getNumberText(bonus));

        int gain(int percent) => percent < 1 ? 0 : Round.ToInt(baseValue * (percent / 100f));
    }

    [Obsolete("Always returns the same value: kept as part of the public interface.")] public virtual string getUnitKingBuff(string unitType, string attrName, int baseValue) => "";

    public virtual string getCurrentPopulationDesc() => getNumberText(i.getCurrentPopulation()) + "/" + getNumberText(i.getMaxPopulation());
    public virtual float getCurrentPopulationPercent() => i.getCurrentPopulationPercent();

    /// <summary>The text for an order that is too expensive. It says how many of the soldiers can be paid for.</summary>
    internal string getEnoughText(long enough) => enough > 0 ? text("TrainEnough").Replace("[1]", getNumberText(enough)) : text("TrainTooDear");

    /// <summary>How many of the ordered soldiers can be paid for if the whole order is too expensive.</summary>
    /// <param name="cost">What the whole order costs in the resource and in time sand.</param>
    /// <param name="payer">The brotherhood's record if its funds pay; null if the player pays.</param>
    internal long getEnough(long ordered, string resource, XSONObject cost, XSONObject payer = null)
    {
        return Math.Min(payable(resource, "totalResourceCost"), payable("timeSand", "totalTimeSandCost"));

        long payable(string of, string total) => ordered * Math.Max(0, payer?.Long(of) ?? i.held(of)) / Math.Max(1, cost.Long(total));
    }

    private string unlockingLevel(string unitType)
    {
        for (var level = 1; i.d.db.At("Buildings", "Barrack", "lv" + level) is { } row; level++)
            if (i.d.db.Text("Units", row.Text("unlockUnit"), "unitType") == unitType) return level.ToString();
        return unitType switch { "lightInfantry" => "2", "heavyInfantry" => "1", "cavalry" => "3", "longRange" => "4", "airForce" => "19", "navy" => "5", _ => "" };
    }

    private static string soldier(string unitType, int phase)
    {
        var soldiers = Names.PhasesOf(unitType);
        return phase >= 1 && phase <= soldiers.Length ? soldiers[phase - 1] : null;
    }
}
