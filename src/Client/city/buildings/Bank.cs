namespace Quorvel.Client;

/// <summary>Earns money by itself, and prints a larger sum when the player asks for it. The game's texts call the printing "alchemy".</summary>
public class Bank : Building
{
    private const int PrintSeconds = 4 * 60 * 60;

    /// <summary>
    /// Says how long the alchemy still takes or, when it is done, that the treasury is full. If the treasury has space,
    /// the money is paid out within seconds, and no text is needed.
    /// </summary>
    public override string workText => !record.Flag("printing") ? null
        : workLeft > 0 ? u.getBankPrintTimeLeft(record)
        : new StoreRoom(i, "money").free > 0 ? null : i.lng.getText("TreasuryFull");
    public override long workLeft => record.Long("harvestTime") - i.d.serverTime;
    public override float workProcess => u.getBankPrintProcess(record);

    /// <summary>How many milliseconds alchemy takes. The king's bonus shortens it.</summary>
    internal static long PrintTime(DataEngine i) => Round.ToLong(i.bm.getKingAlchemyTimeBuff() * PrintSeconds) * 1000;

    // A random start keeps the banks from all paying in the same frame.
    public override void OnStarted() => timer = Stage.Random.NextSingle() * 3;

    public override void timerUpdate()
    {
        if (!isDue(ref timer, 3)) return;
        checkAutoProduce();
        if (checkHarvest()) i.sync.setBuilding();
    }

    public virtual void checkAutoProduce()
    {
        if (record.Int("lv") < 1) return;
        i.earn("money", output(20, i.bm.getMoneyProductBuff()));
        showIncome("money");
    }

    /// <summary>Begins to print. Returns false if the bank is already printing, or isn't built yet.</summary>
    public virtual bool print()
    {
        var lv = record.Int("lv");
        if (record.Flag("printing") || lv < 1) return false;
        record.Set(
            ("printing", true), ("harvestTime", i.d.serverTime + PrintTime(i)),
            ("harvestMoney", Round.ToLong(levelRow(lv).Long("print") * (1 + i.bm.getAlchemyBroBuff()))));
        i.setDailyTaskNumber("task18", 1);
        i.syncLocalDB();
        return true;
    }

    /// <summary>Pays out as much of the printed money as the treasury can hold. Returns false if nothing was paid.</summary>
    public virtual bool checkHarvest()
    {
        if (i.harvest(record) == 0) return false;
        i.syncLocalDB();
        showIncome("money", 12);
        u?.flyGoods(Object, "money");
        Stage.Sound.PlayOnce("coins");
        return true;
    }

    protected override void addWork(XSONObject made)
    {
        made.With(("printing", false), ("harvestTime", 0), ("harvestMoney", 0));
    }

    protected override void addStock(XSONObject made) => made.AddField("auto", 100);
}
