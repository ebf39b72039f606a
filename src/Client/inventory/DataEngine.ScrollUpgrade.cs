namespace Quorvel.Client;

/// <summary>
/// With some luck, three copies of a scroll become one of the next level. This takes time, and only one upgrade can run at once. Joining two scrolls
/// into a compound one takes no time.
/// </summary>
public partial class DataEngine
{
    public const int CopiesForNext = 3, TopScrollLevel = 5;

    public virtual bool scrollUpgrade(string itemType, string itemID, int itemLv)
    {
        var (upgrade, scroll) = (d.db["scrolls"], scrollRecord(itemType, itemID));
        if (upgrade.Flag("upgrading") || itemLv is < 1 or >= TopScrollLevel || itemType is not ("scroll" or "compoundScroll")) return false;
        if (scroll is null || scrollTable(itemType).At(itemID) is not { } row)
        {
            xDebug.LogError("unknown itemID scrollUpgrade in DataEngine");
            return false;
        }
        var (count, factor) = (NumberedIDs.Count(itemLv), itemLv * itemLv);
        var (money, seconds) = (row.Long("money") * factor, row.Long("timeSand") * factor);
        if (scroll.Int(count) < CopiesForNext || held("money") < money) return false;
        lock (Database.gate)
        {
            player["money"]["curPoints"].IncNumber(-money);
            scroll[count].IncNumber(-CopiesForNext);
            upgrade.Set(
                ("upgrading", true), ("harvestTime", d.serverTime + seconds * 1000), ("harvestScrollType", itemType), ("harvestScrollID", itemID),
                ("harvestScrollLv", itemLv + 1), ("fallbackScrollLv", itemLv));
            tellScroll(itemType, itemID);
        }
        syncLocalDB();
        analysisEvent("UpgradeScroll" + itemID, "Upgrade", "money", money);
        analysisEvent("UpgradeScroll" + itemID, "Upgrade", "harvestScrollLv", itemLv + 1);
        analysisEvent("UpgradeScroll" + itemID, "Upgrade", "time", seconds);
        return true;
    }

    /// <summary>
    /// Called in each frame. When an upgrade's time is over, chance decides whether it succeeds. If it fails, the copies come back.
    /// </summary>
    public virtual void checkScrollUpgrade()
    {
        var upgrade = d.db.At("scrolls");
        if (!upgrade.Flag("upgrading") || upgrade.Long("harvestTime") is var end && (end == 0 || d.serverTime < end)) return;
        var (type, id, before) = (upgrade.Text("harvestScrollType"), upgrade.Text("harvestScrollID"), upgrade.Int("fallbackScrollLv"));
        var success = (float)random.NextDouble() <= getUpgradeChance(before) / 100f;
        lock (Database.gate)
        {
            upgrade.Set(("upgrading", false), ("harvestTime", 0));
            if (scrollRecord(type, id) is { } scroll)
            {
                scroll[NumberedIDs.Count(success ? upgrade.Int("harvestScrollLv") : before)].IncNumber(success ? 1 : CopiesForNext);
                tellScroll(type, id);
                u.toast(lng.getText(success ? "ScrollUpgradeSuccess" : "ScrollUpgradeFailed"), success ? "green" : "red");
            }
            else xDebug.LogError("没有这个卷轴 " + id + " @" + nameof(checkScrollUpgrade));
        }
        syncLocalDB();
        tk.needUpdate = true;
    }

    public virtual bool scrollCraft(string craftID, int craftNumber)
    {
        var terms = new CraftTerms(this, craftID, craftNumber);
        if (terms.row is null) xDebug.LogError("unknown craftID scrollCraft");
        if (!terms.met) return false;
        lock (Database.gate)
        {
            player["money"]["curPoints"].IncNumber(-terms.money);
            player["timeSand"]["curPoints"].IncNumber(-terms.timeSand);
            foreach (var scroll in (ReadOnlySpan<string>)[terms.com1, terms.com2])
            {
                d.db["scrolls"][scroll]["lv1Count"].IncNumber(-craftNumber);
                sync.setScroll(scroll);
            }
            var crafted = d.db["compoundScrolls"][craftID];
            crafted["lv1Count"].IncNumber(craftNumber);
            crafted.SetField("scrollStatus", 1);
            sync.setCompoundScroll(craftID);
        }
        syncLocalDB();
        analysisEvent("CraftScroll" + craftID, "Craft", "money", terms.money);
        analysisEvent("CraftScroll" + craftID, "Craft", "timeSand", terms.timeSand);
        return true;
    }

    /// <summary>Chooses at random one of the types of soldiers that the player has unlocked. If there are none yet, it is heavy infantry.</summary>
    public virtual string getRandomUnlockedUnitType()
    {
        var unlocked = Names.Units.Where(isUnitTypeUnlocked).ToArray();
        if (unlocked.Length == 0) return "heavyInfantry";
        return unlocked[Math.Max(0, (int)MathF.Ceiling((float)(unlocked.Length * random.NextDouble())) - 1)];
    }

    /// <summary>The chance in percent that the upgrade of a scroll of this level succeeds.</summary>
    public static int getUpgradeChance(int level)
    {
        if (level is < 1 or >= TopScrollLevel) xDebug.LogError(" unknown case");
        return level switch { 1 => 100, 2 => 80, 3 => 60, _ => 50 };
    }

    private void tellScroll(string type, string id)
    {
        if (type == "scroll") sync.setScroll(id);
        else sync.setCompoundScroll(id);
    }
}
