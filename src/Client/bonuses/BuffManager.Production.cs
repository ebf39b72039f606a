namespace Quorvel.Client;

/// <summary>What speeds up production (a bonus of 0.15 adds 15 percent), and what makes training cheaper.</summary>
public partial class BuffManager
{
    /// <summary>The bonuses that a brotherhood gives its members. Its records number them in this order, beginning with "1".</summary>
    private static readonly string[] memberBuffs =
    [
        "alchemyBroBonus", "WaterBaitBroBonus", "materialBroBonus", "WaterFlankBroBonus", "civilizationBroBonus", "FireHumanwaveBroBonus", "FireStormBroBonus",
        "WindBlitzBroBonus", "WindMissBroBonus", "AirDeceptionBroBonus", "AirDistractionBroBonus", "EarthAmbushBroBonus", "EarthCoverBroBonus",
    ];

    private static readonly string[] memberBuffIDs = [.. Enumerable.Range(1, memberBuffs.Length).Select(number => number.ToString())];

    private static readonly Dictionary<string, string> strategyBonuses = Names.Strategies.ToDictionary(name => name, name => name + "BroBonus");

    public virtual void updateKingBuff()
    {
        kingPolicyBuff = i.getKingAdvantageFullBuff("policy");
        kingEquipmentBuff = i.getKingAdvantageFullBuff("equipment");
    }

    /// <summary>Updates the bonuses from the council and the brotherhood.</summary>
    public virtual void updateResourceBuff()
    {
        var policies = i.d.db.At("councils", "current", "policies");
        note("trainTimesandPolicyReduce", inForce("policy16") ? policies.Long("policy16", "funcNum") : given("policy2"));
        note("betPolicyBonus", given("policy6"));
        note("materialPolicyBonus", given("policy10"));
        note("moneyPolicyBonus", given("policy12"));

        var ministry = i.d.db.Int("buildings", "foreignMinistryLv");
        var buffs = i.isPlayerInBrotherhood() ? i.d.db.At("brotherhood", "memberBuff") : null;
        for (var at = 0; at < memberBuffs.Length; at++)
        {
            var buff = buffs.At(memberBuffIDs[at]);
            note(memberBuffs[at], ministry < buff.Int("unlockForeignMinistryLv") ? 0 : buff.Long("factor") * buff.Long("curLv"));
        }
        updateStrategies();

        bool inForce(string policy) => policies.Int(policy, "status") == 1;
        long given(string policy) => inForce(policy) ? policies.Long(policy, "funcNum") : 0;
    }

    /// <summary>
    /// Works out how strong each strategy is in battles: its original strength plus the brotherhood's bonus. Where the original strength isn't known,
    /// as on the server, nothing changes.
    /// </summary>
    public virtual void updateStrategies()
    {
        var changed = false;
        foreach (var name in Names.Strategies)
        {
            var strategy = i.d.db.At("strategies", name);
            if (strategy.At("raw") is not { IsNumber: true } raw) continue;
            var strength = Round.ToLong((long)raw.GetNumber() * (1 + getStrategyBroBuff(name)));
            if (strategy.Long("strength") == strength) continue;
            strategy.SetField("strength", strength);
            changed = true;
        }
        if (changed) i.tellStrategies();
    }

    private void note(string bonus, long value)
    {
        if (resources.At(bonus) is not { } known || known.GetNumber() != value) resources.SetField(bonus, value);
    }

    public virtual float getStrategyBroBuff(string strategyIndex)
    {
        if (strategyBonuses.TryGetValue(strategyIndex, out var bonus)) return resources.Int(bonus) / 10_000f;
        xDebug.LogError("getStrategyBroBuff unknown strategyIndex" + strategyIndex);
        return 0;
    }

    /// <summary>The factor for the time sand that soldiers cost. Of the council's discount and the king's, only the larger one counts.</summary>
    public virtual float getTSTrainBuff() => left(Math.Max(resources.Int("trainTimesandPolicyReduce"), kingPolicyBuff.Int("trainTSBuff")));
    public virtual bool isTSTrainBuffValid() => getTSTrainBuff() < 1;

    /// <summary>A discount makes training free only if it is 100 percent.</summary>
    public virtual int getTSTrainFinal(int cost) => getTSTrainBuff() is > 0 and var buff && cost != 0 ? Math.Max(1, Round.ToInt(cost * buff)) : 0;

    public virtual float getCasinoBuff() => resources.Int("betPolicyBonus") / 100f;

    /// <summary>The given reward plus the council's bonus. Chests use this, too.</summary>
    public virtual long getCasinoResourceFinal(long reward)
    {
        var factor = Math.Round(1.0 + getCasinoBuff(), 4);
        if (i.allowDebug) xDebug.Log($"****** getCasinoResourceFinal {factor}");
        return Round.ToLong(reward * factor);
    }

    // A boost adds 200 percent to time sand and civilization points, but 100 percent to money and material.
    public virtual float getTimesandDoubleBuff() => isBoosted("timeSand") ? 2 : 0;
    public virtual float getCivResDoubleBuff() => isBoosted("civilizationRes") ? 2 : 0;
    public virtual float getMoneyDoubleBuff() => isBoosted("money") ? 1 : 0;
    public virtual float getMaterialDoubleBuff() => isBoosted("material") ? 1 : 0;

    public virtual float getTimesandProductBuff() => getTimesandDoubleBuff();
    public virtual float getCivResProductBuff() => getCivResDoubleBuff() + getCivBroBuff() + getKingCivBuff();
    public virtual float getMoneyProductBuff() => getMoneyPolicyBuff() + getMoneyDoubleBuff() + getKingMoneyBuff();
    public virtual float getMaterialProductBuff() => getMaterialPolicyBuff() + getMaterialDoubleBuff() + getMaterialBroBuff() + getMaterialKingBuff();

    public virtual float getMoneyPolicyBuff() => resources.Int("moneyPolicyBonus") / 100f;
    public virtual float getMaterialPolicyBuff() => resources.Int("materialPolicyBonus") / 100f;
    public virtual bool isMoneyPolicyBuffValid() => resources.Int("moneyPolicyBonus") > 0;
    public virtual bool isMaterialPolicyBuffValid() => resources.Int("materialPolicyBonus") > 0;

    public virtual float getCivBroBuff() => resources.Int("civilizationBroBonus") / 10_000f;
    public virtual float getMaterialBroBuff() => resources.Int("materialBroBonus") / 10_000f;
    public virtual float getAlchemyBroBuff() => resources.Int("alchemyBroBonus") / 10_000f;

    public virtual float getKingCivBuff() => kingPolicyBuff.Int("civResBuff") / 100f;
    public virtual float getKingMoneyBuff() => kingPolicyBuff.Int("moneyBuff") / 100f;
    public virtual float getMaterialKingBuff() => kingPolicyBuff.Int("materialBuff") / 100f;

    /// <summary>A boost ends one second after its time is up.</summary>
    private bool isBoosted(string resource) => i.d.db.Long("playerInfo", resource, "doubleUntil") is not 0 and var until && secondsTo(until) >= 0;

    private long secondsTo(long moment) => (moment - i.d.serverTime) / 1000;
}
