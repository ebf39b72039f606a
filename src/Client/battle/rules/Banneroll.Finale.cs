/*
 * Turns a fought battle into its results. generateBattleFinale refreshes both armies' loss
 * percentages, derives the stars from the defender's losses, and lets the stars decide honor,
 * experience and loot. The steps share one report object, and some read what earlier ones wrote:
 * addRevenue needs the loot fields from addLoot. For kinds of battles that are reported, the
 * report is finally booked in the player's own database. getExpeditionResult uses the same star
 * and loss calculations but books nothing.
 */
namespace Quorvel.Client;

/// <summary>The results of a battle: the report that both sides get or, after an expedition's battle, a short result.</summary>
public partial class Banneroll
{
    /// <summary>Fields of a player's "playerInfo" that are left out of battle reports and of what <see cref="DataEngine.uploadSample"/> sends.</summary>
    public static readonly string[] Secrets = ["password", "permKey", "memKey", "syncKeys"];

    /// <summary>
    /// Left out of the attacker's info only; the defender's info loses just the Secrets. Static
    /// fields are initialized from top to bottom, so Secrets has to stay above this field, or it
    /// would still be null here.
    /// </summary>
    private static readonly string[] unreported = ["king", "transactions", "dailyRewards", "dailyResourceControl", "notice", .. Secrets];

    /// <param name="eta">Seconds until the report takes effect.</param>
    public virtual XSONObject generateBattleFinale(int eta, bool alwaysWin)
    {
        var report = XSONObject.obj;
        // In milliseconds: an eta of 10 becomes 10000.
        var delay = de.allowDebug ? 1000 : eta * 1000;
        if (ignoreShield) report.AddField("ignoreShield", true);
        // Reset so that the next battle of this object doesn't inherit the flag; of the init
        // methods, only initNormalPVP sets it.
        ignoreShield = false;

        // Needed before the stars and percentages are read, because toBattle can end with only
        // lostValue up to date. An army without value counts as entirely lost.
        calcDamagePercentageOfArmy(i);
        calcDamagePercentageOfArmy(o);
        var attackerLost = Round.ToInt(i.lostPercentage * 100);
        // Only the defender's reported percentage is capped. With a cap of 80, a loss of 95
        // percent is reported as 80, but wonStars still uses the full loss.
        report.With(
            ("attackerTotalValue", i.value), ("defenderTotalValue", o.value), ("attackerLostPercentage", attackerLost),
            ("defenderLostPercentage", Math.Min(Round.ToInt(o.lostPercentage * 100), de.d.db.Int("gameSettings", "pvpControl", "maxSingleLostPercentage"))));
        note("attackerLostPercentage", attackerLost);
        report.AddField("bazinga", defender.Flag("battles", "bazinga"));

        // A forced win changes the stars and what follows from them; the soldiers lost still come
        // from the battle as fought.
        var stars = alwaysWin ? 3 : wonStars();
        report.With(("validTimestamp", de.d.serverTime + delay), ("urid", Guid.NewGuid().ToString()), ("stars", stars));
        xDebug.Log($"URID :{report.Text("urid")}");
        addHonor(report, stars);
        addLoot(report, stars);

        var (warValue, population, lost) = losses(i);
        report.With(("warValue", warValue), ("populationRelease", population), ("unitsLost", lost));
        addLent(report, "broUnitsLost", i);
        var defense = losses(o);
        report.With(("defenderWarValue", defense.Value), ("defenderPopulationRelease", defense.Population), ("defenderUnitsLost", defense.Lost));
        // Defenders lose borrowed soldiers only in kinds of battles in which they can be robbed.
        if (kind.robs) addLent(report, "defenderBroUnitsLost", o);

        report.AddField("handled", false);
        kind.addRevenge(report, defender);
        addRevenue(report, warValue);
        addPlayers(report);
        report.AddField("councilAtkBuff", Round.ToInt(de.bm.getWorldWarMatchBuff() * 100));

        if (kind.isReported) book(report, delay);
        return report;
    }

    public virtual XSONObject getExpeditionResult()
    {
        calcDamagePercentageOfArmy(i);
        calcDamagePercentageOfArmy(o);
        var (value, population, lost) = losses(i);
        return XSONObject.obj.With(("stars", wonStars()), ("warValue", value), ("populationRelease", population), ("unitsLost", lost));
    }

    /// <summary>Removes the fallen soldiers from the player's army at once.</summary>
    public virtual void processUnitLost(Army army)
    {
        // Subtracts from the database on each call, so it may run only once per battle. Borrowed
        // soldiers are booked under "broArmy", not under their unit type.
        foreach (var legion in army.legions) de.d.db["units"][legion.sourceType == Legion.Normal ? legion.unitType : "broArmy"]["own"].IncNumber(-legion.totalLost);
    }

    /// <summary>
    /// Counts the star rates reached in order and stops at the first one missed. With rates of 50,
    /// 70 and 90, a loss of 0.75 gives two stars.
    /// </summary>
    private int wonStars()
    {
        var stars = 0;
        while (stars < 3 && o.lostPercentage >= de.getStarRate(stars + 1) / 100f) stars++;
        return stars;
    }

    private void addHonor(XSONObject report, int stars)
    {
        // One star is enough for the attacker to win, and the defender then gets the opposite
        // result. The place is added even for kinds of battles without honor.
        var honor = de.getBattleHonorInfo(de.getPlayerHonor(), defender.Int("battles", "gloryMedals"), stars, false);
        xDebug.Log($"estimateHonor info {honor.ToLogString()}");
        kind.addPlace(report, defender);
        if (!kind.hasHonor) return;
        report.With(
            ("attackerHonorInc", honor.Int(stars >= 1 ? "attackWin" : "attackLose")),
            ("defenderHonorInc", honor.Int(stars >= 1 ? "defenseLose" : "defenseWin")));
    }

    private void addLoot(XSONObject report, int stars)
    {
        var loot = de.getBattleLootInfo(mode, oppID, stars);
        // The same reward is added to both money and material: a reward of 20 turns 100 money and
        // 50 material into 120 and 70.
        var reward = loot.Long("resHonorReward");
        report.With(
            ("oppLootMoney", loot.Long("oppLootMoney")), ("oppLootMoneyWithReward", loot.Long("oppLootMoney") + reward),
            ("moneyLootReduce", loot.Long("moneyLootReduce")), ("oppLootMaterial", loot.Long("oppLootMaterial")),
            ("oppLootMaterialWithReward", loot.Long("oppLootMaterial") + reward), ("materialLootReduce", loot.Long("materialLootReduce")),
            ("oppLootCivRes", loot.Long("oppLootCivRes")), ("civResLootReduce", loot.Long("civResLootReduce")), ("oppLootTimeSand", 0),
            ("oppLootGem", 0));

        var experience = de.getBattleExpInfo(mode, oppID, stars).Long("battleExp");
        report.AddField("expGained", experience);
        note("expGained", experience);
        // Without a star, or in a kind without loot, nothing is drawn, but both fields are still
        // added as empty lists.
        var rolls = stars >= 1 && kind.hasLoot;
        report.With(
            ("lootScrolls", rolls ? de.getScroll(mode, stars) : XSONObject.arr), ("lootItems", rolls ? de.getItem(mode, stars) : XSONObject.arr));
    }

    /// <summary>
    /// Covers the player's own soldiers only; addLent reports borrowed ones. 20 fallen soldiers
    /// with a price of 30 and a population of 2 add 600 to the value and 40 to the population. A
    /// legion without losses is still listed, with 0.
    /// </summary>
    private (long Value, long Population, XSONObject Lost) losses(Army army)
    {
        var (value, population, lost) = (0L, 0L, XSONObject.obj);
        foreach (var legion in army.legions.Where(static legion => legion.sourceType == Legion.Normal))
        {
            lost.AddField(legion.unitType, (int)legion.totalLost);
            value += (long)legion.totalLost * legion.Price;
            population += (long)legion.totalLost * de.getUnitPopulationByTypePhase(legion.unitType, legion.Phase);
        }
        return (value, population, lost);
    }

    private static void addLent(XSONObject report, string field, Army army)
    {
        // initLegions adds at most one borrowed legion, so the first match is enough. Without one,
        // the field is left out.
        if (Array.Find(army.legions, static legion => legion.sourceType != Legion.Normal) is not { } lent) return;
        var lost = XSONObject.arr;
        lost.Add((int)lent.totalLost);
        report.AddField(field, lost);
    }

    private void addRevenue(XSONObject report, long warValue)
    {
        var raw = report.Long("oppLootMoneyWithReward") + report.Long("oppLootMaterialWithReward") + report.Long("oppLootCivRes") * 10;
        // The net gain as a percentage of the value lost: 240 raw and 160 lost give 80 / 160, so
        // 50. Without losses it is set to 100, which avoids a division by zero.
        var ratio = warValue < 1 ? 100 : Round.ToInt((float)(raw - warValue) / warValue * 100);
        report.With(("rawRevenue", raw), ("relativeRevenue", raw - warValue), ("revenueRatio", ratio));
        note("revenueRatio", ratio);
        note("warValue", warValue);
        note("netRevenue", raw - warValue);
    }

    private void addPlayers(XSONObject report)
    {
        report.With(
            ("defenderName", defender.Text("playerInfo", "username")), ("attackerName", de.d.username),
            ("defenderPlayerInfo", without(kind.getFace(defender), Secrets)));
        var info = without(de.d.db["playerInfo"], unreported);
        if (de.isPlayerInBrotherhood())
            foreach (var name in new[] { "brotherhoodName", "brotherhoodIcon", "brotherhoodNation" }) info.SetField(name, de.d.db.Text("brotherhood", name));
        // Both sides' units are shown as they were before the fight: the attacker's from the copy
        // made in setUp, the defender's from his record, which the rounds don't change.
        report.With(
            ("attackerPlayerInfo", info), ("attackerUnits", attackerUnitsCache.ToXSONObject()), ("defenderUnits", defender["units"].deepClone()),
            ("mode", mode), ("oppID", oppID));
        kind.addSides(report);

        static XSONObject without(XSONObject record, string[] names)
        {
            // Names are removed from a clone; otherwise the password and keys would vanish from
            // the live records.
            var copy = record.deepClone();
            copy.path = null;
            foreach (var name in names) copy.RemoveField(name);
            return copy;
        }
    }

    private void book(XSONObject report, int delay)
    {
        var battles = de.d.db["battles"];
        battles["attackReports"].Add(report);
        battles["battleCount"].IncNumber(1);
        // matchBattlingTime is a duration in milliseconds, while matchBattlingUntil is a point in
        // server time.
        battles.Set(("matchBattling", true), ("matchBattlingTime", delay), ("matchBattlingUntil", de.d.serverTime + delay));
    }

    private void note(string label, long value) => de.analysisEvent("BNRL", "", label, value);
}
