using System.Globalization;

namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>
    /// Raises the palace to the given level at once, and opens everything that comes with it. If the palace is being upgraded, that upgrade
    /// is dropped. A palace that already has this level, or a higher one, stays as it is.
    /// </summary>
    public virtual void directUpgardePalaceToLv(int lv)
    {
        var before = d.db.Int("buildings", "palaceLv");
        var (buildings, count) = (d.db["buildings"], d.db.Int("buildings", "buildingCount"));
        for (var id = 0; id <= count; id++)
        {
            var palace = buildings[id.ToString(CultureInfo.InvariantCulture)];
            if (palace.Text("type") != "Palace") continue;
            if (palace.Int("lv") >= lv) return;
            palace.Set(("lv", lv), ("upgrading", false), ("upgradeUntil", 0));
            buildings.SetField("palaceLv", lv);
            var row = d.db.At("Buildings", "Palace", "lv" + lv);
            reachPalaceLevel(lv, row);
            incExp(row.Long("expGained"));
            sync.setBuilding();
            for (var passed = before; passed < lv; passed++) tk?.openQuestsOf("palaceLv", passed);
            updateQuests();
        }
    }

    internal bool isPalaceUpgrading()
    {
        var buildings = d.db.At("buildings");
        foreach (var id in buildings.keys)
            if (buildings.Text(id, "type") == "Palace" && buildings.Flag(id, "upgrading")) return true;
        return false;
    }

    /// <summary>Opens everything that comes with a new level of the palace.</summary>
    internal void reachPalaceLevel(int lv, XSONObject row)
    {
        player.SetField("palaceLv", lv);
        player["timeSand"].SetField("maxPoints", row.Long("maxTimeSand"));
        d.db["battles"].SetField("maxAtkTimes", row.Long("maxAtkTimes"));
        limitLoot(player.At("dailyResourceControl"));
        if (lv == 2) u.ctlNoticeUI?.finishNotice("n20");
        checkKingSlotUnlock();
        checkChestSlotUnlock();
    }
}
