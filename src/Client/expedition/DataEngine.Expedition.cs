namespace Quorvel.Client;

/// <summary>Once a day, the player can send an expedition. Its army fights one opponent after another, and none of its soldiers come back.</summary>
public partial class DataEngine
{
    private const int DailyShortcuts = 6, CampsFull = 5;

    private XSONObject expedition => player["expedition"];

    /// <summary>Once a day, resets the number of times that the player has paid to end the pause between two expeditions.</summary>
    public virtual void checkExpeditionReset()
    {
        if (!isDayOver(expedition, "nextReset")) return;
        expedition.SetField("gemResetTimes", 0);
        sync.setExpedition();
    }

    public virtual void resetExpeditionUnits()
    {
        foreach (var type in Names.Units) expedition["units"].SetField(type, XSONObject.obj.With(("own", 0)));
    }

    public virtual bool isExpeditionAvailable()
    {
        checkExpeditionReset();
        return getExpeditionCountdown() <= 0;
    }

    public virtual long getExpeditionCountdown() => expedition.Long("nextAvailable") - d.serverTime;

    public virtual bool isExpeditionResetAvailable() => expedition.Int("gemResetTimes") < DailyShortcuts;

    /// <summary>Opens the expedition as soon as its opponents are known.</summary>
    public virtual void getExpeditionMatch()
    {
        if (expeditionOppList is not null)
        {
            u.setPopupUI(u.expeditionUI, "");
            return;
        }
        u.waiting = true;
        r.getExpeditionMatch(BSONObject.obj);
    }

    /// <summary>The price in gems for reviving an army of the given value.</summary>
    public virtual int getExpeditionResurrectPrice(int armyValue) =>
        Math.Min(illusionPrice(armyValue), d.db.Int("gameSettings", "itemControl", "ShadowCard", "gemPriceExpeditionMax"));

    public virtual int getWWIllusionPrice(int armyValue)
    {
        var price = illusionPrice(armyValue);
        xDebug.LogError($"原始 价格 {price} armyValue {armyValue} priceRatio {illusionRatio}");
        return Math.Min(price, d.db.Int("gameSettings", "itemControl", "ShadowCard", "gemPriceMax"));
    }

    private float illusionRatio => d.db.Int("gameSettings", "itemControl", "ShadowCard", "gemPriceRatio") / 100f;

    private int illusionPrice(int armyValue) => calcResourceToGem(Round.ToInt(armyValue * illusionRatio), "money");

    /// <summary>
    /// Writes into <paramref name="trainCostData"/> what the soldiers cost, and whether the army has enough space for them.
    /// </summary>
    public virtual void getExpeditionTrainCost(XSONObject trainData, XSONObject trainCostData) => priceTraining(trainData, trainCostData, getExpeditionRoom());

    /// <summary>How much space is left for new soldiers. An expedition's army has five times as much space as the camps.</summary>
    public virtual long getExpeditionRoom() =>
        CampsFull * player.Long("maxPopulation") - Names.Units.Sum(type => expedition.Long("units", type, "own") * getCurrentUnitPopulationByType(type));

    public virtual bool expeditionTrain(XSONObject trainCostData)
    {
        if (!pay(trainCostData)) return false;
        recruit(trainCostData, expedition["units"]);
        saveExpedition();
        noteTraining("ExpeditionTrainCost", trainCostData);
        return true;
    }

    /// <summary>The price in gems for ending the pause between two expeditions. It rises each time that the player pays it on the same day.</summary>
    public virtual int getExpeditionPausePrice() => calcTimeToGem(getExpeditionCountdown() * pauseFactor);

    private int pauseFactor => expedition.Int("gemResetTimes") + 3;

    public virtual void gemRequestClearExpeditionCD()
    {
        var left = getExpeditionCountdown();
        xDebug.LogError($" countdown {left} gemResetTimes {pauseFactor}  getExpeditionCountdown()* gemResetTimes {left * pauseFactor}");
        gemUsageInfo = newGemUsage("clearExpeditionCD", lng.getText("GemRequestGeneral"));
        offerGemUsage(() => getExpeditionPausePrice());
    }

    private void endExpeditionPause()
    {
        expedition.SetField("nextAvailable", 0);
        expedition["gemResetTimes"].IncNumber(1);
        sync.setExpedition();
    }

    private void saveExpedition()
    {
        sync.setExpedition();
        syncLocalDB();
    }
}
