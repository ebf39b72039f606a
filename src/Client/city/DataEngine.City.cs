namespace Quorvel.Client;

/// <summary>What the city's buildings, and the buttons above them, need to know.</summary>
public partial class DataEngine
{
    private const int HighestPalaceLevel = 10;

    private const long LongWork = 10 * Spans.Minute;
    private const string FinishingKnown = "finishingKnown";

    /// <summary>Whether a post for a social network is being prepared or shared. Until that is over, buildings don't record their places.</summary>
    public bool disablePositionDetect;

    /// <summary>The palace's level; 1 before the palace is built.</summary>
    private int palaceLv => Math.Max(1, d.db.Int("buildings", "palaceLv"));

    /// <summary>The name of the palace's level in the server's settings, such as "th3".</summary>
    private string palaceKey => "th" + palaceLv;

    /// <summary>Whether the palace is high enough for a part of the game. The part is named by its setting, such as "arenaUnlockPalaceLv".</summary>
    internal bool isUnlocked(string part) => d.db.Int("buildings", "palaceLv") >= d.db.Int("gameSettings", "pvpControl", part);

    /// <summary>How many buildings may be under construction at the same time.</summary>
    public virtual int getBuildingMaxUpgrade() => d.db.Int("buildings", "maxUpgrade") + d.db.Int("Buildings", "Palace", "lv" + d.db.Int("buildings", "palaceLv"), "moreWorks");

    /// <summary>Of the buildings of this type, the one with the highest level; null if there is none.</summary>
    public XSONObject bestBuilding(string type)
    {
        var (buildings, best) = (d.db.At("buildings"), (XSONObject)null);
        for (var at = 0; at < buildings?.Count; at++)
            if (buildings[at].Text("type") == type && (best is null || buildings[at].Int("lv") > best.Int("lv"))) best = buildings[at];
        return best;
    }

    /// <summary>How many more buildings may begin their next level now.</summary>
    public virtual int getBuildingUpgradeQuota()
    {
        var (buildings, busy) = (d.db.At("buildings"), 0);
        for (var at = 0; at < buildings?.Count; at++)
            if (buildings[at].Flag("upgrading")) busy++;
        return getBuildingMaxUpgrade() - busy;
    }

    /// <summary>
    /// Whether a sign at the building tells the player how few gems it takes to finish its next level at once. The sign appears only while the
    /// building still needs a long time and he can pay, and never again after he has seen the price on a building's button.
    /// </summary>
    internal bool tellsOfFinishing(XSONObject building) =>
        building.Long("upgradeUntil") - d.serverTime >= LongWork && !d.db.Flag("playerInfo", "notice", FinishingKnown) && d.db.Long("playerInfo", "gem") >= priceToEnd(building);

    internal void endTellingOfFinishing() => d.db.At("playerInfo", "notice")?.SetField(FinishingKnown, true);
}
