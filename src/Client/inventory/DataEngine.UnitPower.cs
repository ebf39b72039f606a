namespace Quorvel.Client;

/// <summary>The more power the scrolls for a unit have, the more stars the unit has.</summary>
public partial class DataEngine
{
    public virtual int getUnitStarByPercent(float powerPercent) => powerPercent switch { >= 0.8f => 5, >= 0.5f => 4, >= 0.3f => 3, >= 0.1f => 2, _ => 1 };

    /// <summary>
    /// Returns how many stars the brotherhood's scrolls give a unit. Also stores the number, but only if this is the brotherhood's current unit
    /// of its type.
    /// </summary>
    public virtual int updateBroUnitStar(string unlockUnit, string unitType)
    {
        var brotherhood = d.db["brotherhood"];
        var (power, most) = unitPower(brotherhood, unlockUnit);
        var star = getUnitStarByPercent((float)power / most);
        var soldiers = brotherhood["units"][unitType];
        if (unlockUnit == u.getUnitNameByTypePhase(unitType, soldiers.Int("unitPhase"))) soldiers.SetField("star", star);
        return star;
    }

    /// <summary>Stores, for each type of soldiers, how much power the scrolls for its current unit have.</summary>
    private void recountUnitPower()
    {
        foreach (var type in Names.Units)
        {
            var (power, most) = unitPower(d.db, u.getCurrentUnitNameByType(type));
            var unit = d.db["units"][type];
            unit.Set(
                ("currentPowerMax", most), ("currentPower", power), ("currentPowerPercent", most == 0 ? 0 : Round.ToInt((float)power / most * 100)));
        }
    }

    /// <summary>How much power the owner's scrolls for a unit have, and how much they could have.</summary>
    internal (int Power, int Most) unitPower(XSONObject owner, string unit)
    {
        var (power, most) = (0, 0);
        foreach (var kind in scrollTypes)
            foreach (var id in scrollsOf(kind))
            {
                if (scrollTable(kind).Text(id, "unlockUnit") != unit) continue;
                power += owner.Int(NumberedIDs.Section(kind), id, "power");
                most += 100;
            }
        return (power, most);
    }
}
