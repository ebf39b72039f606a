/*
 * Answers what the popup asks about the building whose id is in activeBuildingID: what it makes
 * and holds, whether a boost runs, and what its next level requires. Each answer starts from the
 * building's record, which is looked up again on each call, so a change to the record shows at the
 * next call. Figures of the present level come from the settings table through levelOf,
 * requirements from UpgradeTerms for the level after it.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the open popup shows about its building. All these methods can be called even when no popup is open.</summary>
public partial class UIEngine
{
    /// <summary>
    /// The resource that a building type makes. The same name finds the player's record of that
    /// resource, where boostedUntil reads the end of a boost.
    /// </summary>
    private static readonly Dictionary<string, string> produced = new()
    {
        ["Factory"] = "material", ["Bank"] = "money", ["Palace"] = "timeSand", ["EvolutionLab"] = "civilizationRes",
    };

    /// <summary>
    /// The field in a level's row that says how much a building type holds. A type without an entry
    /// shows 0.
    /// </summary>
    private static readonly Dictionary<string, string> stored = new()
    {
        ["Treasury"] = "maxMoney", ["Warehouse"] = "maxMaterial", ["Palace"] = "maxTimeSand",
        ["EvolutionLab"] = "maxCivRes", ["Camp"] = "maxPopulation", ["BlackSuite"] = "maxSpies",
    };

    /// <summary>
    /// Null while activeBuildingID is empty or has no record.
    /// </summary>
    private XSONObject active => building(activeBuildingID);
    private UpgradeTerms terms => new(i, active.Text("type"), active.Int("lv") + 1);

    /// <summary>
    /// The type is checked first because boost falls back to the material bonus for types that make
    /// nothing. The cast drops fractions: a boost of 1 doubles the hourly amount, one of 0.5 adds
    /// nothing.
    /// </summary>
    public virtual string getActiveBuildingProduction() =>
        perHourText(produced.ContainsKey(active.Text("type")) ? perHour(active) * (1 + (int)boost) : 0);

    public virtual float getActiveBuildingProductionProcess() => produced.ContainsKey(active.Text("type")) ? ofTop("auto") : 0;

    public virtual string getActiveBuildingStorage() => getNumberText(stored.TryGetValue(active.Text("type"), out var field) ? levelOf(active).Long(field) : 0);

    public virtual float getActiveBuildingStorageProcess() => stored.TryGetValue(active.Text("type"), out var field) ? ofTop(field) : 0;

    public virtual bool getActiveBuildingBoostStatus() => boostedUntil() is > 0 and var until && until >= i.d.serverTime;

    public virtual string getActiveBuildingBoostLeft()
    {
        var left = boostedUntil() - i.d.serverTime;
        // The parts aren't padded, and hours don't turn into days: 30 hours, 2 minutes and 5
        // seconds read 30:2:5.
        return left <= 0 ? text("NotBoosting") : $"{text("Boost100")} {left / Hour}:{left % Hour / Minute}:{left % Minute / Second}";
    }

    public virtual string getActiveBuildingType() => active.Text("type");

    public virtual Sprite getActiveBarrackUnitIcon() => getSprite(barrackUnit() is { Length: > 0 } unit ? unit : SpriteLibrary.None);

    public virtual string getActiveBarrackUnitStar() => barrackUnit() is { Length: > 0 } unit ? terms.stars + text("Star") + " " + text(unit) : "";

    /// <summary>The soldiers' progress toward the stars that the next level requires; empty if they already have enough stars.</summary>
    internal string getActiveBarrackWayToStar() =>
        !getActiveBarrackUnitStarCheck() && getWayToStar(i.d.db.Text("Units", terms.soldiers, "unitType"), terms.stars) is var (power, needed) ? $"{power}/{needed}" : "";

    public virtual bool getActiveBarrackUnitStarCheck() => active.Text("type") == "Barrack" && terms.hasStars;

    /// <summary>
    /// Without the null check, the answer for no building would depend on terms that belong to
    /// none.
    /// </summary>
    public virtual bool isActiveBuildingMaxLv() => active is not null && !terms.exists;
    public virtual bool isActiveBuildingUpgrading() => active.Flag("upgrading");

    public long getActiveBuildingUpgradePrice() => terms.price;
    public virtual string getActiveBuildingUpgradeMaterial() => getNumberText(terms.price);
    public virtual bool getActiveBuildingUpgradeMaterialCheck() => terms.canPay;

    public virtual string getActiveBuildingUpgradePrestige() => text("PlayerLv") + " " + terms.playerLv;
    public virtual bool getActiveBuildingUpgradePrestigeCheck() => getCurrentLvNumber() >= terms.playerLv;

    public virtual Sprite getActiveBuildingUpgradePalaceIcon() => getBuildingSprite("Palace", terms.palaceLv);
    public virtual string getActiveBuildingUpgradePalace() => getBuildingNameByType("Palace") + " Lv. " + terms.palaceLv;
    public virtual bool getActiveBuildingUpgradePalaceCheck() => terms.hasPalace;

    /// <summary>The civilization that the next level requires; "0" if it requires none.</summary>
    public virtual string getActiveBuildingUpgradeCiv() =>
        terms.civilization is not 0 and var civilization ? text("Civilization") + " " + getCivilizationNameByID(civilization.ToString()) : "0";

    public virtual bool getActiveBuildingUpgradeCivCheck() => terms.hasCivilization;

    /// <summary>What a boost adds while it lasts, as a multiple of the usual amount.</summary>
    private float boost => active.Text("type") switch
    {
        "Palace" => i.bm.getTimesandDoubleBuff(),
        "EvolutionLab" => i.bm.getCivResDoubleBuff(),
        "Bank" => i.bm.getMoneyDoubleBuff(),
        _ => i.bm.getMaterialDoubleBuff(),
    };

    /// <summary>
    /// The end of a boost is kept per resource, not per building, so all banks share one. A type
    /// that makes nothing gives 0, which counts as not boosted.
    /// </summary>
    private long boostedUntil() => produced.TryGetValue(active.Text("type"), out var resource) ? i.d.db.Long("playerInfo", resource, "doubleUntil") : 0;

    /// <summary>
    /// Taken from the terms, so these are the soldiers of the next level, not of the present one.
    /// </summary>
    private string barrackUnit() => active.Text("type") == "Barrack" ? terms.soldiers : "";

    /// <summary>A value of the building's present level, divided by the value for the highest level.</summary>
    private float ofTop(string field)
    {
        var levels = i.d.db.At("Buildings", active.Text("type"));
        // The number of entries names the highest level, so levels must be numbered without gaps:
        // 20 entries lead to "lv20". For the Palace one entry is left out, so 11 lead to "lv10".
        var top = active.Text("type") == "Palace" ? levels?.Count - 1 : levels?.Count;
        // A highest value of 0 gives 0 instead of a division by zero.
        return share(levelOf(active).Int(field), levels.Int("lv" + top, field));
    }
}
