/*
 * Supplies the name lists from which the table code builds its rows and field names. GameTables
 * goes through Units to form armies and through Stats to give scrolls their fields, while
 * GameSettings turns Qualities into a row of scepters. Where these strings serve as keys, they
 * must match the tables' files and the literals in the code exactly.
 */
namespace Quorvel.Server;

/// <summary>The game's families of names.</summary>
public static class Names
{
    /// <summary>
    /// GameTables.Soldiers yields one entry per name in this order, with zeros for a type that
    /// isn't unlocked yet.
    /// </summary>
    public static readonly string[] Units = ["lightInfantry", "heavyInfantry", "cavalry", "longRange", "airForce", "navy"];

    public static readonly string[] Stats =
        ["health", "atk", "atkSpeed", "atkAccuracy", "atkSplash", "atkCriticalOdd", "atkCriticalTimes", "miss", "armor", "morale", "rage", "united"];

    public static readonly string[] Strategies =
        ["WaterBait", "WaterFlank", "FireHumanwave", "FireStorm", "WindBlitz", "WindMiss", "AirDeception", "AirDistraction", "EarthAmbush", "EarthCover"];

    public static readonly string[] Magics =
    [
        "EarthShake", "IntrepidAssault", "AgileRage", "BattleTrance", "WarofGod", "FanaticsArmor", "WinterComing",
        "FogofWar", "PrimalRoar", "ShadowofFear", "LunaBlessing", "SonofSun", "VengefulSpirit", "RequiemofSouls",
    ];

    /// <summary>
    /// The order counts: Sceptres halves the number once per index, rounding down, so 60 white ones
    /// give 30 green, 15 blue and 7 purple.
    /// </summary>
    public static readonly string[] Qualities = ["White", "Green", "Blue", "Purple", "Orange"];

    /// <summary>
    /// Must stay below Units: static fields are initialized from top to bottom, so Units would
    /// otherwise still be null here. The 28 entries run from lightInfantryAtk1Day to allHealth7Day.
    /// </summary>
    public static readonly string[] Boosters =
        [.. from unit in Units.Append("all") from kind in new[] { "Atk", "Health" } from time in new[] { "1Day", "7Day" } select unit + kind + time];

    public static readonly string[] Languages = ["EN", "CN", "TW", "JP", "DE", "FR", "ES", "RU", "AR"];

    public static readonly string[] AdvancedBuffs =
    [
        "StaminaLimit", "StaminaUnlimited", "DoubleLoot", "DoubleGold", "DoubleMaterial",
        "ReduceBuildingTime", "ReduceScrollTime", "ReduceScrollTime2", "ReduceWWTS", "ReduceWWTS2",
    ];

    /// <summary>The king's policies, each learnt from the cities of one nation.</summary>
    public static readonly string[] Policies =
    [
        "cnCiv", "usCiv", "greeceCiv", "romaCiv", "ukCiv", "byzantineCiv", "franceCiv", "germanyCiv", "japanCiv", "russiaCiv", "spainCiv",
        "indiaCiv", "mongoliaCiv", "egyptCiv", "arabicCiv",
    ];

    public static readonly string[] Equipment =
    [
        "ancientDagger", "fireTotem", "billowTomahawk", "evilSickle", "holySword", "mithrilHammer",
        "knightCloak", "fanaticsArmor", "icyRing", "elfShield", "marsBelt", "goddessNecklace",
    ];

    public static readonly string[] PolicyItems = ["wood", "cotton", "stone", "cereals", "leather", "spices"];
    public static readonly string[] EquipmentItems = ["iron", "copper", "silver", "sulfur", "niter", "meteorite"];
}
