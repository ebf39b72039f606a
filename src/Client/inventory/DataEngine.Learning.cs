namespace Quorvel.Client;

/// <summary>When a scroll's time is over, it has made one type of soldiers stronger for good.</summary>
public partial class DataEngine
{
    private static readonly string[] scrollTypes = ["scroll", "compoundScroll"];

    private readonly List<(string Type, string Id)> learned = [];

    /// <summary>Ends the activation whose time has come.</summary>
    public virtual void checkScrollActivate(string scrollType, string scrollIndex)
    {
        if (isActivationOver(scrollType, scrollIndex)) finishScrollActivate(scrollType, scrollIndex);
    }

    /// <summary>
    /// Once a second, so that what the soldiers have learned counts in the next battle even when the player doesn't look at his scrolls. What ends
    /// together is reported together.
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
    /// The soldiers gain what the scroll teaches at its present quality, and then its power grows. True when that brings them another star.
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
            // If there is more for them to learn than before, they keep the stars that they had.
            if (isUnitActive(unit)) soldiers.SetField("star", Math.Max(stars, getUnitStarByPercent(percent)));
            xDebug.LogError($"{unit} {current}/{most} {percent} star {soldiers.Int("star")}");

            tellScroll(scrollType, scrollIndex);
            sync.setUnits();
        }
        return soldiers.Int("star") > stars;
    }

    /// <summary>The soldiers gain what the scroll gives, times its level.</summary>
    public virtual void scrollAutoActivateByLv(string scrollType, string scrollIndex, int scrollLv)
    {
        var (scroll, soldiers) = (scrollTable(scrollType)[scrollIndex], soldiersOf(scrollType, scrollIndex));
        foreach (var stat in Names.Stats) soldiers[stat].IncNumber((long)scroll[stat].GetNumber() * (scrollLv is >= 1 and <= 5 ? scrollLv : 1));
    }
}
