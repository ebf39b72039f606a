namespace Quorvel.Client;

/// <summary>
/// How strategies, magic, cities and the king change the strength of armies in a battle. Cities and the king help only the attacker.
/// </summary>
public partial class BuffManager
{
    private const float Magic = 0.3f;

    /// <param name="x">The player's own army, which attacks.</param>
    public virtual void updateNormalArmyBuff(Army x, Army y)
    {
        calcNormalBuff(x, y);
        calcNormalBuff(y, x);
        calcCityBuff(x);
        calcKingBuff(x);
        calcBoosterBuff(x);
        validBuff(x);
        validBuff(y);
        calcSpecialBuff(x);
        printBuff(x);
        printBuff(y);
    }

    /// <summary>
    /// Applies the strategies and magic that army x has prepared: some strengthen x, others weaken y. Also adds the player's council bonus to x,
    /// even if x is the opponent's army.
    /// </summary>
    public virtual void calcNormalBuff(Army x, Army y)
    {
        x.atkBuff += getWorldWarMatchBuff();

        x.moraleBuff += gain(x.WaterBait);
        y.moraleBuff -= gain(x.WaterFlank);
        x.unitedBuff += gain(x.FireHumanwave);
        y.unitedBuff -= gain(x.FireStorm);
        x.atkSpeedBuff += gain(x.WindBlitz);
        x.missBuff += gain(x.WindMiss);
        x.atkBuff += gain(x.AirDeception);
        y.atkBuff -= gain(x.AirDistraction);
        y.armorBuff -= gain(x.EarthAmbush);
        x.armorBuff += gain(x.EarthCover);

        if (x.isEarthShake) x.atkSplashBuff += Magic;
        if (x.isIntrepidAssault) x.atkCriticalOddBuff += Magic;
        if (x.isAgileRage) x.atkSpeedBuff += Magic;
        if (x.isBattleTrance) x.atkAccuracyBuff += Magic;
        if (x.isWarofGod) x.atkBuff += Magic;
        if (x.isFanaticsArmor) x.armorBuff += Magic;
        if (x.isWinterComing) y.atkSpeedBuff -= Magic;
        if (x.isFogofWar) y.atkAccuracyBuff -= Magic;
        if (x.isPrimalRoar) y.atkBuff -= Magic;
        if (x.isShadowofFear) y.armorBuff -= Magic;

        static float gain(Strategy strategy) => strategy.Valid ? strategy.Effect / 100f : 0;
    }

    /// <summary>Sets the attacker's bonuses for each unit type to those of his cities. This overwrites the bonuses of his boosters.</summary>
    public virtual void calcCityBuff(Army x)
    {
        for (var type = 0; type < Names.Units.Length; type++)
        {
            x.unitHealthBuff[type] = getPercent(unitBuff(Names.Units[type]).Int("health"));
            x.unitAtkBuff[type] = getPercent(unitBuff(Names.Units[type]).Int("atk"));
        }
    }

    public virtual void calcKingBuff(Army x)
    {
        for (var type = 0; type < Names.Units.Length; type++)
        {
            x.unitHealthBuff[type] += getPercent(kingEquipmentBuff.Int(Names.Units[type] + "HP"));
            x.unitAtkBuff[type] += getPercent(kingEquipmentBuff.Int(Names.Units[type] + "Atk"));
        }
    }

    /// <summary>Adds the bonuses of the attacker's boosters again, because <see cref="calcCityBuff"/> has overwritten them.</summary>
    public virtual void calcBoosterBuff(Army x)
    {
        for (var type = 0; type < Names.Units.Length; type++)
        {
            x.unitAtkBuff[type] += i.getUnitItemAtkBuff(i.d.db, Names.Units[type]);
            x.unitHealthBuff[type] += i.getUnitItemHealthBuff(i.d.db, Names.Units[type]);
        }
    }

    /// <summary>Raises each factor to a minimum if the enemy's strategies and magic have lowered it too far.</summary>
    public virtual void validBuff(Army x)
    {
        x.atkBuff = Math.Max(0.3f, x.atkBuff);
        x.atkAccuracyBuff = Math.Max(0.3f, x.atkAccuracyBuff);
        x.armorBuff = Math.Max(0.5f, x.armorBuff);
        x.atkSpeedBuff = Math.Max(1, x.atkSpeedBuff);
        x.unitedBuff = Math.Max(0.3f, x.unitedBuff);
        x.moraleBuff = Math.Max(0.3f, x.moraleBuff);
    }

    public virtual void calcSpecialBuff(Army x)
    {
        if (x.isLunaBlessing) x.atkBuff += Magic;
        if (x.isSonofSun) x.atkBuff += Magic;
    }

    public virtual void printBuff(Army x)
    {
        if (!i.allowDebug) return;
        (string, float)[] factors =
        [
            ("atkBuff", x.atkBuff), ("defBuff", x.defBuff), ("armorBuff", x.armorBuff), ("healthBuff", x.healthBuff), ("atkSpeedBuff", x.atkSpeedBuff),
            ("atkAccuracyBuff", x.atkAccuracyBuff), ("atkSplashBuff", x.atkSplashBuff), ("atkCriticalOddBuff", x.atkCriticalOddBuff),
            ("atkCriticalTimesBuff", x.atkCriticalTimesBuff), ("missBuff", x.missBuff), ("moraleBuff", x.moraleBuff), ("rageBuff", x.rageBuff),
            ("unitedBuff", x.unitedBuff),
            .. Names.Units.SelectMany((name, type) => new[] { (name + "HealthBuff", x.unitHealthBuff[type]), (name + "AtkBuff", x.unitAtkBuff[type]) }),
        ];
        foreach (var (name, value) in factors) xDebug.Log($"BUFF FINAL {x.username} {name} {value}");
    }

    /// <summary>Adds the council's bonus to the attack of soldiers who are sent to the world's cities.</summary>
    public virtual void updateUnitAttack(XSONObject record)
    {
        var buff = getWorldWarBuff();
        if (i.allowDebug) xDebug.Log(buff == 0 ? "*********** getWorldWarBuff=0" : "*********** getWorldWarBuff= " + buff);
        if (buff == 0) return;
        foreach (var type in Names.Units)
        {
            var soldiers = record["units"][type];
            soldiers.SetField("atk", Round.ToInt(soldiers["atk"].GetNumber() * (1 + buff)));
        }
    }
}
