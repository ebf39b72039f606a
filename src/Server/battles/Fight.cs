/*
 * Works out a battle in one step from the total worth of both armies. The damage to the defender
 * is fixed when the object is created; the stars follow from it, and loot, experience and honor
 * depend on the stars. Report gathers these and both sides' losses into one row. Neither side's
 * record changes here: a caller applies the results, as Raids does with defenderHonorInc.
 */
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// A battle by the armies' worth: who brings more wins more surely, and both lose soldiers. The report holds every field that devices read.
/// </summary>
internal sealed class Fight(World world, BSONObject attacker, BSONObject defender)
{
    /// <summary>
    /// Indexed by stars, from 0 to 3. Even an attack without stars takes a tenth of the possible
    /// loot, but Honor handles that case before it reads this table.
    /// </summary>
    private static readonly double[] loot = [0.1, 0.33, 0.67, 1];

    private static BSONObject Control => GameSettings.All["pvpControl"];

    /// <summary>What the attacked loses, as a share of his army's worth.</summary>
    private readonly double damage = Damage(attacker["units"], defender["units"]);

    /// <summary>
    /// The highest threshold comes first because the first match wins. Unlike the losses, this
    /// damage isn't capped by maxSingleLostPercentage.
    /// </summary>
    public int Stars => (damage * 100) switch
    {
        var percent when percent >= Control["s3Rate"].n => 3,
        var percent when percent >= Control["s2Rate"].n => 2,
        var percent when percent >= Control["s1Rate"].n => 1,
        _ => 0,
    };

    public BSONObject Report(string mode, string opponent, long moneyPercent, long materialPercent)
    {
        // The attacker suffers at half the rate: between armies of equal worth he loses 0.3 and
        // the defender 0.6, unless the cap in Losses is lower.
        var (own, lost) = (Losses(attacker["units"], Damage(defender["units"], attacker["units"]) * 0.5), Losses(defender["units"], damage));
        var honor = Honor();
        var (money, material, civilization) = mode is "arena" ? (0, 0, 0)
            : (Loot("money", "resRobPercent", moneyPercent), Loot("material", "resRobPercent", materialPercent), Loot("civilizationRes", "civRobPercent", 100));
        var revenue = money + material + civilization * 10;
        var report = Row.Of(
            ("attackerTotalValue", Army.Value(attacker["units"])), ("defenderTotalValue", Army.Value(defender["units"])),
            ("attackerLostPercentage", Percent(own.Value, Army.Value(attacker["units"]))),
            ("defenderLostPercentage", Math.Min(Percent(lost.Value, Army.Value(defender["units"])), Control["maxSingleLostPercentage"].n)),
            ("bazinga", false), ("validTimestamp", world.Now + 10_000), ("urid", Guid.NewGuid().ToString()), ("stars", Stars),
            ("oppLootMoney", money), ("oppLootMoneyWithReward", money), ("moneyLootReduce", Percent(money, Held("money"))),
            ("oppLootMaterial", material), ("oppLootMaterialWithReward", material), ("materialLootReduce", Percent(material, Held("material"))),
            ("oppLootCivRes", civilization), ("civResLootReduce", Percent(civilization, Held("civilizationRes"))),
            ("oppLootTimeSand", 0), ("oppLootGem", 0),
            ("expGained", Control["expPerBattle"].n * new[] { 3, 6, 8, 10 }[Stars] / 10),
            ("lootScrolls", BSONObject.arr), ("lootItems", BSONObject.arr),
            ("warValue", own.Value), ("populationRelease", own.Places), ("unitsLost", own.Units),
            ("defenderWarValue", lost.Value), ("defenderPopulationRelease", lost.Places), ("defenderUnitsLost", lost.Units),
            ("handled", false), ("canRevenge", mode == "normal"),
            ("rawRevenue", revenue), ("relativeRevenue", revenue - own.Value), ("revenueRatio", own.Value < 1 ? 100 : (revenue - own.Value) * 100 / own.Value),
            ("attackerName", attacker["playerInfo"]["username"]), ("defenderName", defender["playerInfo"]["username"]),
            ("attackerPlayerInfo", Face(attacker)), ("defenderPlayerInfo", Face(defender)),
            ("attackerUnits", attacker["units"]), ("defenderUnits", defender["units"]),
            ("mode", mode), ("oppID", opponent), ("councilAtkBuff", 0));
        if (mode == "normal") report.AddField("broRevengeRequested", false);
        return mode is "campaign" or "arena" ? report : report.With(("attackerHonorInc", honor.Attacker), ("defenderHonorInc", honor.Defender));
    }

    private (long Attacker, long Defender) Honor()
    {
        var (own, other) = (attacker["battles"]["gloryMedals"].n, defender["battles"]["gloryMedals"].n);
        if (Stars == 0) return (-Math.Clamp(1 + own / Control["BLoseDivisor"].n, 1, 30), 1);
        // If neither side has medals, one star gives 0.33 * 31, cut to 10, and three stars give
        // 31, limited to 30.
        var won = (long)Math.Clamp(loot[Stars] * (31 - (double)own / Control["BWinDivisor"].n + (double)(other - own) / Control["RWinDivisor"].n), 0, 30);
        // A defender with few medals loses less: at half of slowHonorLimit, a win worth 30 costs
        // him 15. He loses at least 1, even if the attacker wins 0.
        return (won, -Math.Max(1, won * Math.Min(other, Control["slowHonorLimit"].n) / Control["slowHonorLimit"].n));
    }

    private long Loot(string resource, string table, long percent)
    {
        var palace = Math.Clamp(defender["playerInfo"]["palaceLv"].n, 1, GameTables.PalaceLevels);
        // With 1000 held, a table rate of 20, no stars and a percent of 50, the loot is 200 * 0.1
        // * 50 / 100 = 10.
        return (long)(Held(resource) * GameSettings.All[table]["th" + palace].n / 100 * loot[Stars] * Math.Clamp(percent, 0, 100) / 100);
    }

    private long Held(string resource) => defender["playerInfo"][resource]?["curPoints"]?.n ?? 0;

    private static long Percent(long part, long whole) => whole < 1 ? 0 : part * 100 / whole;

    private static double Damage(BSONObject strikers, BSONObject struck)
    {
        var (strength, resistance) = ((double)Army.Value(strikers), (double)Army.Value(struck));
        // The attackers' strength is checked first, so two empty armies do each other no damage.
        // An army must be worth about 1.67 times the other to reach 1.
        return strength < 1 ? 0 : resistance < 1 ? 1 : Math.Min(1, 0.6 * strength / resistance);
    }

    private static (BSONObject Units, long Value, long Places) Losses(BSONObject units, double share)
    {
        var (lost, value, places) = (BSONObject.obj, 0L, 0L);
        share = Math.Min(share, Control["maxSingleLostPercentage"].n / 100.0);
        foreach (var name in Names.Units)
        {
            if (units[name]["own"].n < 1) continue;
            // Rounds down for each type, so small groups can escape unharmed: 3 soldiers at a
            // share of 0.3 lose none. Such a type is still listed, with 0.
            var count = (long)(units[name]["own"].n * share);
            lost.AddField(name, count);
            value += count * units[name]["price"].n;
            places += count * GameTables.Population(name);
        }
        return (lost, value, places);
    }

    private static BSONObject Face(BSONObject side)
    {
        // The brotherhood's fields go into a copy, to keep them out of the player's own
        // playerInfo.
        var face = side["playerInfo"].Copy();
        if (side["brotherhood"] is { } badge)
            foreach (var field in badge.keys) face.AddField(field, badge[field]);
        return face;
    }
}
