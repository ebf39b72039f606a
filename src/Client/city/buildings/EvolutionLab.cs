namespace Quorvel.Client;

/// <summary>The building in which civilizations are learned. It also produces the points that they cost.</summary>
public class EvolutionLab : Building
{
    /// <summary>Seconds counted toward the next check for new and finished civilizations.</summary>
    public float tickTimer;

    /// <summary>The lab's level at the last check for civilizations that can be learned.</summary>
    public int lv;

    protected override bool countsHighest => false;

    public override string workText => u.getUpgradingCivilizationID() is { Length: > 0 } ? u.getCivilizationCountdownWithName() : null;
    public override long workLeft => u.getCivilizationTimeLeft();
    public override float workProcess => u.getCivilizationCountdownProcess();

    public override void timerUpdate()
    {
        if (isDue(ref timer, 60)) checkAutoProduce();
        if (!isDue(ref tickTimer, 1)) return;
        checkUnlock();
        checkEvolution();
    }

    public virtual void checkAutoProduce()
    {
        if (record.Int("lv") < 1) return;
        i.earn("civilizationRes", output(1, i.bm.getCivResProductBuff()));
        showIncome("civilizationRes");
    }

    /// <summary>Opens the civilizations that can be learned now.</summary>
    public virtual void checkUnlock()
    {
        lv = record.Int("lv");
        var opened = false;
        for (var number = 1; number <= i.d.db["civilizations"].Count; number++)
        {
            var terms = new CivilizationTerms(i, number);
            if (!terms.exists || terms.isOpen || lv < terms.labLv || !terms.hasBefore) continue;
            civilization(number).SetField("unlocked", 1);
            opened = true;
        }
        if (opened) i.sync.setCivilizations();
    }

    /// <summary>Pays for a civilization and begins to learn it. Several may be learned at once.</summary>
    /// <param name="index">The civilization's number.</param>
    public virtual void evolve(string index)
    {
        var name = "civilization" + index;
        var terms = new CivilizationTerms(i, name);
        if (!terms.exists || terms.isRunning) return;
        if (i.allowDebug) xDebug.Log(" 文明进化的时间buff " + i.bm.getKingEvolveTimeBuff());
        if (i.decCivilizationRes(terms.price))
        {
            i.d.db["civilizations"][name].Set(("upgrading", true), ("upgradeUntil", i.d.serverTime + terms.seconds * 1000));
            i.sync.setCivilizations();
            i.refreshUpgradingCivilizationID();
        }
        i.syncLocalDB();
    }

    /// <summary>Finishes each civilization whose time is up. Those that ended while the player was away are announced together.</summary>
    public virtual void checkEvolution()
    {
        const int InOneMessage = 5;
        List<string> known = null;
        for (var number = 1; number <= i.d.db["civilizations"].Count; number++)
        {
            if (civilization(number) is not { } learned || !learned.Flag("upgrading") || i.d.serverTime < learned.Long("upgradeUntil")) continue;
            finish(number, learned);
            (known ??= []).Add(number.ToString());
        }
        if (known is null) return;
        foreach (var some in known.Chunk(InOneMessage)) u?.tellLearned(some);
    }

    private void finish(int number, XSONObject learned)
    {
        learned.Set(("upgrading", false), ("upgradeUntil", 0), ("curStat", 1));
        getEvolutionBonus(number);
        i.incExp(i.d.db.Long("Civilizations", CivilizationTerms.NameOf(number), "expGained"));
        i.sync.setCivilizations();
        i.syncLocalDB();
        i.refreshUpgradingCivilizationID();
        i.updateQuests();
    }

    /// <summary>Makes soldiers stronger, because their people have learned a civilization.</summary>
    /// <param name="index">The civilization's number.</param>
    public virtual void getEvolutionBonus(int index)
    {
        if (CivilizationBonus.Of(index) is not { } bonus) return;
        foreach (var type in bonus.Soldiers) i.d.db["units"][type][bonus.Stat].IncNumber(bonus.Gain);
        i.sync.setUnits();
        i.tellSoon();
    }

    private XSONObject civilization(int number) => i.d.db.At("civilizations", CivilizationTerms.NameOf(number));

    protected override void onPlaced() => setRoom(levelRow(1));

    protected override void onLevel(int lv, XSONObject row) => setRoom(row);

    private void setRoom(XSONObject row) => player["civilizationRes"].SetField("maxPoints", row.Long("maxCivRes"));
}
