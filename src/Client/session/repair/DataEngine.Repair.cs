namespace Quorvel.Client;

/// <summary>Repairs the values that depend on the city's buildings.</summary>
public partial class DataEngine
{
    public const long FreeStorage = 50_000;

    /// <summary>
    /// Sets the limits of population, money and material that the buildings give, and brings each type of soldier up to the
    /// highest phase that the player's barracks unlock. An unknown building or a missing record ends the repair.
    /// </summary>
    public void dbFix() => guard(() =>
    {
        lock (Database.gate) repair(d.db, d.db["playerInfo"]);
    });

    private void repair(XSONObject db, XSONObject player)
    {
        long population = 0, money = FreeStorage, material = FreeStorage;
        var newest = new Dictionary<string, XSONObject>();
        int count = db["buildings"]["buildingCount"].GetNumber();
        for (var id = 1; id <= count; id++)
        {
            if (db["buildings"][id.ToString()] is not { } building) continue;
            var type = building["type"].str;
            int lv = building["lv"].GetNumber();
            var level = "lv" + lv;
            switch (type)
            {
                // The building's first level isn't finished, so it gives nothing yet.
                case "Treasury" or "Warehouse" or "Camp" or "Barrack" when lv == 0: break;
                case "Treasury": money += db["Buildings"][type][level]["maxMoney"].GetNumber(); break;
                case "Warehouse": material += db["Buildings"][type][level]["maxMaterial"].GetNumber(); break;
                case "Camp": population += db["Buildings"][type][level]["maxPopulation"].GetNumber(); break;
                case "Barrack": unlock(db["Units"][db["Buildings"][type][level]["unlockUnit"].str]); break;
                case "Palace" or "EvolutionLab" or "Bank" or "Factory" or "BlackSuite" or "Cemetery" or "ForeignMinistry" or "Intelligence": break;
                default:
                    xDebug.LogError("DBEngine fix unknown building type");
                    return;
            }
        }

        foreach (var (type, unit) in newest)
            if (advanceUnit(db["units"][type], unit)) sync.setUnits();
        repairLimit(player["maxPopulation"], population, "DBEngine 修复最大人口数量 ");
        repairLimit(player["money"]["maxPoints"], money, "DBEngine 修复最大金币数量 ");
        repairLimit(player["material"]["maxPoints"], material, "DBEngine 修复最大材料数量 ");

        void unlock(XSONObject unit)
        {
            unit["unlock"].b = true;
            var type = unit["unitType"].str;
            if (!newest.TryGetValue(type, out var known) || known["unitPhase"].GetNumber() < unit["unitPhase"].GetNumber()) newest[type] = unit;
        }
    }

    private static void repairLimit(XSONObject limit, long due, string line)
    {
        if (limit.GetNumber() == due) return;
        xDebug.LogError(line);
        limit.SetNumber(due);
    }
}
