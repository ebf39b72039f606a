namespace Quorvel.Client;

/// <summary>What the session has received or worked out and keeps in memory. None of it is stored.</summary>
public partial class DataEngine
{
    /// <summary>
    /// The opponents on offer, by id: for normal battles, and for wars between brotherhoods. In each
    /// list, the field "validUntil" is the time until which they may be attacked.
    /// </summary>
    public XSONObject playerMatchList = XSONObject.obj, broMatchList = XSONObject.obj;

    /// <summary>The ids of opponents whom the server may offer to other players again.</summary>
    public XSONObject playerUnlockList = XSONObject.arr;

    /// <summary>The attack that is waiting to be carried out, if any. The list never contains more than one.</summary>
    public List<BSONObject> attackTargets = [];

    /// <summary>The ids of the scrolls and items that players can find. Each dictionary has the three lists from <see cref="buildScrollItemCache"/>.</summary>
    public Dictionary<string, List<string>> scrollLootCache = [], itemLootCache = [];
    public volatile bool itemCacheBuilt;

    /// <summary>What the player is being asked to spend gems on.</summary>
    public XSONObject gemUsageInfo = XSONObject.obj;

    /// <summary>
    /// The player's VIP level, and his stage and group of honor. "cacheHonor" is the honor for which the stage
    /// was calculated, and "cacheHonor2" the honor for which the group was. All are -1 until the first calculation.
    /// </summary>
    public int cacheVIPLv = -1, cacheHonor = -1, cacheHonorStage = -1, cacheHonor2 = -1, cacheHonorGroup = -1;
    public float cacheVIPProcess = -1;

    /// <summary>The civilization that is being researched.</summary>
    public string cacheCivilizationID = "";
}
