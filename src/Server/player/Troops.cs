using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Armies of computer players, and everybody's army as opponents may see it.</summary>
public static class Troops
{
    /// <summary>
    /// The numbers of a unit type that its owner hasn't unlocked yet. Unlocked types start from these numbers, too, so attack speed and accuracy must not
    /// be 0: with 0, no soldier would ever strike.
    /// </summary>
    private static readonly BSONObject Locked = Row.Of(
        ("own", 0), ("unitPhase", 0), ("star", 0), ("price", 0), ("trainTime", 0), ("def", 0),
        ("health", 0), ("atk", 0), ("atkSpeed", 100), ("atkAccuracy", 50), ("atkSplash", 0), ("atkCriticalOdd", 0), ("atkCriticalTimes", 0),
        ("miss", 0), ("armor", 0), ("morale", 0), ("rage", 0), ("united", 0),
        ("power", 0), ("currentPower", 0), ("currentPowerMax", 0), ("currentPowerPercent", 0));

    /// <summary>An army of all unit types that are unlocked at the given level of the barracks. It fills camps with the given number of places.</summary>
    public static BSONObject Make(int barrackLevel, long places)
    {
        var units = Row.Each(Names.Units, _ => Locked.Copy());
        foreach (var (name, soldier) in GameTables.Soldiers(barrackLevel, places))
        {
            if (soldier.Phase == 0) continue;
            var unit = units.Must(name);
            unit.SetField("unitPhase", soldier.Phase);
            unit.SetField("own", soldier.Own);
            unit.SetField("atk", soldier.Atk);
            unit.SetField("health", soldier.Health);
            Price(unit);
        }
        return units;
    }

    /// <summary>Unlocks the next phase of a unit type, and adds the phase's attack and health to the type's.</summary>
    public static void Unlock(BSONObject units, string name)
    {
        var row = Tables.Of("Units").Must(name);
        var unit = units.Must(row.Text("unitType"));
        unit.SetField("unitPhase", row.Must("unitPhase").n);
        unit.SetField("atk", unit.Long("atk") + row.Long("atk"));
        unit.SetField("health", unit.Long("health") + row.Long("health"));
        Price(unit);
    }

    public static void Price(BSONObject unit)
    {
        var price = SoldierPrice.Of((int)unit.Long("atk"), (int)unit.Long("health"));
        unit.SetField("price", price);
        unit.SetField("trainTime", SoldierPrice.TrainTime(price));
    }

    /// <summary>All six unit types with all their numbers, whatever the owner's device has uploaded: a missing number would abort a battle.</summary>
    public static BSONObject Whole(BSONObject? units)
    {
        var whole = Row.Each(Names.Units, name => Numbers(units?[name], Locked));
        foreach (var name in Names.Units) Price(whole.Must(name));
        return whole;
    }

    /// <summary>What one soldier of each type costs. The result of <see cref="Whole"/> has the same prices.</summary>
    public static long[] Prices(BSONObject? units) => Array.ConvertAll(Names.Units, name => (long)SoldierPrice.Of((int)Number(units?[name], "atk", 0), (int)Number(units?[name], "health", 0)));

    /// <summary>The soldiers of one type whom the brotherhood has lent the player. Null if it has lent him none.</summary>
    public static BSONObject? Lent(BSONObject? units)
    {
        if (units?["broArmy"] is not { IsObject: true } army || army["own"] is not { IsNumber: true, n: > 0 } || army["unitType"] is not { IsString: true } type || !Names.Units.Contains(type.Text())) return null;
        var lent = Numbers(army, Locked);
        Price(lent);
        return lent.With(("unitType", type.str));
    }

    /// <summary>A tree with the model's fields. Each number comes from the given tree or, if it is missing there, from the model.</summary>
    public static BSONObject Numbers(BSONObject? given, BSONObject model) =>
        Row.Each(model.keys, name => Number(given, name, model.Long(name)));

    private static long Number(BSONObject? given, string name, long otherwise) => given?[name] is { IsNumber: true } number ? Math.Clamp(number.n, 0, int.MaxValue) : otherwise;

    /// <summary>The part of an army's record that is shown in lists of battles.</summary>
    public static BSONObject Shown(BSONObject units)
    {
        var shown = BSONObject.obj;
        foreach (var type in Names.Units)
            if (units.Long(type, "own") > 0) shown.AddField(type, Row.Of(("own", units.Long(type, "own")), ("unitPhase", units.Long(type, "unitPhase")), ("star", units.Long(type, "star"))));
        return shown;
    }

    /// <summary>A player's army as lists of battles show it, if it consists of the given soldiers.</summary>
    internal static BSONObject Shown(Player player, Corps soldiers) => Shown(Counted(Whole(player["units"]), soldiers));

    /// <summary>Sets how many soldiers of each type the army has, and returns the army.</summary>
    internal static BSONObject Counted(BSONObject units, Corps soldiers)
    {
        for (var type = 0; type < Names.Units.Length; type++) units.Must(Names.Units[type]).SetField("own", soldiers[type]);
        return units;
    }

    /// <summary>What the army cost.</summary>
    public static long Value(BSONObject units) => Names.Units.Sum(name => units.Long(name, "price") * units.Long(name, "own"));
}
