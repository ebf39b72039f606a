/*
 * Raises the brotherhood's barracks by one level and tells the server the outcome. The getters
 * read the price of the next level from the table "Barrack", while "barrack" in lower case holds
 * the present state; "Units" and "units" differ in the same way. upgradeBroBarrack checks the
 * conditions, pays, raises the level, strengthens the soldiers that the level unlocks, and sends
 * the new values. Its order matters, because many of these values depend on the current level or
 * phase.
 */
namespace Quorvel.Client;

/// <summary>The brotherhood's barracks: each new level allows more soldiers, and makes one type of soldier stronger.</summary>
public partial class DataEngine
{
    public virtual int getBroBarrackLv() => brotherhood.Int("barrackLv");
    public virtual int getBroBarrackUpgradeMaterial() => nextBroBarrack.Int("buildMaterial");
    public virtual int getBroBarrackUpgradeTimeSand() => nextBroBarrack.Int("buildTime");
    public virtual int getBroBarrackUpgradeBrotherhoodLv() => nextBroBarrack.Int("unlockBrotherhoodLv");

    /// <summary>The data of the barracks' next level; null at the highest level.</summary>
    internal XSONObject nextBroBarrack => brotherhood.At("Barrack", "lv" + (getBroBarrackLv() + 1));

    public virtual void upgradeBroBarrack()
    {
        if (nextBroBarrack is not { } next)
        {
            xDebug.LogError("The brotherhood's barracks can't be upgraded: they are at the highest level");
            return;
        }
        // The costs are read before the level rises, as the getters always look one level ahead.
        // At level 4 they read "lv5"; after the increment below they would read "lv6".
        var (level, material, timeSand) = (getBroBarrackUpgradeBrotherhoodLv(), getBroBarrackUpgradeMaterial(), getBroBarrackUpgradeTimeSand());
        xDebug.LogError($"broMaterialNeeded {material} broMaterial {getBrotherhoodMaterial()} broTimeSandNeeded {timeSand} broTimeSand {getBrotherhoodTimeSand()}");
        // Funds that exactly equal the cost are enough. Nothing has been changed yet, so a refusal
        // leaves the record as it was.
        if (getBrotherhoodLv() < level || getBrotherhoodMaterial() < material || getBrotherhoodTimeSand() < timeSand || !isPresident())
        {
            xDebug.LogError($"The brotherhood's barracks can't be upgraded: level {getBrotherhoodLv()} of {level}, president: {isPresident()}");
            return;
        }

        var own = brotherhood;
        own["material"].IncNumber(-material);
        own["timeSand"].IncNumber(-timeSand);
        own["barrackLv"].IncNumber(1);
        // The level is stored twice, and both copies must rise together; getBroBarrackLv reads
        // only the other one.
        own["barrack"]["currentLv"].IncNumber(1);
        // The request contains the population as it was before the new soldiers were unlocked.
        var population = updateBroCurrentPopulation();
        own["barrack"].SetField("maxPopulation", next.Int("maxPopulation"));

        var name = next.Text("unlockUnit");
        var type = own.Text("Units", name, "unitType");
        var soldiers = own["units"][type];
        soldiers.SetField("unitPhase", own.Int("Units", name, "unitPhase"));
        // Attack and health are added to what the type already has, whereas the phase is replaced:
        // 50 attack and a unit with 20 give 70.
        soldiers["atk"].IncNumber(d.db.Int("Units", name, "atk"));
        soldiers["health"].IncNumber(d.db.Int("Units", name, "health"));
        updateBroUnitStar(name, type);
        // The price is calculated from attack and health, so it must follow their increase.
        updateUnitPrice(own);
        updateUnitTrainTime(own);

        // Material and time sand are sent as the amounts spent, but level, attack, health, price
        // and training time as the new totals.
        r.brotherhoodBarrackUpgrade(Row.Of(
            ("material", material), ("timeSand", timeSand), ("newLv", getBroBarrackLv()), ("maxPopulation", next.Int("maxPopulation")), ("currentPopulation", population),
            ("unitType", type), ("unitPhase", soldiers.Int("unitPhase")), ("atk", soldiers.Int("atk")), ("health", soldiers.Int("health")),
            ("price", soldiers.Int("price")), ("trainTime", soldiers.Int("trainTime"))));
    }
}
