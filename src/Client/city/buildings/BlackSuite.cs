namespace Quorvel.Client;

/// <summary>Where spies are trained and sent from.</summary>
public class BlackSuite : Building
{
    protected override bool countsHighest => false;

    public override string workText => record.Flag("marching") ? u.getSpyMarchCountdown() : null;
    public override long workLeft => getMarchCountdownTime();
    public override float workProcess => u.getSpyMarchPercent();

    public override void timerUpdate()
    {
        if (isDue(ref timer, 1)) checkMarch();
    }

    public virtual int getMaxSpyNumber() => i.d.db.Int("Buildings", type, "lv" + buildings.Int("blackSuiteLv"), "maxSpies");

    public virtual int getCurrentSpyNumber() => buildings.Int("blackSuiteLv") < 1 ? 0 : record.Int("currentAmount");

    /// <summary>Milliseconds until the spies are back; 0 while none are on their way.</summary>
    public virtual long getMarchCountdownTime() => record.Flag("marching") ? Math.Max(0, record.Long("marchUntil") - i.d.serverTime) : 0;

    /// <summary>Spies on their way may have arrived.</summary>
    public virtual void checkMarch() { }

    protected override void addWork(XSONObject made)
    {
        made.AddField("training", false);
        foreach (var name in (ReadOnlySpan<string>)["trainingAmount", "harvestTime", "currentAmount"]) made.AddField(name, 0);
        made.AddField("marching", false);
        foreach (var name in (ReadOnlySpan<string>)["marchUntil", "marchValue", "marchSpy"]) made.AddField(name, 0);
    }

    protected override void addStock(XSONObject made) => made.AddField("maxUnitQuene", 20);
}
