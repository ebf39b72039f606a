namespace Quorvel.Client;

/// <summary>Whether the player can send soldiers to a city of the world, what the march costs, and how he ranks in the fight there.</summary>
public partial class DataEngine
{
    /// <summary>
    /// The names of the settings that say how long a city can be attacked, one for each number of stars. Made only once, because they are needed often.
    /// </summary>
    private static readonly string[] windowKeys = [.. Enumerable.Range(0, 6).Select(static star => $"cityStar{star}AttackWindow")];

    /// <summary>The distance to a city in kilometers; -1 for a city that isn't fought over.</summary>
    public virtual int getCityDeploayDistance(string ucid)
    {
        if (tsLocationPointer.At(ucid) is { } distance) return distance.GetNumber();
        xDebug.LogError("没有城市距离 " + ucid);
        return -1;
    }

    /// <summary>The cost of the march in time sand, before the player's bonuses; -1 for a city that isn't fought over.</summary>
    public virtual long getCityDeployRawTS(string ucid) => wayTo(ucid, 1);

    /// <summary>The cost of the march in time sand, as the player pays it.</summary>
    public virtual long getCityDeployTS(string ucid) => wayTo(ucid, getWWTSBuff());

    private long wayTo(string ucid, float share) => tsLocationPointer.At(ucid) is { } distance
        ? Math.Max(0, Round.ToLong((int)distance.GetNumber() * (d.db.Int("gameSettings", "wwTSRatio") / 100f) * priceGrowth("timeSand") * share)) : -1;

    public virtual bool checkCityDeployTS(string ucid) => held("timeSand") >= getCityDeployTS(ucid);

    /// <summary>Whether the player may take part in the war. Only members of a brotherhood may.</summary>
    public virtual bool checkCityDeployEligible(string ucid) => isPlayerInBrotherhood();

    /// <summary>How long a city can be attacked after its protection has ended.</summary>
    public virtual long getCityAttackWindowMilli(string ucid, int star) =>
        1000 * d.db.Long("gameSettings", "worldWarSettings", isCityInSpecialList(ucid) ? "specialCityAttackWindow" : windowKeys[Math.Clamp(star, 0, windowKeys.Length - 1)]);

    public virtual bool checkCityDeployTime(string ucid, int star) =>
        cityXSON.At(ucid) is { } city && d.serverTime - city.Long("pu2") is >= 0 and var passed && passed <= getCityAttackWindowMilli(ucid, star);

    /// <summary>Whether soldiers could be sent to the city now if there are any who can leave the camp.</summary>
    public virtual bool isCityDeployable(string ucid, int star) => cityRefusalOf(ucid, star) is null;

    /// <summary>The key of the text that says why the player can't send soldiers to a city now; null while he can.</summary>
    internal string marchRefusalOf(string ucid, int star) => cityRefusalOf(ucid, star) ?? nobodyLeaves;

    private string cityRefusalOf(string ucid, int star) => !checkCityDeployTS(ucid) ? "DeployPlayerTSHint" : closedBy(ucid, star) ?? nobodyLeftIn(ucid);

    /// <summary>
    /// The key of the text for a city whose defenders have all fallen. Null while there is somebody left to fight, and for the city's holders,
    /// who may still send soldiers.
    /// </summary>
    internal string nobodyLeftIn(string ucid) => cityXSON.At(ucid).Int("beaten") == 1 && !isCityOwner(ucid) ? "NobodyLeftHere" : null;

    /// <summary>
    /// The key of the text that says why the fight for a city is closed to the player; null while it's open to him. Then he can watch it, even if he
    /// has too little time sand for another march, or nobody is left to fight.
    /// </summary>
    internal string closedBy(string ucid, int star) => !checkCityDeployTime(ucid, star) ? "AttackTimeMissed" : !checkCityDeployEligible(ucid) ? "AllianceMemberOnly" : null;

    public virtual bool isCityOwner(string ucid) => getCityOwnStatus(cityXSON.At(ucid)) == 1;

    /// <summary>1 for a city that the player holds, otherwise 0.</summary>
    public virtual int getCityOwnStatus(XSONObject dynPointer)
    {
        var uuid = getUUID();
        if (dynPointer.At("ownerList3") is { } owners)
            foreach (var owner in owners.list)
                if (owner.str == uuid) return 1;
        return 0;
    }

    /// <summary>The player's rank among those who fight for the city; 0 if he isn't one of them.</summary>
    /// <param name="staPointer">The city in the world's table.</param>
    /// <param name="dynPointer">Its live record.</param>
    public virtual int getCityDeployRank(XSONObject staPointer, XSONObject dynPointer)
    {
        var scores = dynPointer.At("battleScore");
        if (scores.At(getUUID()) is not { } own) return 0;
        var rank = 1;
        foreach (var other in scores.keys)
            if (scores[other].Long("score") > own.Long("score")) rank++;
        return rank;
    }

    public virtual long getHonorStageRewardNr(int stage) => d.db.Long("gameSettings", "honorControl", stage.ToString(), "reward");
    public virtual long getHonorStageLimitNr(int stage) => d.db.Long("gameSettings", "honorControl", stage.ToString(), "limit");

    /// <summary>Does nothing: the server gets the numbers of soldiers in an army, not the army's value.</summary>
    [Obsolete("Does nothing: kept as part of the public interface.")] public virtual void uploadCityDeployValue(string ucid, string uuid, long value) { }
}
