namespace Quorvel.Client;

/// <summary>The spy house: trains spies, and sends them out.</summary>
public partial class BlackSuite : Building
{
    protected override bool countsHighest => false;

    public override string workText => workLeft > 0 ? u.getSpyMarchCountdown() : null;
    public override long workLeft => getMarchCountdownTime();
    public override float workProcess => u.getSpyMarchPercent();

    private int houseLv => buildings.Int("blackSuiteLv");

    public override void timerUpdate()
    {
        if (isDue(ref timer, 1)) checkMarch();
    }

    public virtual int getMaxSpyNumber() => houseLv < 1 ? 0 : levelRow(houseLv).Int("maxSpies");

    public virtual int getCurrentSpyNumber() => houseLv < 1 ? 0 : record.Int("currentAmount");

    /// <summary>How many more spies the house has room for.</summary>
    internal int freePlaces => getMaxSpyNumber() - getCurrentSpyNumber();

    /// <summary>
    /// Fills trainCostData with what the wanted spies cost, whether the player can pay for them, and whether the house has
    /// enough free places. While the house is still being built, nothing is written.
    /// </summary>
    public virtual void getTrainCost(XSONObject trainData, XSONObject trainCostData)
    {
        if (houseLv < 1) return;
        var (row, materialFactor, sandFactor) = (levelRow(houseLv), i.bm.getKingSpyMaterialBuff(), i.bm.getKingSpyTSBuff());
        if (i.allowDebug)
        {
            xDebug.Log(" 训练间谍的资源消耗 buff " + materialFactor);
            xDebug.Log(" 训练间谍的时间消耗 buff " + sandFactor);
        }
        var spies = trainData.Long("trainSpies");
        var material = Round.ToLong(row.Long("trainMaterial") * materialFactor) * spies;
        var sand = Round.ToLong(row.Long("trainTime") * sandFactor) * spies;
        trainCostData.Set(
            ("trainSpies", spies),
            ("totalResourceCost", material), ("totalResourceCostStr", DataEngine.grouped(material)), ("resourceCheck", i.held("material") >= material),
            ("totalTimeSandCost", sand), ("totalTimeSandCostStr", DataEngine.grouped(sand)), ("timeSandCheck", i.held("timeSand") >= sand),
            ("totalPopulationCost", spies), ("totalPopulationCostStr", DataEngine.grouped(spies) + "/" + DataEngine.grouped(freePlaces)), ("populationCheck", freePlaces >= spies));
    }

    /// <summary>Pays for spies and adds them at once, if <see cref="getTrainCost"/> has noted in trainCostData that the player can have them.</summary>
    public virtual bool train(XSONObject trainCostData)
    {
        xDebug.Log("blackSuite train called --------");
        var spies = trainCostData.Long("trainSpies");
        if (houseLv < 1 || record.Flag("training") || spies <= 0
            || !trainCostData.Flag("resourceCheck") || !trainCostData.Flag("timeSandCheck") || !trainCostData.Flag("populationCheck")) return false;
        xDebug.Log("blackSuite going to train +++++++++++ ");
        record["currentAmount"].IncNumber(spies);
        player["material"]["curPoints"].IncNumber(-trainCostData.Long("totalResourceCost"));
        player["timeSand"]["curPoints"].IncNumber(-trainCostData.Long("totalTimeSandCost"));
        i.incDailyTaskNumber("task14", (int)spies);
        i.sync.setBuilding();
        i.syncLocalDB();
        return true;
    }

    protected override void addWork(XSONObject made)
    {
        made.AddField("training", false);
        foreach (var name in (ReadOnlySpan<string>)["trainingAmount", "harvestTime", "currentAmount"]) made.AddField(name, 0);
        made.AddField("marching", false);
        foreach (var name in (ReadOnlySpan<string>)["marchUntil", "marchValue", "marchSpy"]) made.AddField(name, 0);
    }

    protected override void addStock(XSONObject made) => made.AddField("maxUnitQuene", 20);
}
