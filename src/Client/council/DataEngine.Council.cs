namespace Quorvel.Client;

/// <summary>Reads the council's record, which comes from the server. Missing parts of the record are read as 0, false or empty.</summary>
public partial class DataEngine
{
    private static readonly string[] policyKeys = [.. Enumerable.Range(0, 17).Select(static number => "policy" + number)];

    /// <summary>Milliseconds until the next election; 0 or less when it is due.</summary>
    public virtual long getCouncilElectionCountdown() => d.db.Long("councils", "nextElection") - d.serverTime;

    /// <summary>The brotherhoods in the council, starting with the one that presides.</summary>
    public virtual XSONObject getCouncilMembers() => d.db.At("councils", "current", "brotherhoods") ?? XSONObject.arr;
    public virtual XSONObject getCouncilPolicies() => d.db.At("councils", "current", "policies") ?? XSONObject.obj;
    public virtual XSONObject getCouncilHistory() => d.db.At("councils", "history") ?? XSONObject.arr;
    public virtual long getCouncilRespect() => d.db.Long("councils", "current", "respect");
    public virtual long getCouncilCivilization() => d.db.Long("councils", "current", "civPoints");

    public virtual long getCouncilPolicyStatus(int index) => policy(index).Long("status");
    public virtual long getCouncilPolicyStartTime(int index) => policy(index).Long("funcStart");
    public virtual long getCouncilPolicyEndTime(int index) => policy(index).Long("funcEnd");

    /// <summary>What a policy gives, in percent. For a mission, the number of its runs so far.</summary>
    public virtual long getCouncilPolicyFuncNum(int index) => policy(index).Long("funcNum");

    public virtual long getCouncilPolicyRequireNr(int index) => policy(index).Long("requireNum");

    /// <summary>What the policy needs: 1 for respect, 2 for civilization points.</summary>
    public virtual long getCouncilPolicyRequireType(int index) => policy(index).Long("requireType");

    /// <summary>Whether the mission is running.</summary>
    public virtual bool getCouncilMissionStatus(int index) => getCouncilPolicyFuncNum(index) > 0 && ranMission(index, d.serverTime);

    /// <summary>True if the policy before this one is in force and the council has enough points for this one.</summary>
    public virtual bool getCouncilPolicyRequireCheck(int index) => (index == 1 || getCouncilPolicyStatus(index - 1) == 1) && isCouncilPolicyPaid(index);

    /// <summary>
    /// True if the council has enough respect or civilization points for the policy, even if the policy still has to wait for the one
    /// before it.
    /// </summary>
    public bool isCouncilPolicyPaid(int index) => getCouncilPolicyRequireType(index) switch
    {
        1 => getCouncilRespect() >= getCouncilPolicyRequireNr(index),
        2 => getCouncilCivilization() >= getCouncilPolicyRequireNr(index),
        _ => false,
    };

    /// <summary>Whether the player leads the brotherhood that presides over the council.</summary>
    public virtual bool isCouncilPresident() => isPresident() && getCouncilMembers()[0] is { } leading && leading.Text("ubid") == getUBID();

    public virtual bool isBrotherhoodInCouncil() => seat() is not null;

    /// <summary>
    /// How many more gems a package from the shop contains, as a share: the council's bonus or the player's VIP bonus, whichever is higher. If
    /// only VIPs can buy the package, there is an extra bonus on top. The first purchase of a package brings at least the bonus for first purchases.
    /// </summary>
    public virtual float getCouncilShopBuff(string pkgName, bool isVIPOnly)
    {
        var (rules, bonus) = (d.db.At("gameSettings", "shopControl"), Math.Max(d.db.Int("councils", "current", "shopBuff"), getVIPShopBonus()));
        if (isVIPOnly) bonus += rules.Int("vipBonus");
        if (!player.Flag(pkgName + "Purchased")) bonus = Math.Max(bonus, rules.Int("firstPurchaseBonus"));
        return bonus / 100f;
    }

    /// <summary>The council's bonus for the brotherhood's army in the world war. 0.1 stands for 10%, and fractions of a percent are cut off.</summary>
    public virtual float getCouncilWWBuff() => seat().Int("buff") / 100 / 100f;

    internal XSONObject policy(int index) => index > 0 && index < policyKeys.Length ? d.db.At("councils", "current", "policies", policyKeys[index]) : null;

    /// <summary>The seat of the player's brotherhood, or null.</summary>
    private XSONObject seat()
    {
        var (ubid, members) = (getUBID(), d.db.At("councils", "current", "brotherhoods"));
        for (var at = 0; at < members?.Count && ubid != ""; at++)
            if (members[at].Text("ubid") == ubid) return members[at];
        return null;
    }
}
