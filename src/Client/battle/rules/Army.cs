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

    /// <summary>
    /// Bonuses for each type of soldier, in the order of <see cref="Names.Units"/>. They are added to <see cref="atkBuff"/> and
    /// <see cref="healthBuff"/>.
    /// </summary>
    public readonly float[] unitAtkBuff = new float[Names.Units.Length], unitHealthBuff = new float[Names.Units.Length];

    /// <summary>What all soldiers cost, and what the lost ones cost.</summary>
    public int value, lostValue;

    /// <summary>The share of the army's value that is lost, from 0 to 1; 1 for an army without soldiers.</summary>
    public float lostPercentage;

    public int totalAtk, totalHealth;

    /// <summary>
    /// The share of a strike's damage that counts. It is small for an army that is strong in attack but has little health. In a battle, the
    /// attacking army's share applies to both sides.
    /// </summary>
    public float validRatio;

    public int legionCount => legions.Length;
}

/// <summary>A strategy: its strength, whether it is active, and how much it changes the values of soldiers, in whole percent.</summary>
public readonly record struct Strategy(Masked Strength, bool Valid)
{
    public int Effect => Round.ToInt((float)Strength / (Strength + 500) * 100);
}
