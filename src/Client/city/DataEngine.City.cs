namespace Quorvel.Client;

/// <summary>What the city's buildings and the buttons above them ask for.</summary>
public partial class DataEngine
{
    private const int HighestPalaceLevel = 10;

    private const long LongWork = 10 * Spans.Minute;
    private const string FinishingKnown = "finishingKnown";

    /// <summary>Buildings don't report where they stand while a picture of the city is prepared.</summary>
    public bool disablePositionDetect;

    /// <summary>The palace's level, 1 before it is built, and its name in the tables.</summary>
    private int palaceLv => Math.Max(1, d.db.Int("buildings", "palaceLv"));
    private string palaceKey => "th" + palaceLv;

    /// <summary>The palace is high enough for that part of the game. A setting, such as "arenaUnlockPalaceLv", says how high that is.</summary>
    internal bool isUnlocked(string part) => d.db.Int("buildings", "palaceLv") >= d.db.Int("gameSettings", "pvpControl", part);

    /// <summary>How many buildings may be worked on at once.</summary>
    public virtual int getBuildingMaxUpgrade() => d.db.Int("buildings", "maxUpgrade") + d.db.Int("Buildings", "Palace", "lv" + d.db.Int("buildings", "palaceLv"), "moreWorks");

    /// <summary>The highest building of a type; null if there is none.</summary>
    public XSONObject bestBuilding(string type)
    {
        var (buildings, best) = (d.db.At("buildings"), (XSONObject)null);
        for (var at = 0; at < buildings?.Count; at++)
            if (buildings[at].Text("type") == type && (best is null || buildings[at].Int("lv") > best.Int("lv"))) best = buildings[at];
        return best;
    }

    /// <summary>How many more may be begun now.</summary>
    public virtual int getBuildingUpgradeQuota()
    {
        var (buildings, busy) = (d.db.At("buildings"), 0);
        for (var at = 0; at < buildings?.Count; at++)
            if (buildings[at].Flag("upgrading")) busy++;
        return getBuildingMaxUpgrade() - busy;
    }

    /// <summary>
    /// Nobody guesses how few gems it takes to end a long wait. The building that the player waits for says so, until he has seen what can be done with a building:
    /// from then on he knows where to find the price.
    /// </summary>
    internal bool tellsOfFinishing(XSONObject building) =>
        building.Long("upgradeUntil") - d.serverTime >= LongWork && !d.db.Flag("playerInfo", "notice", FinishingKnown) && d.db.Long("playerInfo", "gem") >= priceToEnd(building);

    internal void endTellingOfFinishing() => d.db.At("playerInfo", "notice")?.SetField(FinishingKnown, true);
}
