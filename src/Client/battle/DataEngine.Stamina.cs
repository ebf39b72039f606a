namespace Quorvel.Client;

/// <summary>Attacks on other players cost stamina, which comes back with time. The stamina spent in a day earns rewards.</summary>
public partial class DataEngine
{
    private const int StaminaStages = 9;

    private XSONObject pvpData => player["pvpData"];

    public virtual int getStaminaMax() => d.db.Int("gameSettings", "pvpControl", "maxStamina")
        + (d.serverTime <= player.Long("advancedBuff", "StaminaLimit") ? d.db.Int("gameSettings", "itemControlV2", "StaminaLimit", "effect") : 0);

    public virtual void incStamina(int add) => pvpData.SetField("currentStamina", Math.Min(pvpData.Long("currentStamina") + add, getStaminaMax()));

    /// <summary>How much stamina the player can buy with gems. A booster that raises his limit doesn't count here.</summary>
    private int missingStamina => Math.Max(0, d.db.Int("gameSettings", "pvpControl", "maxStamina") - pvpData.Int("currentStamina"));

    public virtual int getPvPStaminaCost() =>
        d.serverTime <= player.Long("advancedBuff", "StaminaUnlimited") ? 0 : d.db.Int("gameSettings", "pvpControl", "battleCost");

    /// <summary>Takes the price of an attack, if the player has that much stamina, and reports the price to the server.</summary>
    public virtual void decAttackStamina()
    {
        var cost = getPvPStaminaCost();
        var paid = pvpData.Long("currentStamina") >= cost ? cost : 0;
        pvpData["currentStamina"].IncNumber(-paid);
        pvpData["usedStamina"].IncNumber(paid);
        noteAttackPrice("stamina", paid);

        var key = Guid.NewGuid().ToString();
        ramSynckeys.SetField(key, d.serverTime);
        sync.follow(() => r.uploadSyncData(Row.Of(("syncKey", key), ("reduceData", Row.Of(("usedStamina", cost))))));
        syncLocalDB();
    }

    public virtual bool isPvPRewardReady()
    {
        for (var stage = 1; stage <= StaminaStages; stage++)
        {
            if (!stageReached(stage)) return false;
            if (!pvpData.Flag($"s{stage}Rewarded")) return true;
        }
        return false;
    }

    /// <summary>How much more stamina the player must spend to get the day's next reward; 0 after the last one.</summary>
    public virtual int getStaminaToReward() =>
        Enumerable.Range(1, StaminaStages).FirstOrDefault(stage => !stageReached(stage)) is > 0 and var next
            ? d.db.Int("gameSettings", "pvpControl", $"s{next}RewardMin") - pvpData.Int("usedStamina") : 0;

    /// <summary>Claims the reward of the lowest stage that the player has reached but hasn't been rewarded for yet.</summary>
    public virtual void claimPvPRewards()
    {
        var stage = Enumerable.Range(1, StaminaStages).FirstOrDefault(stage => stageReached(stage) && !pvpData.Flag($"s{stage}Rewarded"));
        if (stage == 0) return;
        pvpRewards = random.Next(0, 100) <= 50 ? getKingAdvantageItem("", false, false) : getScrollItems();
        pvpData.SetField($"s{stage}Rewarded", true);
        claimRewardInXSONArray(pvpRewards, false);
        sync.setPVPData();
        syncLocalDB();
        u.unsetPopupUI();
        u.showRewards("PVP");
    }

    /// <summary>Called each second: begins a new day when it's time.</summary>
    public virtual void checkPVPData()
    {
        if (pvpData is null || d.serverTime <= pvpData.Long("nextReset")) return;
        pvpData.Set(("nextReset", d.serverTime + PlayersDay), ("usedStamina", 0));
        for (var stage = 1; stage <= StaminaStages; stage++) pvpData.SetField($"s{stage}Rewarded", false);
        syncLocalDB();
        sync.setPVPData();
    }

    private bool stageReached(int stage) => pvpData.Int("usedStamina") >= d.db.Int("gameSettings", "pvpControl", $"s{stage}RewardMin");
}
