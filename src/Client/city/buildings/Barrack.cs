namespace Quorvel.Client;

/// <summary>Each of its levels brings soldiers of a new kind, and waits until those of the last one have earned their stars.</summary>
public class Barrack : Building
{
    protected override void onPlaced() => i.sync.setUnits();

    protected override bool isUnlocked(XSONObject next) => base.isUnlocked(next) && isStarred(levelRow(record.Int("lv")));

    protected override void onLevel(int lv, XSONObject row)
    {
        record.SetField("maxUnitQuene", row.Long("maxUnitQuene"));
        if (i.d.db.At("Units", row.Text("unlockUnit")) is { } unit) unlock(unit);
        i.sync.setUnits();
        i.itemCacheTimer = 100;
    }

    private bool isStarred(XSONObject row) =>
        i.d.db.At("units", i.d.db.Text("Units", row.Text("unlockUnit"), "unitType"), "star") is not { } star || star.Int() >= row.Int("starNeed");

    private void unlock(XSONObject unit)
    {
        unit.SetField("unlock", true);
        var soldiers = i.d.db["units"][unit.Text("unitType")];
        // Another barrack may have brought them already, or better ones.
        if (unit.Int("unitPhase") <= soldiers.Int("unitPhase")) return;
        var (atk, health) = (soldiers.Int("atk") + unit.Int("atk"), soldiers.Int("health") + unit.Int("health"));
        var price = SoldierPrice.Exact(atk, health);
        (string, int)[] values =
        [
            ("unitPhase", unit.Int("unitPhase")), ("currentPower", 0), ("currentPowerPercent", 0), ("star", 1),
            ("atk", atk), ("health", health), ("price", price), ("trainTime", SoldierPrice.TrainTime(price)),
        ];
        foreach (var (name, value) in values) soldiers.SetField(name, value);
    }

    public virtual void upgradeUnit() { }
    public virtual void checkUnitScroll() { }

    protected override void addWork(XSONObject made)
    {
        made.With(("training", false), ("trainingType", ""), ("trainingAmount", 0), ("harvestTime", 0));
    }

    protected override void addStock(XSONObject made) => made.AddField("maxUnitQuene", 20);
}
