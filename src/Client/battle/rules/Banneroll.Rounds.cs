namespace Quorvel.Client;

/// <summary>The fight, round by round. Random numbers are used in a fixed order, so the same numbers always give the same battle.</summary>
public partial class Banneroll
{
    private const int MostExtraRounds = 300, MostRehearsed = 2000;

    public int round;

    /// <summary>The share of a strike's damage that counts. In the extra rounds after the regular ones, all of it counts.</summary>
    public float valid = 0.033f;

    /// <summary>Whether an army already had no soldiers left when it was about to be struck.</summary>
    public bool oppDoomed;

    public virtual void toBattle()
    {
        oppDoomed = false;
        var settings = de.d.db["gameSettings"]["pvpControl"];
        var rounds = settings.Int("battleRounds");
        for (round = 1; round <= rounds; round++)
        {
            if (ended()) return;
            if (round % 2 == 1) battleRound(i, o);
            else battleRound(o, i);
        }

        // The battle goes on until the attacker has lost at least this share of his army, or one side has nobody left.
        var least = settings.Int(kind.leastLoss) / 100f;
        calcDamagePercentageOfArmy(i);
        for (var extra = 1; i.lostPercentage < least && extra <= MostExtraRounds; extra++)
        {
            valid = 1;
            round++;
            if (ended()) return;
            if (extra % 2 == 1) battleRound(i, o);
            else battleRound(o, i);
            calcDamagePercentageOfArmy(i);
        }
        calcLostValue(i);
        calcLostValue(o);

        bool ended()
        {
            if (!oppDoomed) return false;
            calcLostValue(i);
            calcLostValue(o);
            return true;
        }
    }

    /// <summary>Lets the attackers go on striking until the given part of the defenders has fallen.</summary>
    public void Pursue(float part)
    {
        valid = 1;
        calcDamagePercentageOfArmy(o);
        for (var strike = 0; o.lostPercentage < part && strike < MostExtraRounds; strike++)
        {
            battleRound(i, o);
            calcDamagePercentageOfArmy(o);
        }
    }

    /// <summary>
    /// Fights the battle the given number of times. Long battles are fought fewer times, because the player is waiting. Afterwards, both armies are
    /// complete again.
    /// </summary>
    /// <param name="needed">The share of the defenders that a victory must destroy.</param>
    /// <returns>The share of battles that the attackers win, and the share of the defenders that falls on average.</returns>
    public (float Won, float Destroyed) Rehearse(int times, float needed)
    {
        var (won, destroyed, fought) = (0f, 0f, 0);
        for (var rounds = 0; fought < times && rounds < MostRehearsed; fought++, rounds += round)
        {
            valid = i.validRatio;
            toBattle();
            calcDamagePercentageOfArmy(o);
            if (o.lostPercentage >= needed) won++;
            destroyed += o.lostPercentage;
            foreach (var legion in i.legions.Concat(o.legions)) (legion.Current, legion.totalLost, legion.TurnDamage) = (legion.Num, 0, 0);
        }
        return (won / fought, destroyed / fought);
    }

    /// <summary>Fights one round: army x strikes, and army y is struck.</summary>
    public virtual void battleRound(Army x, Army y)
    {
        random.NextDouble();
        calcLegionAttackData(x);
        calcLegionAttackData(y);
        calcLegionDefenseData(x);
        calcLegionDefenseData(y);

        Span<int> alive = stackalloc int[Names.Units.Length];
        var all = 0;
        foreach (var legion in y.legions)
            if (legion.TurnCurrent >= 1)
            {
                alive[legion.type]++;
                all++;
            }
        oppDoomed |= all == 0;

        foreach (var legion in x.legions)
        {
            if (all < 1 || legion.TurnCurrent < 1 || random.Next(0, 100) > legion.AtkSpeed) continue;
            var damage = strikeDamage(legion);
            for (var strike = 0; strike < legion.TurnAtkTimes; strike++)
            {
                var dice = (float)random.NextDouble();
                if (Targets.Of(legion.type, legion.Phase) is not { } targets) continue;
                var target = targets.Choose(dice, alive);
                var each = target is not { } chosen ? damage / all
                    : chosen.Multiplier == 1 ? damage / alive[chosen.Type]
                    : (long)(damage * chosen.Multiplier / alive[chosen.Type]);
                causeReDamageToLegion(legion, causeDamageToLegions(y, target?.Type, each));
            }
        }
        calcArmyRoundLost(y);
        calcArmyRoundLost(x);
    }

    public virtual void calcLegionAttackData(Army army)
    {
        foreach (var legion in army.legions)
        {
            legion.TurnCurrent = legion.Current;
            var speed = (float)Math.Max(100, legion.AtkSpeed);
            var twice = Math.Min(55, (int)(speed / (speed + 1000) * 100));
            legion.TurnAtkTimes = random.Next(1, 100) <= twice ? 2 : 1;
            legion.TurnAtkCritical = random.Next(0, 100) >= legion.AtkCriticalOddMin;
            legion.TurnAtkCriticalTimes = (float)(random.NextDouble() * legion.AtkCriticalTimes / 100 + 1);
            legion.TurnSplash = bonus(legion.AtkSplashMax);
            legion.TurnMorale = bonus(legion.MoraleMax);
            legion.TurnRage = bonus(legion.RageMax);
            legion.TurnUnited = bonus(legion.UnitedMax);
        }

        float bonus(int most) => random.Next(0, 100) is var drawn && drawn <= most ? drawn / 100f : 0;
    }

    public virtual void calcLegionDefenseData(Army army)
    {
        foreach (var legion in army.legions)
        {
            legion.TurnMiss = random.Next(0, 100) > legion.MissEffect ? 1 : 0;
            legion.TurnReflect = 0;
            legion.TurnArmor = legion.ArmorEffect / 100f;
        }
        if (army.isVengefulSpirit) reflect();
        if (army.isRequiemofSouls) reflect();

        void reflect()
        {
            foreach (var legion in army.legions)
                if (random.Next(0, 100) < 31) legion.TurnReflect++;
        }
    }

    // Calculated in single precision and in this order, so that all devices and the server get the same numbers.
    private long strikeDamage(Legion legion)
    {
        var strength = (float)(long)(valid * legion.TurnCurrent * legion.Atk * (legion.AtkAccuracyEffect / 100f));
        var factor = (legion.TurnAtkCritical ? legion.TurnAtkCriticalTimes : 0) + 1 + legion.TurnSplash + legion.TurnMorale + legion.TurnRage + legion.TurnUnited;
        return (long)(strength * factor);
    }

    /// <summary>Strikes all living legions of a type, or of all types; returns the damage that they reflect.</summary>
    public virtual long causeDamageToLegions(Army army, int? type, long damage)
    {
        long reflected = 0;
        foreach (var legion in army.legions)
        {
            if (legion.TurnCurrent < 1 || type is not null && legion.type != type) continue;
            var felt = (long)(damage * legion.TurnArmor * legion.TurnMiss);
            legion.TurnDamage += felt;
            reflected += felt * legion.TurnReflect;
        }
        return reflected;
    }

    public virtual void causeReDamageToLegion(Legion legion, long reDamage) =>
        legion.TurnDamage += (long)(reDamage * legion.TurnArmor * legion.TurnMiss);

    /// <summary>Turns the damage of a round into fallen soldiers. Damage that isn't enough to kill another soldier is kept for the next round.</summary>
    public virtual void calcArmyRoundLost(Army army)
    {
        foreach (var legion in army.legions)
        {
            var health = Math.Max(1, (int)legion.Health);
            if (legion.TurnDamage <= health) continue;
            var lost = Math.Min(legion.TurnDamage / health, legion.Current);
            legion.TurnDamage = lost < legion.TurnDamage / health ? 0 : legion.TurnDamage % health;
            legion.Current -= (int)lost;
            legion.totalLost += (int)lost;
        }
    }

    public virtual int calcArmyTotalLost(Army army) => army.legions.Sum(legion => legion.totalLost);
    public virtual int calcArmyTotalNum(Army army) => army.legions.Sum(legion => legion.Num);
    public virtual int calcArmyTotalCurrent(Army army) => army.legions.Sum(legion => legion.Current);

    public virtual void calcLostValue(Army army)
    {
        long lost = 0;
        foreach (var legion in army.legions) lost += (long)legion.totalLost * legion.Price;
        army.lostValue = whole(lost);
    }

    public virtual void calcDamagePercentageOfArmy(Army army)
    {
        calcLostValue(army);
        army.lostPercentage = army.value == 0 ? 1 : (float)army.lostValue / army.value;
    }
}
