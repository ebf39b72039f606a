namespace Quorvel.Client;

/// <summary>What the player's brotherhood is, and the player's place in it.</summary>
public partial class DataEngine
{
    /// <summary>The brotherhood's id, empty without one.</summary>
    public virtual string getUBID() => d.db.Text("interact", "ubid");

    public virtual bool isPlayerInBrotherhood() => getUBID() != "";

    public virtual bool isPresident() => isPlayerInBrotherhood() && d.db["brotherhood"]["members"]?[d.uuid]?["president"] is { } rank && rank.GetNumber() == 1;

    public virtual string getOppBroUBID() => d.db["brotherhood"]["oppBro"]["ubid"].str;

    public virtual int getBroMemberCount() => d.db["brotherhood"]["members"].Count;

    /// <summary>The member's place by honor, from 1; -1 for nobody of the brotherhood.</summary>
    public virtual int getBroMemberHonorRank(string id)
    {
        var at = d.db["brotherhood"]["members"].list.Order<XSONObject>(new MemberHonorComparer()).ToList().FindIndex(member => member["memberID"].str == id);
        return at < 0 ? -1 : at + 1;
    }

    /// <summary>The brotherhood's own unit of that type has the same phase.</summary>
    public virtual bool isBrotherhoodUnitTypeActive(string name)
    {
        var unit = d.db["Units"][name];
        return unit["unitPhase"].GetNumber() == d.db["brotherhood"]["units"][unit["unitType"].str]["unitPhase"].GetNumber();
    }
}
