using System.Globalization;

namespace Quorvel.Client;

/// <summary>Training takes no time. It costs money and time sand, and the new soldiers need free places in the camps.</summary>
public partial class DataEngine
{
    /// <summary>
    /// Fills trainCostData with the price of the soldiers in trainData. Also notes there whether the player can pay it and has enough free places.
    /// </summary>
    public virtual void getTrainCost(XSONObject trainData, XSONObject trainCostData, bool isRTSTrain)
    {
        var army = isRTSTrain ? player["rts"] : player;
        priceTraining(trainData, trainCostData, army.Long("maxPopulation") - army.Long("currentPopulation"));
    }

    /// <param name="room">How many places are left for new soldiers.</param>
    private void priceTraining(XSONObject trainData, XSONObject trainCostData, long room)
    {
        trainingPrice(trainData, trainCostData);
        var total = 0L;
        foreach (var type in Names.Units)
        {
            var population = trainData.Long(type + "Amount") * getCurrentUnitPopulationByType(type);
            trainCostData.SetField(type + "PopulationCost", population);
            total += population;
        }
        trainCostData.Set(
            ("totalPopulationCost", total), ("totalPopulationCostStr", grouped(total) + "/" + grouped(Math.Max(0, room))),
            ("populationCheck", room - total >= 0));
    }

    public virtual bool train(XSONObject trainCostData)
    {
        if (!pay(trainCostData)) return false;
        player["currentPopulation"].IncNumber(trainCostData.Long("totalPopulationCost"));
        recruit(trainCostData, d.db["units"]);
        incDailyTaskNumber("task1", (int)Names.Units.Sum(type => trainCostData.Long(type + "Amount")));
        sync.setBuilding();
        sync.setUnits();
        syncLocalDB();
        // Battles are fought with the soldiers that the server knows of.
        tellSoon();
        noteTraining("TrainCost", trainCostData);
        return true;
    }

    /// <summary>Trains soldiers for the real-time arenas. They are separate from the city's army.</summary>
    public virtual bool rtsTrain(XSONObject trainCostData)
    {
        if (!pay(trainCostData)) return false;
        player["rts"]["currentPopulation"].IncNumber(trainCostData.Long("totalPopulationCost"));
        recruit(trainCostData, player["rts"]["units"]);
        syncLocalDB();
        noteTraining("RTSTrainCost", trainCostData);
        return true;
    }

    private void trainingPrice(XSONObject wanted, XSONObject cost)
    {
        foreach (var type in Names.Units) cost.SetField(type + "Amount", wanted.Long(type + "Amount"));

        var (money, factor) = (0L, bm.getKingTrainMoneyBuff());
        foreach (var type in Names.Units)
        {
            var price = Round.ToLong(d.db.Long("units", type, "price") * wanted.Long(type + "Amount") * factor);
            cost.SetField(type + "ResourceCost", price);
            money += price;
        }
        cost.Set(
            ("totalResourceCost", money), ("totalResourceCostStr", grouped(money)), ("resourceCheck", held("money") >= money));

        var sand = 0L;
        foreach (var type in Names.Units)
        {
            var time = d.db.Long("units", type, "trainTime") * wanted.Long(type + "Amount");
            cost.SetField(type + "TimeSandCost", time);
            sand += time;
        }
        var reduced = bm.isTSTrainBuffValid() ? bm.getTSTrainFinal((int)Math.Min(int.MaxValue, sand)) : sand;
        cost.Set(
            ("totalTimeSandCostOriginal", sand), ("TSTrainBuffValid", bm.isTSTrainBuffValid()), ("totalTimeSandCost", reduced),
            ("totalTimeSandCostOriginalStr", grouped(sand)), ("totalTimeSandCostStr", grouped(reduced)),
            ("timeSandCheck", held("timeSand") >= reduced));
    }

    /// <summary>
    /// Takes the price, if the player can pay it and has enough free places. If the cost has no "populationCheck", no places are needed.
    /// </summary>
    private bool pay(XSONObject cost)
    {
        var isMet = cost.Flag("resourceCheck") && cost.Flag("timeSandCheck") && cost.At("populationCheck") is not { b: false };
        if (allowDebug) xDebug.Log(isMet ? "what what ><" : "what what ~~~~ <>");
        if (!isMet) return false;
        player["money"]["curPoints"].IncNumber(-cost.Long("totalResourceCost"));
        player["timeSand"]["curPoints"].IncNumber(-cost.Long("totalTimeSandCost"));
        return true;
    }

    private static void recruit(XSONObject cost, XSONObject units)
    {
        foreach (var type in Names.Units) units[type]["own"].IncNumber(cost.Long(type + "Amount"));
    }

    private void noteTraining(string category, XSONObject cost)
    {
        analysisEvent(category, "Train", "Money", cost.Long("totalResourceCost"));
        analysisEvent(category, "Train", "TimeSand", cost.Long("totalTimeSandCost"));
    }

    internal static string grouped(long number) => number.ToString("#,0", CultureInfo.InvariantCulture);
}
