namespace Quorvel.Client;

/// <summary>Where the fallen rest until they are summoned as undead soldiers.</summary>
public class Cemetery : Building
{
    protected override bool countsHighest => false;

    public override void timerUpdate()
    {
        if (isDue(ref timer, 1)) checkHarvest();
    }

    /// <summary>Begins to summon the fallen. Returns false if they are already being summoned, or were summoned only seconds ago.</summary>
    public virtual bool summon()
    {
        if (record.Flag("summoning") || i.d.serverTime <= record.Long("summonUntil")) return false;
        record.Set(("summoning", true), ("summonUntil", i.d.serverTime + wait()), ("harvestTime", i.d.serverTime + wait()));
        i.syncLocalDB();
        return true;

        int wait() => i.random.Next(5000, 10_000);
    }

    /// <summary>Adds the fallen to the soldiers when their summoning is over. Returns false until then.</summary>
    public virtual bool checkHarvest()
    {
        if (record.Long("harvestTime") is not (not 0 and var ready) || i.d.serverTime < ready) return false;
        record.Set(("summoning", false), ("harvestTime", 0));
        var units = i.d.db["units"];
        units.SetField("undead", units.Long("undead") + (long)(record.Int("lv") * 0.5f * record.Long("totalLoot")));
        i.sync.setBuilding();
        i.sync.setUnits();
        i.syncLocalDB();
        return true;
    }

    protected override void addStock(XSONObject made)
    {
        made.AddField("summoning", false);
        foreach (var name in (ReadOnlySpan<string>)["harvestTime", "summonUntil", "totalLoot"]) made.AddField(name, 0);
    }
}
