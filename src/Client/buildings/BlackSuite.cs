/*
 * Gives a new building's record its fields for training and marching, which start idle at false or
 * 0, and calls checkMarch whenever the timer is due.
 */
namespace Quorvel.Client;

/// <summary>Where spies are trained and sent from.</summary>
public class BlackSuite : Building
{
    protected override bool countsHighest => false;

    public override void timerUpdate()
    {
        if (isDue(ref timer, 1)) checkMarch();
    }

    /// <summary>Spies on their way may have arrived.</summary>
    public virtual void checkMarch() { }

    protected override void addWork(XSONObject made)
    {
        made.AddField("training", false);
        foreach (var name in (ReadOnlySpan<string>)["trainingAmount", "harvestTime", "currentAmount"]) made.AddField(name, 0);
        made.AddField("marching", false);
        foreach (var name in (ReadOnlySpan<string>)["marchUntil", "marchValue", "marchSpy"]) made.AddField(name, 0);
    }

    /// <summary>
    /// Readers of this limit must use the key exactly as spelled here.
    /// </summary>
    protected override void addStock(XSONObject made) => made.AddField("maxUnitQuene", 20);
}
