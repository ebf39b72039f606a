/*
 * Holds fixed lists of the string keys by which other code addresses units, resources, items and
 * the like. Nearly all are plain data that stand alone. The exceptions hang on Units: PhasesOf
 * uses a type's position there to pick a row of phases, and Boosters is generated from it. Adding,
 * removing or moving a unit type therefore affects both.
 */
namespace Quorvel.Client;

/// <summary>The game's families of names, such as the types of soldiers. Screens and calculations go through them in this order.</summary>
public static class Names
{
    public static readonly string[] Units = ["lightInfantry", "heavyInfantry", "cavalry", "longRange", "airForce", "navy"];

    /// <summary>
    /// Row n belongs to Units[n], so both must keep the same order and length. For "navy", PhasesOf
    /// finds index 5 and returns Galley, Warship and Battleship. Rows differ in length, from one
    /// phase to seven.
    /// </summary>
    private static readonly string[][] phases =
    [
        ["Archer", "Crossbowman", "Longbowman", "Arquebusier", "Musketman", "Rifleman", "ModernLight"],
        ["Swordsman", "Spearman", "Pikeman", "Grenadier", "MachineGunner", "ModernHeavy"],
        ["Chariot", "Horseman", "Tank"],
        ["Catapult", "Artillery"],
        ["AirForce"],
        ["Galley", "Warship", "Battleship"],
    ];

    /// <summary>What soldiers of a type are called in each of their phases; empty for an unknown type.</summary>
    public static ReadOnlySpan<string> PhasesOf(string unitType) => Array.IndexOf(Units, unitType) is >= 0 and var at ? phases[at] : [];

    /// <summary>
    /// DatabasePart lists these four among the flowing fields of "playerInfo", so a resource added
    /// here that also changes with time belongs there too.
    /// </summary>
    public static readonly string[] Resources = ["money", "material", "timeSand", "civilizationRes"];

    public static readonly string[] Stats =
        ["health", "atk", "atkSpeed", "atkAccuracy", "atkSplash", "atkCriticalOdd", "atkCriticalTimes", "miss", "armor", "morale", "rage", "united"];

    public static readonly string[] Strategies =
        ["WaterBait", "WaterFlank", "FireHumanwave", "FireStorm", "WindBlitz", "WindMiss", "AirDeception", "AirDistraction", "EarthAmbush", "EarthCover"];

    public static readonly string[] Magics =
    [
        "EarthShake", "IntrepidAssault", "AgileRage", "BattleTrance", "WarofGod", "FanaticsArmor", "WinterComing",
        "FogofWar", "PrimalRoar", "ShadowofFear", "LunaBlessing", "SonofSun", "VengefulSpirit", "RequiemofSouls",
    ];

    public static readonly string[] Qualities = ["White", "Green", "Blue", "Purple", "Orange"];

    /// <summary>Items that make soldiers stronger for a day or a week.</summary>
    public static readonly string[] Boosters =
    [
        .. from kind in new[] { "Atk", "Health" } from unit in Units from time in new[] { "1Day", "7Day" } select unit + kind + time,
        "allAtk1Day", "allAtk7Day", "allHealth1Day", "allHealth7Day",
    ];

    public static readonly string[] Languages = ["EN", "CN", "TW", "JP", "DE", "FR", "ES", "RU", "AR"];

    /// <summary>
    /// Some names begin with another whole name, such as ReduceWWTS2 with ReduceWWTS, so compare
    /// them in full and not by prefix.
    /// </summary>
    public static readonly string[] AdvancedBuffs =
    [
        "StaminaLimit", "StaminaUnlimited", "DoubleLoot", "DoubleGold", "DoubleMaterial",
        "ReduceBuildingTime", "ReduceScrollTime", "ReduceScrollTime2", "ReduceWWTS", "ReduceWWTS2",
    ];

    /// <summary>
    /// "fanaticsArmor" differs from the entry in Magics only by its first letter's case, so lookups
    /// across both lists must respect case.
    /// </summary>
    public static readonly string[] Equipment =
    [
        "ancientDagger", "fireTotem", "billowTomahawk", "evilSickle", "holySword", "mithrilHammer",
        "knightCloak", "fanaticsArmor", "icyRing", "elfShield", "marsBelt", "goddessNecklace",
    ];

    public static readonly string[] PolicyItems = ["wood", "cotton", "stone", "cereals", "leather", "spices"];
    public static readonly string[] EquipmentItems = ["iron", "copper", "silver", "sulfur", "niter", "meteorite"];
}
