namespace Quorvel.Client;

/// <summary>
/// The player's brotherhood, and his place in it. The reply to a heartbeat sets the membership and the brotherhood's record one after the other, so for a
/// moment one may be there without the other.
/// </summary>
public partial class DataEngine
{
    private const string MemberTask = "task8";

    /// <summary>The brotherhood's record; null for a player without a brotherhood.</summary>
    internal XSONObject brotherhood => d.db.At("brotherhood") is { IsObject: true, Count: > 0 } record ? record : null;

    private XSONObject ownMember => brotherhood.At("members", d.uuid);

    /// <summary>The id of the player's brotherhood; empty if he isn't in one.</summary>
    public virtual string getUBID() => d.db.Text("interact", "ubid");

    /// <summary>Whether the player is in a brotherhood. If he is, this also completes the daily task of joining a brotherhood.</summary>
    public virtual bool isPlayerInBrotherhood()
    {
        if (getUBID() == "") return false;
        if (player.At("dailyTask") is { } tasks && tasks.Int(MemberTask, "current") != 1) setDailyTaskNumber(MemberTask, 1);
        return true;
    }

    public virtual bool isPresident() => isPlayerInBrotherhood() && ownMember.Int("president") == 1;
    public virtual bool isOfficer() => isPlayerInBrotherhood() && ownMember.Int("officer") == 1;
    public virtual bool isPresident(string targetID) => isPlayerInBrotherhood() && brotherhood.Int("members", targetID, "president") == 1;
    public virtual bool isOfficer(string targetID) => brotherhood.Int("members", targetID, "officer") == 1;

    public virtual int getBrotherhoodLv() => brotherhood.Int("lv");
    public virtual float getBrotherhoodLvProcess() => levelProcess(brotherhood);
    public virtual long getBrotherhoodMoney() => brotherhood.Long("money");
    public virtual long getBrotherhoodMaterial() => brotherhood.Long("material");
    public virtual long getBrotherhoodTimeSand() => brotherhood.Long("timeSand");

    /// <summary>The id of the brotherhood that the player's own is at war with.</summary>
    public virtual string getOppUBID() => brotherhood.Text("oppBro", "ubid");
    public virtual string getOppBroUBID() => getOppUBID();
    public virtual int getOppBrotherhoodLv() => brotherhood.Int("oppBro", "lv");
    public virtual float getOppBrotherhoodLvProcess() => levelProcess(brotherhood.At("oppBro"));

    public virtual List<XSONObject> getBrotherhoodMemberList() => members(brotherhood, new MemberContributionComparer());
    public virtual List<XSONObject> getProBrotherhoodMemberList() => members(brotherhood, new MemberWarPointsComparer());
    public virtual List<XSONObject> getOppBrotherhoodMemberList() => members(brotherhood.At("oppBro"), new MemberWarPointsComparer());
    public virtual int getBroMemberCount() => brotherhood.At("members")?.Count ?? 0;

    /// <summary>The member's rank by honor. The president always has rank 1. Anyone outside the brotherhood has rank -1.</summary>
    public virtual int getBroMemberHonorRank(string id)
    {
        var at = members(brotherhood, new MemberHonorComparer()).FindIndex(member => member.Text("memberID") == id);
        return at < 0 ? -1 : at + 1;
    }

    public virtual BSONObject getBroChatMessages() => a?.broMsgReceived;

    private float levelProcess(XSONObject record)
    {
        var level = record.Int("lv");
        if (level > 99) return 1;
        var (begin, end) = (contribution(level), contribution(level + 1));
        return end > begin ? (float)(record.Long("totalContribution") - begin) / (end - begin) : 0;

        long contribution(int lv) => brotherhood.Long("BrotherhoodLv", "lv" + lv, "totalContribution");
    }

    private static List<XSONObject> members(XSONObject record, MemberComparer order)
    {
        if (record.At("members") is not { IsObject: true } members) return [];
        List<XSONObject> list = [.. members.list];
        list.Sort(order.Compare);
        return list;
    }
}
