namespace Quorvel.Client;

/// <summary>Where the fallen rest, and sometimes don't.</summary>
public class Cemetery : Building
{
    protected override bool countsHighest => false;

    public override void timerUpdate()
    {
        if (isDue(ref timer, 1)) checkHarvest();
    }

    /// <summary>True when those who were summoned have come.</summary>
    public virtual bool checkHarvest() => false;

    protected override void addStock(XSONObject made)
    {
        made.AddField("summoning", false);
        foreach (var name in (ReadOnlySpan<string>)["harvestTime", "summonUntil", "totalLoot"]) made.AddField(name, 0);
    }
}
