namespace Quorvel.Client;

/// <summary>
/// The player's soldiers: how many there are, which unit each type has become, and how much space they take up. For an unknown type, each number is 0.
/// </summary>
public partial class DataEngine
{
    /// <summary>The space that one soldier takes up; 0 in phase 0, which means that the type is locked.</summary>
    public virtual int getUnitPopulationByTypePhase(string unitType, int unitPhase)
    {
        var soldiers = Names.PhasesOf(unitType);
        if (soldiers.IsEmpty) xDebug.LogError("unknown unitType getUnitPopulationByTypePhase");
        else if (unitPhase < 0 || unitPhase > soldiers.Length) xDebug.LogError("unknown unitPhase");
        else if (unitPhase > 0) return d.db.Int("Units", soldiers[unitPhase - 1], "population");
        return 0;
    }

    public virtual int getCurrentUnitPhaseByType(string unitType) => soldierValue(unitType, "unitPhase", "unknown unitType  getCurrentUnitPopulation");
    public virtual int getCurrentUnitPopulationByType(string unitType) => getUnitPopulationByTypePhase(unitType, getCurrentUnitPhaseByType(unitType));
    public virtual int getUnitOwnedByType(string unitType) => soldierValue(unitType, "own", "unknown unitType getUnitNumberByType");
    public virtual int getUnitAttribute(string unitType, string attrName) => soldierValue(unitType, attrName, "unknown unitType getUnitAttribute");
    public virtual int getCurrentUnitPriceByType(string unitType) => d.db.Int("units", unitType, "price");
    public virtual int getCurrentUnitTimeSandByType(string unitType) => d.db.Int("units", unitType, "trainTime");

    /// <summary>Whether the player's soldiers have become this unit, such as "Crossbowman", and not yet the next one of the same type.</summary>
    public virtual bool isUnitActive(string testType) => phaseReached(testType) is 0;

    public virtual bool isUnitUnlocked(string testType) => phaseReached(testType) >= 0;
    public virtual bool isUnitTypeUnlocked(string unitType) => d.db.Int("units", unitType, "unitPhase") > 0;

    internal bool hasBarracks => d.db.Int("buildings", "barrackLv") > 0;

    /// <summary>Whether any of the player's own soldiers are at home.</summary>
    public bool hasArmy()
    {
        foreach (var type in Names.Units)
            if (d.db.Int("units", type, "own") > 0) return true;
        return false;
    }

    /// <summary>Whether the camps are at least half full. With fewer soldiers, battles would lead to defeats.</summary>
    internal bool hasHalfArmy => 2 * getCurrentPopulation() >= getMaxPopulation();

    /// <summary>Recounts how much space the soldiers at home take up.</summary>
    public virtual int updateCurrentPopulation()
    {
        var population = Names.Units.Sum(type => d.db.Long("units", type, "own") * getUnitPopulationByTypePhase(type, d.db.Int("units", type, "unitPhase")));
        player.SetField("currentPopulation", population);
        return (int)Math.Min(int.MaxValue, population);
    }

    public virtual int getMaxPopulation() => player.Int("maxPopulation");
    public virtual int getCurrentPopulation() => player.Int("currentPopulation");
    public virtual float getCurrentPopulationPercent() => getMaxPopulation() == 0 ? 0 : (float)getCurrentPopulation() / getMaxPopulation();

    /// <summary>The space taken up by soldiers borrowed from the brotherhood, who don't count as the city's own.</summary>
    public virtual int getBroBorrowedPopulation()
    {
        var borrowed = d.db.At("units", "broArmy");
        if (borrowed.Int("own") is 0) return 0;
        var population = borrowed.Int("own") * getUnitPopulationByTypePhase(borrowed.Text("unitType"), borrowed.Int("unitPhase"));
        xDebug.LogError($"getBroBorrowedPopulation {population}");
        return population;
    }

    public virtual int getMaxBorrowPopulation() =>
        Round.ToInt(d.db.Int("gameSettings", "broControl", "borrowRatio") / 100f * getMaxPopulation()) - getBroBorrowedPopulation();

    private int soldierValue(string unitType, string name, string complaint)
    {
        if (d.db.At("units", unitType) is { } soldiers) return soldiers.Int(name);
        xDebug.LogError(complaint);
        return 0;
    }

    /// <summary>How many phases the player's soldiers are ahead of this unit; negative if they are behind it, null for an unknown unit.</summary>
    private int? phaseReached(string name) =>
        d.db.At("Units", name ?? "") is { } soldier ? d.db.Int("units", soldier.Text("unitType"), "unitPhase") - soldier.Int("unitPhase") : null;

    /// <summary>
    /// Turns soldiers of a type into the given unit: the unit's strength is added to theirs, and they start again with one star.
    /// Returns false if they already are that unit or a better one.
    /// </summary>
    internal static bool advanceUnit(XSONObject soldiers, XSONObject unit)
    {
        if (unit.Int("unitPhase") <= soldiers.Int("unitPhase")) return false;
        var (atk, health) = (soldiers.Int("atk") + unit.Int("atk"), soldiers.Int("health") + unit.Int("health"));
        var price = SoldierPrice.Exact(atk, health);
        soldiers.Set(
            ("unitPhase", unit.Int("unitPhase")), ("currentPower", 0), ("currentPowerPercent", 0), ("star", 1),
            ("atk", atk), ("health", health), ("price", price), ("trainTime", SoldierPrice.TrainTime(price)));
        return true;
    }
}
