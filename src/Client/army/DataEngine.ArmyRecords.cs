namespace Quorvel.Client;

/// <summary>Builds the records of armies for a battle: the player's marching soldiers, or the computer's soldiers.</summary>
public partial class DataEngine
{
    private static readonly string[] soldierValues =
    [
        "unitPhase", "own", "trained", "atk", "atkSpeed", "atkSpeedMulti", "atkAccuracy", "atkAccuracyMulti", "atkSplash", "atkSplashMulti",
        "atkCriticalOdd", "atkCriticalOddMulti", "atkCriticalTimes", "atkCriticalTimesMulti", "health", "def", "armor", "armorMulti", "miss", "missMulti",
        "morale", "moraleMulti", "rage", "rageMulti", "united", "unitedMulti", "price", "trainTime",
    ];

    /// <summary>The player's record as an attacker. His soldiers are as strong as those at home, but the caller says how many there are.</summary>
    private XSONObject marchingArmy(Func<string, long> count)
    {
        var units = d.db["units"].deepClone();
        units.path = null;
        // Soldiers lent by the brotherhood stay at home.
        units.RemoveField("broArmy");
        foreach (var type in Names.Units) units[type].SetField("own", count(type));
        return XSONObject.obj.With(("units", units), ("playerInfo", player), ("strategies", d.db["strategies"]), ("buff", d.db["buff"]), ("battles", d.db["battles"]));
    }

    /// <summary>The record of one type of the computer's soldiers, who have learned nothing from scrolls.</summary>
    private static XSONObject computerSoldiers(long phase, long own, long atk, long health, long armor = 0)
    {
        var soldiers = XSONObject.obj;
        foreach (var name in soldierValues)
            soldiers.AddField(name, name switch
            {
                "unitPhase" => phase,
                "own" => own,
                "atk" => atk,
                "health" => health,
                "armor" => armor,
                "atkSpeed" => 100,
                "atkAccuracy" => 50,
                _ => 0,
            });
        return soldiers;
    }
}
