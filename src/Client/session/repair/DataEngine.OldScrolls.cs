namespace Quorvel.Client;

/// <summary>
/// Scrolls used to be stored by level: how often each level had been used, and how
/// many uses were still waiting. Now a single number is stored for each scroll: its power.
/// </summary>
public partial class DataEngine
{
    /// <summary>Gives every scroll of the old kind its power, once. Magic scrolls stay unchanged.</summary>
    public virtual void inventoryUpgrade()
    {
        foreach (var id in scrollsOf("scroll")) convertScroll("scroll", id, waitingUses: id is not ("scroll39" or "scroll40" or "scroll41"), sync.setScroll);
        foreach (var id in scrollsOf("compoundScroll")) convertScroll("compoundScroll", id, waitingUses: id is not ("compoundScroll12" or "compoundScroll13"), sync.setCompoundScroll);
        sync.setUnits();
    }

    private void convertScroll(string type, string index, bool waitingUses, Action<string> tell)
    {
        if (d.db[type + "s"][index] is not { } scroll || scroll.HasField("scrollUpgraded")) return;
        var soldiers = soldiersOf(type, index);
        if (waitingUses) scrollAutoActivate(type, index);
        var power = 0;
        for (var level = 1; level <= 5; level++) power += (level + 1) * scroll[$"lv{level}Used"].GetNumber();
        scroll.Set(("scrollUpgraded", true), ("power", power), ("activating", false), ("activatingUntil", 0));
        if (!soldiers.HasField("power")) soldiers.SetField("power", 0);
        soldiers["power"].IncNumber(power);
        tell(index);
    }

    /// <summary>
    /// Carries out the waiting uses of the scroll's levels 2 to 5. No level is recorded as used more than five times. The count of level 1 stays: it is
    /// the number of copies that the player has.
    /// </summary>
    public virtual void scrollAutoActivate(string scrollType, string scrollIndex)
    {
        var scroll = d.db[scrollType + "s"][scrollIndex];
        for (var level = 2; level <= 5; level++)
        {
            int count = scroll[$"lv{level}Count"].GetNumber();
            for (var use = 0; use < count; use++) scrollAutoActivateByLv(scrollType, scrollIndex, level);
            scroll.SetField($"lv{level}Used", Math.Min(5, scroll[$"lv{level}Used"].GetNumber() + count));
            scroll.SetField($"lv{level}Count", 0);
        }
        xDebug.LogError("卷轴 " + scrollType + " index " + scrollIndex + " 数据转换完毕");
    }
}
