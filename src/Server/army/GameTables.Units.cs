using Quorvel.Client;

namespace Quorvel.Server;

public static partial class GameTables
{
    private readonly record struct Unit(string Name, string Type, int Phase, string[] Items);

    /// <summary>The army in the order in which the barrack unlocks it, one unit a level.</summary>
    private static readonly Unit[] Army =
    [
        new("Archer", "lightInfantry", 1, ["Feather", "YewWood", "Flint"]),
        new("Swordsman", "heavyInfantry", 1, ["Whetstone", "LeatherGrip", "IronOre"]),
        new("Chariot", "cavalry", 1, ["OakWheel", "BronzeFitting", "Reins"]),
        new("Crossbowman", "lightInfantry", 2, ["SteelBolt", "Crank", "HempCord"]),
        new("Spearman", "heavyInfantry", 2, ["AshShaft", "SpearTip", "RoundShield"]),
        new("Catapult", "longRange", 1, ["LongBeam", "TwistedRope", "StoneBall"]),
        new("Longbowman", "lightInfantry", 3, ["ElmWood", "WaxedString", "BodkinPoint"]),
        new("Galley", "navy", 1, ["Canvas", "OarBlade", "ShipTar"]),
        new("Pikeman", "heavyInfantry", 3, ["PikeHead", "PaddedCoat", "IronBand"]),
        new("Horseman", "cavalry", 2, ["Horseshoe", "Saddle", "Stirrup"]),
        new("Arquebusier", "lightInfantry", 4, ["MatchCord", "LeadBall", "PowderHorn"]),
        new("Grenadier", "heavyInfantry", 4, ["ClayShell", "Fuse", "Bandolier"]),
        new("Musketman", "lightInfantry", 5, ["FlintLock", "Ramrod", "PaperCartridge"]),
        new("Warship", "navy", 2, ["CopperPlate", "CannonBarrel", "SignalFlag"]),
        new("Artillery", "longRange", 2, ["GunCarriage", "RangeTable", "ShellCasing"]),
        new("Rifleman", "lightInfantry", 6, ["RifledBarrel", "IronSight", "Bayonet"]),
        new("MachineGunner", "heavyInfantry", 5, ["AmmoBelt", "CoolingJacket", "Tripod"]),
        new("Tank", "cavalry", 3, ["ArmorPlate", "TankTrack", "DieselEngine"]),
        new("AirForce", "airForce", 1, ["Propeller", "RadarSet", "JetFuel"]),
        new("Battleship", "navy", 3, ["TurretRing", "Sonar", "SteelHull"]),
        new("ModernLight", "lightInfantry", 7, ["ArmorVest", "NightScope", "FieldRadio"]),
        new("ModernHeavy", "heavyInfantry", 6, ["RocketTube", "ExoFrame", "DroneCore"]),
    ];

    /// <summary>How many places in the camps a soldier takes; his strength grows with it.</summary>
    public static int Population(string unitType) => unitType switch { "cavalry" => 2, "longRange" => 3, "airForce" => 4, "navy" => 5, _ => 1 };

    /// <summary>The price of a new soldier who takes one place, by the barrack level that brings him.</summary>
    public static double Worth(int barrackLevel) => 100 * Math.Pow(barrackLevel, 1.3);

    private static BSONObject Units()
    {
        var units = BSONObject.obj;
        var reached = new Dictionary<string, double>();
        for (var level = 1; level <= Army.Length; level++)
        {
            var unit = Army[level - 1];
            // A phase adds to what the type had before it. Half of a price is attack; health counts 2.76 times less.
            var half = (Worth(level) - reached.GetValueOrDefault(unit.Type)) * Population(unit.Type) / 2;
            reached[unit.Type] = Worth(level);
            units.AddField(unit.Name, Row.Of(
                ("unitType", unit.Type), ("unitPhase", unit.Phase), ("population", Population(unit.Type)),
                ("atk", (long)Math.Round(half)), ("health", (long)Math.Round(half * 2.76)), ("unlock", false)));
        }
        return units;
    }
}
