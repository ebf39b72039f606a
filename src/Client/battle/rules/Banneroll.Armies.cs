/*
 * Builds an Army from a player's record in steps that depend on each other. setUp first fills in
 * strategies and magic, or switches them off for a computer opponent, then updates the army's
 * buffs and calls initLegions, which multiplies the soldiers' base values by those buffs.
 * calcArmyValue comes last because it sums up the finished legions. A buff that changes after
 * initLegions no longer reaches the legions, since their values are worked out once and stored.
 */
namespace Quorvel.Client;

/// <summary>Turns a player's record into an army.</summary>
public partial class Banneroll
{
    public virtual void initStrategy(XSONObject player, Army army)
    {
        var strategies = player["strategies"];
        setStrategies(army, name => new((int)strategies[name]["strength"].GetNumber(), strategies[name]["valid"].GetNumber() == 1));
    }

    public virtual void initZeroStrategy(Army army) => setStrategies(army, _ => new(0, false));

    /// <summary>
    /// Item buffs are added to what the army already holds, so a second call for the same army
    /// would count them twice. setUp calls this once for a new Army.
    /// </summary>
    public virtual void initBuff(XSONObject player, Army army)
    {
        var magics = player["buff"];
        setMagics(army, name => magics[name]["valid"].GetNumber() == 1);
        for (var type = 0; type < Names.Units.Length; type++)
        {
            army.unitAtkBuff[type] += de.getUnitItemAtkBuff(player, Names.Units[type]);
            army.unitHealthBuff[type] += de.getUnitItemHealthBuff(player, Names.Units[type]);
        }
    }

    /// <summary>
    /// Clears only the magic flags; the buffs per unit type stay as they are.
    /// </summary>
    public virtual void initZeroBuff(Army army) => setMagics(army, _ => false);

    private static void setStrategies(Army army, Func<string, Strategy> of)
    {
        army.WaterBait = of("WaterBait");
        army.WaterFlank = of("WaterFlank");
        army.FireHumanwave = of("FireHumanwave");
        army.FireStorm = of("FireStorm");
        army.WindBlitz = of("WindBlitz");
        army.WindMiss = of("WindMiss");
        army.AirDeception = of("AirDeception");
        army.AirDistraction = of("AirDistraction");
        army.EarthAmbush = of("EarthAmbush");
        army.EarthCover = of("EarthCover");
    }

    private static void setMagics(Army army, Func<string, bool> has)
    {
        army.isEarthShake = has("EarthShake");
        army.isIntrepidAssault = has("IntrepidAssault");
        army.isAgileRage = has("AgileRage");
        army.isBattleTrance = has("BattleTrance");
        army.isWarofGod = has("WarofGod");
        army.isFanaticsArmor = has("FanaticsArmor");
        army.isWinterComing = has("WinterComing");
        army.isFogofWar = has("FogofWar");
        army.isPrimalRoar = has("PrimalRoar");
        army.isShadowofFear = has("ShadowofFear");
        army.isLunaBlessing = has("LunaBlessing");
        army.isSonofSun = has("SonofSun");
        army.isVengefulSpirit = has("VengefulSpirit");
        army.isRequiemofSouls = has("RequiemofSouls");
    }

    /// <param name="mode">"attacker" or "defender". A defender may hide some of his soldiers: they are removed from the record.</param>
    public virtual void initLegions(XSONObject player, Army army, string mode)
    {
        var share = mode == "defender" ? Shown(player) : 1;
        if (player.At("playerInfo", "username") is { } name) army.username = name.str;
        var units = player["units"];
        // Borrowed soldiers count only if there are some and their type is known. The check of the
        // type keeps Array.IndexOf below from returning -1, which initLegion would use as an
        // index.
        var lent = units.At("broArmy") is { } borrowed && borrowed.Long("own") > 0 && Names.Units.Contains(borrowed.Text("unitType")) ? borrowed : null;
        if (share < 1)
        {
            // The reduced numbers are written into the record itself, so the report's
            // defenderUnits shows them too. With militaryReduce at 50 the share is 0.5, and 1000
            // soldiers become 500.
            foreach (var type in Names.Units) units[type].SetField("own", Round.ToLong(share * units[type].Long("own")));
            lent?.SetField("own", Round.ToLong(share * lent.Long("own")));
        }
        List<Legion> legions = [];
        // Legions follow the order of Names.Units, with the borrowed one last. The fight draws its
        // random numbers legion by legion, so another order would give another battle.
        for (var type = 0; type < Names.Units.Length; type++)
            if (units[Names.Units[type]] is var soldiers && soldiers.Long("own") > 0) legions.Add(initLegion(soldiers, army, type, Legion.Normal));
        // The number is checked again because a small share can have rounded it to zero.
        if (lent.Long("own") > 0) legions.Add(initLegion(lent, army, Array.IndexOf(Names.Units, lent.Text("unitType")), Legion.Brotherhood));
        army.legions = [.. legions];
    }

    public virtual Legion initLegion(XSONObject soldiers, Army army, int type, string sourceType)
    {
        var legion = new Legion
        {
            unitType = Names.Units[type], type = type, sourceType = sourceType, Phase = soldiers.Int("unitPhase"), Price = soldiers.Int("price"),
            Atk = with("atk", army.unitAtkBuff[type] + army.atkBuff),
            Health = with("health", army.unitHealthBuff[type] + army.healthBuff),
            Def = with("def", army.defBuff),
            Armor = with("armor", army.armorBuff),
            AtkSpeed = with("atkSpeed", army.atkSpeedBuff),
            AtkAccuracy = with("atkAccuracy", army.atkAccuracyBuff),
            AtkSplash = with("atkSplash", army.atkSplashBuff),
            AtkCriticalOdd = with("atkCriticalOdd", army.atkCriticalOddBuff),
            AtkCriticalTimes = with("atkCriticalTimes", army.atkCriticalTimesBuff),
            Miss = with("miss", army.missBuff),
            Morale = with("morale", army.moraleBuff),
            Rage = with("rage", army.rageBuff),
            United = with("united", army.unitedBuff),
        };
        legion.Num = legion.Current = whole(soldiers.Long("own"));
        // The percentage of damage that gets through the armor, so lower is better. With a maximum
        // of 0.5 and 100 armor, it is (1 - 0.5 * 100 / 200) * 100 = 75.
        legion.ArmorEffect = Round.ToInt((1 - de.getConstPercent("ARMOR_EFFECT_MAX") * legion.Armor / (legion.Armor + 100f)) * 100);
        legion.AtkAccuracyEffect = effect(legion.AtkAccuracy);
        legion.AtkSplashMax = effect(legion.AtkSplash);
        // A threshold, not a chance: a draw from 0 to 99 is critical if it reaches this number. 25
        // points give 80, so 20 draws in 100 are critical; 0 points give 100, which no draw
        // reaches.
        legion.AtkCriticalOddMin = Round.ToInt((1 - legion.AtkCriticalOdd / (legion.AtkCriticalOdd + 100f)) * 100);
        legion.MissEffect = effect(legion.Miss);
        legion.MoraleMax = effect(legion.Morale);
        legion.RageMax = effect(legion.Rage);
        legion.UnitedMax = effect(legion.United);
        // Multiplied as long and then capped, so that a huge legion can't wrap around to a
        // negative value.
        legion.value = whole((long)legion.Num * legion.Price);
        return legion;

        // The factor is a full multiplier, not an increase: a base of 200 with a factor of 1.3
        // gives 260, and a factor of 0 gives 0.
        Masked with(string value, float factor) => Round.ToInt(soldiers[value].GetNumber() * factor);

        // Each further point adds less; a hundred points are worth fifty percent.
        static Masked effect(int points) => Round.ToInt(points / (points + 100f) * 100);
    }

    public virtual void calcArmyValue(Army army)
    {
        long value = 0, attack = 0, health = 0, accuracy = 0;
        foreach (var legion in army.legions)
        {
            value += legion.value;
            attack += (long)legion.Num * legion.Atk;
            health += (long)legion.Num * legion.Health;
            accuracy += legion.AtkAccuracyEffect;
        }
        (army.value, army.totalAtk, army.totalHealth) = (whole(value), whole(attack), whole(health));
        var average = accuracy / 100f / army.legionCount;
        // Scales strikes by how much health stands against the army's accurate attack. Health
        // 12000, attack 1000, average accuracy 0.6 and a base of 100 give 12000 / 600 * 0.39 / 100
        // = 0.078. An army without attack or accuracy gets 0.1, which also avoids a division by
        // zero when it has no legions.
        army.validRatio = attack == 0 || accuracy == 0 ? 0.1f : health / (average * attack) * 0.39f / Math.Max(1, de.getConstInt("VALID_RATIO_BASE"));
    }

    /// <summary>Converts a sum to an int. A sum that is too large becomes the largest int.</summary>
    private static int whole(long number) => (int)Math.Clamp(number, int.MinValue, int.MaxValue);
}
