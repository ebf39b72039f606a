namespace Quorvel.Client;

/// <summary>What the session has received or worked out and keeps in memory. None of it is stored.</summary>
public partial class DataEngine
{
    /// <summary>Opponents by id. "validUntil" in each list is the time until which they may be attacked.</summary>
    public XSONObject playerMatchList = XSONObject.obj, broMatchList = XSONObject.obj;

    /// <summary>Opponents that the server may offer to others again.</summary>
    public XSONObject playerUnlockList = XSONObject.arr;

    /// <summary>The attack that waits to be fought.</summary>
    public List<BSONObject> attackTargets = [];

    /// <summary>The ids of the scrolls and items that can be found, in the three lists that <see cref="buildScrollItemCache"/> makes.</summary>
    public Dictionary<string, List<string>> scrollLootCache = [], itemLootCache = [];
    public volatile bool itemCacheBuilt;

    /// <summary>What the player is being asked to spend gems on.</summary>
    public XSONObject gemUsageInfo = XSONObject.obj;

    /// <summary>The VIP level, and the player's stage and group of honor, each with the honor for which it was found. -1 if not known yet.</summary>
    public int cacheVIPLv = -1, cacheHonor = -1, cacheHonorStage = -1, cacheHonor2 = -1, cacheHonorGroup = -1;
    public float cacheVIPProcess = -1;

    /// <summary>The civilization that is being researched.</summary>
    public string cacheCivilizationID = "";
}
