namespace Quorvel.Client;

/// <summary>The soldiers of one type on one side.</summary>
public sealed class Legion
{
    public string unitType;

    /// <summary>The place of the type in <see cref="Names.Units"/>.</summary>
    public int type;

    /// <summary>"Normal" for the player's own. Others were lent to him: their losses are counted apart, and free no place in his camps.</summary>
    public string sourceType = Normal;

    internal const string Normal = "Normal", Brotherhood = "Brotherhood";

    public Masked Num, Current, Phase, Price;

    /// <summary>Set from the start: a masked number that nobody has set reads as the mask.</summary>
    public Masked totalLost = 0;

    /// <summary>What one soldier can do, with all that strengthens him.</summary>
    public Masked Atk, Def, Armor, Health, AtkSpeed, AtkAccuracy, AtkSplash, AtkCriticalOdd, AtkCriticalTimes, Miss, Morale, Rage, United;

    /// <summary>What that comes to in battle, in whole percent.</summary>
    public Masked ArmorEffect, AtkAccuracyEffect, AtkSplashMax, AtkCriticalOddMin, MissEffect, MoraleMax, RageMax, UnitedMax;

    public int value;

    // The round's own values, drawn anew for each; damage that felled nobody yet stays for the next one.
    public int TurnCurrent, TurnAtkTimes, TurnMiss = 1, TurnReflect;
    public float TurnArmor = 1;
    public bool TurnAtkCritical;
    public float TurnAtkCriticalTimes, TurnSplash, TurnMorale, TurnRage, TurnUnited;
    public long TurnDamage;
}
