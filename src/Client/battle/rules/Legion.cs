namespace Quorvel.Client;

/// <summary>The soldiers of one type on one side.</summary>
public sealed class Legion
{
    public string unitType;

    /// <summary>The position of the type in <see cref="Names.Units"/>.</summary>
    public int type;

    /// <summary>
    /// "Normal" for the player's own soldiers, "Brotherhood" for borrowed ones. Borrowed soldiers take up no space in the player's camps, and those who fall
    /// are counted separately.
    /// </summary>
    public string sourceType = Normal;

    internal const string Normal = "Normal", Brotherhood = "Brotherhood";

    public Masked Num, Current, Phase, Price;

    /// <summary>Has an initial value because a masked number that was never set reads as the mask, not as 0.</summary>
    public Masked totalLost = 0;

    /// <summary>The values of one soldier, including everything that strengthens him.</summary>
    public Masked Atk, Def, Armor, Health, AtkSpeed, AtkAccuracy, AtkSplash, AtkCriticalOdd, AtkCriticalTimes, Miss, Morale, Rage, United;

    /// <summary>What some of a soldier's values amount to in battle, in whole percent.</summary>
    public Masked ArmorEffect, AtkAccuracyEffect, AtkSplashMax, AtkCriticalOddMin, MissEffect, MoraleMax, RageMax, UnitedMax;

    public int value;

    // These values are set again in each round, except for TurnDamage: it keeps the damage that wasn't enough to fell a soldier.
    public int TurnCurrent, TurnAtkTimes, TurnMiss = 1, TurnReflect;
    public float TurnArmor = 1;
    public bool TurnAtkCritical;
    public float TurnAtkCriticalTimes, TurnSplash, TurnMorale, TurnRage, TurnUnited;
    public long TurnDamage;
}
