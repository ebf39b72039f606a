namespace Quorvel.Client;

/// <summary>Where the people learn, and gain what learning takes.</summary>
public class EvolutionLab : Building
{
    /// <summary>Seconds towards the next look at what is being learned.</summary>
    public float tickTimer;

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
        i.incCivilizationRes(output(1, i.bm.getCivResProductBuff()));
        showIncome("civilizationRes");
    }

    /// <summary>Opens the civilizations that can be learned now.</summary>
    public virtual void checkUnlock() { }

    /// <summary>Ends the learning that is due.</summary>
    public virtual void checkEvolution() { }

    protected override void onPlaced() => setRoom(levelRow(1));

    protected override void onLevel(int lv, XSONObject row) => setRoom(row);

    private void setRoom(XSONObject row) => player["civilizationRes"].SetField("maxPoints", row.Long("maxCivRes"));
}
