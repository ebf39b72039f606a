namespace Quorvel.Client;

/// <summary>One side of a battle.</summary>
public sealed class Army
{
    public string username;
    public Legion[] legions = [];

    public Strategy WaterBait, WaterFlank, FireHumanwave, FireStorm, WindBlitz, WindMiss, AirDeception, AirDistraction, EarthAmbush, EarthCover;

    public bool isEarthShake, isIntrepidAssault, isAgileRage, isBattleTrance, isWarofGod, isFanaticsArmor, isWinterComing,
        isFogofWar, isPrimalRoar, isShadowofFear, isLunaBlessing, isSonofSun, isVengefulSpirit, isRequiemofSouls;

    /// <summary>Factors for the values of all soldiers.</summary>
    public float atkBuff = 1, defBuff = 1, armorBuff = 1, healthBuff = 1, atkSpeedBuff = 1, atkAccuracyBuff = 1, atkSplashBuff = 1,
        atkCriticalOddBuff = 1, atkCriticalTimesBuff = 1, missBuff = 1, moraleBuff = 1, rageBuff = 1, unitedBuff = 1;

    /// <summary>What single unit types gain besides that, in the order of <see cref="Names.Units"/>.</summary>
    public readonly float[] unitAtkBuff = new float[Names.Units.Length], unitHealthBuff = new float[Names.Units.Length];

    /// <summary>The price of all soldiers, and of those lost.</summary>
    public int value, lostValue;

    /// <summary>A fraction; 1 for an army without soldiers.</summary>
    public float lostPercentage;

    public int totalAtk, totalHealth;

    /// <summary>How well the army's strikes count: less, the stronger they are compared with its own health.</summary>
    public float validRatio;

    public int legionCount => legions.Length;
}

/// <summary>A prepared strategy: its strength, and what it changes when it is in force, in whole percent.</summary>
public readonly record struct Strategy(Masked Strength, bool Valid)
{
    public int Effect => Round.ToInt((float)Strength / (Strength + 500) * 100);
}
