namespace Quorvel.Client;

/// <summary>When a scroll's activation ends, one type of soldiers becomes stronger for good.</summary>
public partial class DataEngine
{
    private static readonly string[] scrollTypes = ["scroll", "compoundScroll"];

    private readonly List<(string Type, string Id)> learned = [];

    /// <summary>Ends the scroll's activation if its time is over.</summary>
    public virtual void checkScrollActivate(string scrollType, string scrollIndex)
    {
        if (isActivationOver(scrollType, scrollIndex)) finishScrollActivate(scrollType, scrollIndex);
    }

    /// <summary>
    /// Called once a second, so that soldiers go into the next battle with what they have learned even if the player doesn't look at his scrolls.
    /// Activations that end together are reported together.
    /// </summary>
    private void finishActivations()
    {
        learned.Clear();
        foreach (var type in scrollTypes)
            foreach (var id in scrollIDs(type))
                if (isActivationOver(type, id)) learned.Add((type, id));
        if (learned is [var only]) finishScrollActivate(only.Type, only.Id);
        else if (learned.Count > 1) finishTogether();
    }

    public virtual void finishScrollActivate(string scrollType, string scrollIndex)
    {
        var hasNewStar = learn(scrollType, scrollIndex);
        syncLocalDB();
        if (hasNewStar) tellNewStar(scrollType, scrollIndex);
        else u.celebrate(lng.getText("ScrollLearned").Replace("[1]", lng.getText(scrollIndex + "Name")), u.getInventoryItemKeyName(scrollType, scrollIndex), "success");
        showInventoryAnew();
    }

    private void finishTogether()
    {
        foreach (var (type, id) in learned)
            if (learn(type, id)) tellNewStar(type, id);
        syncLocalDB();
        u.celebrate(lng.getText("ScrollsLearned").Replace("[1]", u.getNumberText(learned.Count)), "btnScroll", "success");
        showInventoryAnew();
    }

    private void tellNewStar(string scrollType, string scrollIndex) =>
        u.celebrate(lng.getText("NewStar").Replace("[1]", u.getUnitShowNameByName(scrollTable(scrollType).Text(scrollIndex, "unlockUnit"))), "Lv", "success");

    private bool isActivationOver(string scrollType, string scrollIndex) =>
        scrollRecord(scrollType, scrollIndex) is { } scroll && scroll.Flag("activating") && d.serverTime >= scroll.Long("activatingUntil");

    /// <summary>
    /// Gives the soldiers what the scroll teaches at its present quality, and then raises the scroll's power. Returns true if the soldiers earn another star.
    /// </summary>
    private bool learn(string scrollType, string scrollIndex)
    {
        var (unit, soldiers) = (scrollTable(scrollType).Text(scrollIndex, "unlockUnit"), soldiersOf(scrollType, scrollIndex));
        var stars = soldiers.Int("star");
        lock (Database.gate)
        {
            var power = getScrollPower(scrollType, scrollIndex);
            var (inc, scroll) = (getScrollPowerInc(power), scrollRecord(scrollType, scrollIndex));
            scrollAutoActivateByLv(scrollType, scrollIndex, scrollPowerToQuality(power));
            scroll["power"].IncNumber(inc);
            scroll.Set(("activating", false), ("activatingUntil", 0));
            if (!soldiers.HasField("power")) soldiers.SetField("power", 0);
            soldiers["power"].IncNumber(inc);

            var (current, most) = unitPower(d.db, unit);
            var percent = (float)current / most;
            soldiers.Set(("currentPowerMax", most), ("currentPower", current), ("currentPowerPercent", Round.ToInt(percent * 100)));
            // New scrolls in a later version lower the percentage, but soldiers keep their stars.
            if (isUnitActive(unit)) soldiers.SetField("star", Math.Max(stars, getUnitStarByPercent(percent)));
            xDebug.LogError($"{unit} {current}/{most} {percent} star {soldiers.Int("star")}");

            tellScroll(scrollType, scrollIndex);
            sync.setUnits();
        }
        return soldiers.Int("star") > stars;
    }

    /// <summary>Gives the soldiers the scroll's bonuses, multiplied by the given level.</summary>
    public virtual void scrollAutoActivateByLv(string scrollType, string scrollIndex, int scrollLv)
    {
        var (scroll, soldiers) = (scrollTable(scrollType)[scrollIndex], soldiersOf(scrollType, scrollIndex));
        foreach (var stat in Names.Stats) soldiers[stat].IncNumber((long)scroll[stat].GetNumber() * (scrollLv is >= 1 and <= 5 ? scrollLv : 1));
    }
}
