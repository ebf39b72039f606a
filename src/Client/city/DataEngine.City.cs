namespace Quorvel.Client;

/// <summary>What the city's buildings and the buttons above them ask for.</summary>
public partial class DataEngine
{
    /// <summary>Buildings don't tell where they stand while a picture of the city is prepared.</summary>
    public bool disablePositionDetect;

    /// <summary>How many buildings may be worked on at once.</summary>
    public virtual int getBuildingMaxUpgrade() => d.db.Int("buildings", "maxUpgrade");

    /// <summary>How many more may be begun now.</summary>
    public virtual int getBuildingUpgradeQuota()
    {
        var (buildings, busy) = (d.db.At("buildings"), 0);
        for (var at = 0; at < buildings?.Count; at++)
            if (buildings[at].Flag("upgrading")) busy++;
        return getBuildingMaxUpgrade() - busy;
    }
}
