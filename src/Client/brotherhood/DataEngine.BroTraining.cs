namespace Quorvel.Client;

/// <summary>The president trains soldiers with the brotherhood's funds. The soldiers are ready at once.</summary>
public partial class DataEngine
{
    /// <summary>Calculates what it costs to train a number of soldiers, and whether the brotherhood has the funds and enough free places.</summary>
    /// <param name="trainData">How many soldiers of each type to train.</param>
    /// <param name="trainCostData">Receives the result.</param>
    public virtual void getBroTrainCost(XSONObject trainData, XSONObject trainCostData)
    {
        foreach (var type in Names.Units) trainCostData.SetField(type + "Amount", trainData.Long(type + "Amount"));

        var (money, sand, places) = (0L, 0L, 0L);
        foreach (var type in Names.Units) money += priced(type, "ResourceCost", getBroCurrentUnitPriceByType(type));
        trainCostData.Set(("totalResourceCost", money), ("totalResourceCostStr", grouped(money)), ("resourceCheck", getBrotherhoodMoney() >= money));

        foreach (var type in Names.Units) sand += priced(type, "TimeSandCost", getBroCurrentUnitTimeSandByType(type));
        trainCostData.Set(("totalTimeSandCost", sand), ("totalTimeSandCostStr", grouped(sand)), ("timeSandCheck", getBrotherhoodTimeSand() >= sand));

        foreach (var type in Names.Units) places += priced(type, "PopulationCost", getBroCurrentUnitPopulationByType(type));
        var room = getBroPopulationLeft();
        trainCostData.Set(
            ("totalPopulationCost", places), ("totalPopulationCostStr", grouped(places) + "/" + grouped(room)), ("populationCheck", room - places >= 0));

        long priced(string type, string name, long one)
        {
            var cost = one * trainData.Long(type + "Amount");
            trainCostData.SetField(type + name, cost);
            return cost;
        }
    }

    public virtual bool broTrain(XSONObject trainCostData)
    {
        var isMet = trainCostData.Flag("resourceCheck") && trainCostData.Flag("timeSandCheck") && trainCostData.Flag("populationCheck");
        if (!isMet || brotherhood is not { } own) return false;
        own["money"].IncNumber(-trainCostData.Long("totalResourceCost"));
        own["timeSand"].IncNumber(-trainCostData.Long("totalTimeSandCost"));
        own["barrack"]["currentPopulation"].IncNumber(trainCostData.Long("totalPopulationCost"));
        recruit(trainCostData, own["units"]);
        if (allowDebug) xDebug.Log("trainCostData: " + trainCostData);
        r.brotherhoodTrain(trainCostData.ToBSONObject());
        return true;
    }

    /// <summary>Calculates the soldiers' prices from their attack and health. If no record is given, the player's brotherhood is updated.</summary>
    public virtual void updateBroUnitPrice(XSONObject x = null) => updateUnitPrice(x ?? brotherhood);
}
