/*
 * Answers questions about the brotherhood's soldiers and the places they take up in the barracks.
 * Some methods expect a type, a key of "units", and others the name of a single unit, a key of
 * "Units"; broPhaseReached links the two through the unit's type and phase. The methods only read
 * the record, except updateBroCurrentPopulation, which also stores its count.
 */
namespace Quorvel.Client;

/// <summary>The brotherhood's soldiers, with the same operations as for the player's own. For an unknown type, all values are 0.</summary>
public partial class DataEngine
{
    /// <summary>
    /// A missing type is logged and counts as phase 0, which getBroCurrentUnitPopulationByType then
    /// passes on.
    /// </summary>
    public virtual int getBroCurrentUnitPhaseByType(string unitType)
    {
        if (brotherhood.At("units", unitType) is { } soldiers) return soldiers.Int("unitPhase");
        xDebug.LogError("bro unit data " + brotherhood.At("units")?.ToLogString());
        xDebug.LogError("unknown unitType  getBroCurrentUnitPhaseByType " + unitType);
        return 0;
    }

    /// <summary>
    /// The places per soldier depend on the phase, so when a type reaches a new phase, the soldiers
    /// already owned may take up a different number.
    /// </summary>
    public virtual int getBroCurrentUnitPopulationByType(string unitType) => getUnitPopulationByTypePhase(unitType, getBroCurrentUnitPhaseByType(unitType));
    public virtual int getBroUnitOwnedByType(string unitType) => broSoldierValue(unitType, "own", "unknown unitType getBroUnitOwnedByType");
    public virtual int getBroUnitAttribute(string unitType, string attrName) => broSoldierValue(unitType, attrName, "unknown unitType getBroUnitAttribute");
    public virtual int getBroCurrentUnitPriceByType(string unitType) => brotherhood.Int("units", unitType, "price");
    public virtual int getBroCurrentUnitTimeSandByType(string unitType) => brotherhood.Int("units", unitType, "trainTime");

    /// <summary>Whether the brotherhood's soldiers have become this unit, such as "Crossbowman", and not yet the next one of the same type.</summary>
    public virtual bool isBroUnitActive(string testType) => broPhaseReached(testType) is 0;
    /// <summary>
    /// Expects a unit's name, like isBroUnitActive, and not a type.
    /// </summary>
    public virtual bool isBrotherhoodUnitTypeActive(string testType) => isBroUnitActive(testType);

    /// <summary>
    /// An unknown name gives null, and null &gt;= 0 is false, so such a unit counts as locked.
    /// </summary>
    public virtual bool isBroUnitUnlocked(string testType) => broPhaseReached(testType) >= 0;
    public virtual bool isBroUnitTypeUnlocked(string unitType) => brotherhood.Int("units", unitType, "unitPhase") > 0;

    public virtual int getBroMaxPopulation() => brotherhood.Int("barrack", "maxPopulation");
    public virtual int getBroCurrentPopulation() => brotherhood.Int("barrack", "currentPopulation");
    public virtual int getBroPopulationLeft() => getBroMaxPopulation() - getBroCurrentPopulation();
    /// <summary>
    /// Filling the last place is allowed: with 10 places left, 10 more fit and 11 don't.
    /// </summary>
    public virtual bool isBroPopulationEnough(int addPopulation) => getBroPopulationLeft() - addPopulation >= 0;

    /// <summary>How many places the barracks have at their highest level.</summary>
    public virtual int getBroMaxLvPopulation()
    {
        var most = 0;
        // The last row found decides, so the rows must follow each other without a gap and rise in
        // maxPopulation. Rows after "lv30" aren't read, and without any row the result is 0.
        for (var level = 1; level <= 30 && brotherhood.At("Barrack", "lv" + level) is { } row; level++) most = row.Int("maxPopulation");
        return most;
    }

    /// <summary>Recounts the places that the brotherhood's soldiers take up.</summary>
    public virtual int updateBroCurrentPopulation()
    {
        // Counts with the phases of this moment, so upgradeBroBarrack calls it before it sets the
        // new phase. The product is a long, as an int might overflow.
        var population = Names.Units.Sum(type => brotherhood.Long("units", type, "own") * getBroCurrentUnitPopulationByType(type));
        brotherhood?["barrack"].SetField("currentPopulation", population);
        // Only the returned value is limited to an int; the record has received the full count.
        return (int)Math.Min(int.MaxValue, population);
    }

    /// <summary>
    /// The caller can't tell a missing type from a real 0; only the log shows the difference.
    /// </summary>
    private int broSoldierValue(string unitType, string name, string complaint)
    {
        if (brotherhood.At("units", unitType) is { } soldiers) return soldiers.Int(name);
        xDebug.LogError(complaint);
        return 0;
    }

    /// <summary>
    /// The type's phase minus the unit's: if the type is at phase 3, a unit of phase 2 gives 1
    /// (passed), phase 3 gives 0 (active) and phase 4 gives -1 (still locked).
    /// </summary>
    private int? broPhaseReached(string name) =>
        d.db.At("Units", name ?? "") is { } soldier ? getBroCurrentUnitPhaseByType(soldier.Text("unitType")) - soldier.Int("unitPhase") : null;
}
