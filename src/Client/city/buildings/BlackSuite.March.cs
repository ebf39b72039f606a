using System.Globalization;

namespace Quorvel.Client;

/// <summary>The march of the spies. All who are at home set out together. The city gets what they find, but they never return.</summary>
public partial class BlackSuite
{
    private const int MarchSeconds = 4 * 60 * 60;
    private const string Waiting = "waitingLoot";

    public virtual bool isMarching() => record.Flag("marching");

    public virtual bool canMarch() => !isMarching() && getCurrentSpyNumber() > 0;

    /// <summary>The value of the spies at home, calculated from what they cost. The higher it is, the more they find on a march.</summary>
    public virtual long getMarchValue() =>
        levelRow(houseLv) is { } row ? getCurrentSpyNumber() * (row.Long("trainMaterial") + 3 * row.Long("trainTime")) : 0;

    /// <summary>How many seconds a march lasts, reduced by the king's bonus.</summary>
    public virtual long getMarchSeconds() => i.allowDebug ? 1 : Round.ToLong(i.bm.getKingSpyMarchTimeBuff() * MarchSeconds);

    public virtual bool march()
    {
        if (!canMarch()) return false;
        if (i.allowDebug) xDebug.Log(" 间谍出征时间 buff " + i.bm.getKingSpyMarchTimeBuff());
        record.Set(
            ("marching", true), ("marchUntil", i.d.serverTime + getMarchSeconds() * 1000), ("marchValue", getMarchValue()),
            ("marchSpy", getCurrentSpyNumber()), ("currentAmount", 0));
        i.sync.setBuilding();
        i.syncLocalDB();
        return true;
    }

    /// <summary>Milliseconds until the march ends; 0 while no spies are on the way.</summary>
    public virtual long getMarchCountdownTime() => isMarching() ? Math.Max(0, record.Long("marchUntil") - i.d.serverTime) : 0;

    /// <summary>Ends a march when its time is up. Loot that doesn't fit into the city's stores waits in this building until it does.</summary>
    public virtual void checkMarch()
    {
        if (isMarching() && i.d.serverTime >= record.Long("marchUntil")) endMarch();
        else if (record.At(Waiting) is { } left && bringIn(left) > 0) i.sync.setBuilding();
    }

    /// <summary>Whether some of the spies' loot is still waiting here until the stores have room for it.</summary>
    public bool keeps(string resource) => record.At(Waiting)?.HasField(resource) == true;

    /// <summary>Ends the march and pays out the loot. The end is recorded first, so that nothing is paid twice.</summary>
    private void endMarch()
    {
        record.Set(("marching", false), ("marchUntil", 0));
        var loot = SpyLoot.Draw(i, record.Long("marchValue"));
        var waiting = record.At(Waiting) ?? XSONObject.obj;
        record.SetField(Waiting, waiting);
        foreach (var (resource, amount) in loot.Stores) waiting.SetField(resource, waiting.Long(resource) + amount);
        var booked = new SpyLoot(bringIn(waiting, "money"), bringIn(waiting, "civilizationRes"), bringIn(waiting, "timeSand"), loot.Gems);
        string[] noRoom = [.. waiting.keys];
        i.incGem(loot.Gems);
        i.d.db["battles"]["attackReports"].Add(report(booked, noRoom));
        i.analysisEvent("gemFromSpy", "", "", loot.Gems);
        i.sync.setBuilding();
        i.sync.setSpyReports();
        i.syncLocalDB();
        u?.tellSpyLoot(Object, booked, noRoom);
    }

    private long bringIn(XSONObject waiting)
    {
        var booked = 0L;
        for (var at = waiting.Count - 1; at >= 0; at--) booked += bringIn(waiting, waiting.keys[at]);
        if (waiting.Count == 0) record.RemoveField(Waiting);
        return booked;
    }

    private long bringIn(XSONObject waiting, string resource)
    {
        var (amount, booked) = (waiting.Long(resource), i.earn(resource, waiting.Long(resource)));
        if (booked == amount) waiting.RemoveField(resource);
        else if (booked > 0) waiting.SetField(resource, amount - booked);
        return booked;
    }

    private XSONObject report(SpyLoot loot, string[] noRoom) => XSONObject.obj.With(
        ("mode", "spyMarch"), ("oppLootMoney", loot.Money), ("oppLootMoneyWithReward", loot.Money), ("oppLootMaterial", 0), ("oppLootMaterialWithReward", 0),
        ("oppLootCivRes", loot.CivilizationRes), ("oppLootTimeSand", loot.TimeSand), ("oppLootGem", loot.Gems), ("lostSpy", record.Long("marchSpy")),
        ("validTimestamp", i.d.serverTime), ("urid", i.d.serverTime.ToString(CultureInfo.InvariantCulture)), ("stars", 3), ("expGained", 0), ("handled", true), ("noRoom", Row.List(noRoom).ToXSONObject()),
        ("defenderPlayerInfo", XSONObject.obj), ("msg", "Your spy march has finished!"));
}
