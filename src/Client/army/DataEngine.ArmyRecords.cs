namespace Quorvel.Client;

/// <summary>Armies in the form that battles take, besides the one at home.</summary>
public partial class DataEngine
{
    private static readonly string[] soldierValues =
    [
        "unitPhase", "own", "trained", "atk", "atkSpeed", "atkSpeedMulti", "atkAccuracy", "atkAccuracyMulti", "atkSplash", "atkSplashMulti",
        "atkCriticalOdd", "atkCriticalOddMulti", "atkCriticalTimes", "atkCriticalTimesMulti", "health", "def", "armor", "armorMulti", "miss", "missMulti",
        "morale", "moraleMulti", "rage", "rageMulti", "united", "unitedMulti", "price", "trainTime",
    ];

    /// <summary>The player as attacker: his soldiers are as good as in the city, but their number is given.</summary>
    private XSONObject marchingArmy(Func<string, long> count)
    {
        var units = d.db["units"].deepClone();
        units.path = null;
        // Soldiers lent by the brotherhood stay at home.
        units.RemoveField("broArmy");
        foreach (var type in Names.Units) units[type].SetField("own", count(type));
        return XSONObject.obj.With(("units", units), ("playerInfo", player), ("strategies", d.db["strategies"]), ("buff", d.db["buff"]), ("battles", d.db["battles"]));
    }

    /// <summary>Soldiers who have learned nothing from scrolls.</summary>
    private static XSONObject computerSoldiers(long phase, long own, long atk, long health, long armor = 0)
    {
        var soldiers = XSONObject.obj;
        foreach (var name in soldierValues)
            soldiers.AddField(name, name switch
            {
                "unitPhase" => phase, "own" => own, "atk" => atk, "health" => health, "armor" => armor,
                "atkSpeed" => 100,
                "atkAccuracy" => 50,
                _ => 0,
            });
        return soldiers;
    }
}
