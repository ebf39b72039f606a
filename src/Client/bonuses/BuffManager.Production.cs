namespace Quorvel.Client;

/// <summary>What speeds up production, as shares to add to an amount, and what makes training cheaper.</summary>
public partial class BuffManager
{
    /// <summary>What a brotherhood gives its members, in the order of its records from "1".</summary>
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

    /// <summary>Looks at what the council and the brotherhood give now. What hasn't changed is left as it is.</summary>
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
    /// The strength with which strategies count in battles. A strategy whose original strength isn't known, as on the server, stays as it is.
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

    /// <summary>The factor for the time sand that soldiers cost. The council's discount and the king's don't add up.</summary>
    public virtual float getTSTrainBuff() => left(Math.Max(resources.Int("trainTimesandPolicyReduce"), kingPolicyBuff.Int("trainTSBuff")));
    public virtual bool isTSTrainBuffValid() => getTSTrainBuff() < 1;

    /// <summary>What isn't free stays so, unless the discount is complete.</summary>
    public virtual int getTSTrainFinal(int cost) => getTSTrainBuff() is > 0 and var buff && cost != 0 ? Math.Max(1, Round.ToInt(cost * buff)) : 0;

    public virtual float getCasinoBuff() => resources.Int("betPolicyBonus") / 100f;

    /// <summary>What a reward of that value becomes with the bonuses.</summary>
    public virtual long getCasinoResourceFinal(long reward)
    {
        var factor = Math.Round(1.0 + getCasinoBuff(), 4);
        if (i.allowDebug) xDebug.Log($"****** getCasinoResourceFinal {factor}");
        return Round.ToLong(reward * factor);
    }

    // A boost of time sand or of what learning takes adds twice the amount, one of money or material once.
    public virtual float getTimesandDoubleBuff() => isBoosted("timeSand") ? 2 : 0;
    public virtual float getCivResDoubleBuff() => isBoosted("civilizationRes") ? 2 : 0;
    public virtual float getMoneyDoubleBuff() => isBoosted("money") ? 1 : 0;
    public virtual float getMaterialDoubleBuff() => isBoosted("material") ? 1 : 0;

    public virtual float getTimesandProductBuff() => getTimesandDoubleBuff();
    public virtual float getCivResProductBuff() => getCivResDoubleBuff() + getCivBroBuff() + getKingCivBuff();
    public virtual float getMoneyProductBuff() => getMoneyPolicyBuff() + getMoneyDoubleBuff() + getKingMoneyBuff();
    public virtual float getMaterialProductBuff() => getMaterialPolicyBuff() + getMaterialDoubleBuff() + getMaterialBroBuff() + getMaterialKingBuff();

    /// <summary>What the council's policies give to everybody.</summary>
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

    /// <summary>A boost counts through its last second.</summary>
    private bool isBoosted(string resource) => i.d.db.Long("playerInfo", resource, "doubleUntil") is not 0 and var until && secondsTo(until) >= 0;

    private long secondsTo(long moment) => (moment - i.d.serverTime) / 1000;
}
