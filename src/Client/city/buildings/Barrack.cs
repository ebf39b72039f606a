namespace Quorvel.Client;

/// <summary>
/// Each level of the barracks brings a new kind of soldier. The next level can't begin until these soldiers have earned their stars.
/// </summary>
public class Barrack : Building
{
    protected override void onPlaced() => i.sync.setUnits();

    protected override void onLevel(int lv, XSONObject row)
    {
        record.SetField("maxUnitQuene", row.Long("maxUnitQuene"));
        if (i.d.db.At("Units", row.Text("unlockUnit")) is { } unit)
        {
            unit.SetField("unlock", true);
            // The player may already have these soldiers, or better ones.
            var isNew = DataEngine.advanceUnit(i.d.db["units"][unit.Text("unitType")], unit);
            // The soldiers of the first level are announced by the guide.
            if (isNew && lv > 1) u.celebrate(i.lng.getText("NowOpen").Replace("[1]", u.getUnitShowNameByName(row.Text("unlockUnit"))), row.Text("unlockUnit"), "success");
        }
        i.sync.setUnits();
        // From now on, battles may bring scrolls for the new soldiers.
        i.buildScrollItemCache();
        i.itemCacheTimer = 100;
    }

    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void upgradeUnit() { }
    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void checkUnitScroll() { }

    protected override void addWork(XSONObject made)
    {
        made.With(("training", false), ("trainingType", ""), ("trainingAmount", 0), ("harvestTime", 0));
    }

    protected override void addStock(XSONObject made) => made.AddField("maxUnitQuene", 20);
}
