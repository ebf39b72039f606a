/*
 * Looks up one member record by id and formats a single field of it. The player's own brotherhood
 * keeps its members under "members", and the enemy's are nested in the same record under "oppBro".
 * Both sides share the helpers for titles and numbers, which must cope with an id that has no
 * record.
 */
namespace Quorvel.Client;

/// <summary>The members of the player's brotherhood and of the enemy's, by their ids.</summary>
public partial class UIEngine
{
    public virtual string getBroMemberName(string memberID) => broMember(memberID).Text("memberName");
    /// <summary>
    /// An unknown id gets the plain member title here, whereas the enemy's version returns an empty
    /// text.
    /// </summary>
    public virtual string getBroMemberTitle(string memberID) => broTitle(broMember(memberID)) ?? text("BroMember");
    public virtual string getBroMemberContribution(string memberID) => numberOf(broMember(memberID), "contribution");
    public virtual string getBroMemberHonor(string memberID) => numberOf(broMember(memberID), "gloryMedals");
    public virtual string getBroMemberPoints(string memberID) => numberOf(broMember(memberID), "warPoints");

    public virtual string getOppBroMemberName(string memberID) => oppBroMember(memberID).Text("memberName");
    public virtual string getOppBroMemberTitle(string memberID) => broTitle(oppBroMember(memberID)) ?? "";
    public virtual string getOppBroMemberHonor(string memberID) => numberOf(oppBroMember(memberID), "gloryMedals");
    public virtual string getOppBroMemberPoints(string memberID) => numberOf(oppBroMember(memberID), "warPoints");

    private XSONObject broMember(string id) => brotherhood.At("members", id ?? "");
    private XSONObject oppBroMember(string id) => brotherhood.At("oppBro", "members", id ?? "");

    /// <summary>
    /// The president flag is tested first, so it wins over an officer flag.
    /// </summary>
    private string broTitle(XSONObject member) => member is null ? null
        : text(member.Int("president") == 1 ? "BroLeader" : member.Int("officer") == 1 ? "BroOfficer" : "BroMember");

    /// <summary>
    /// Without a record the text is empty, so a missing member can be told from one who has 0.
    /// </summary>
    private string numberOf(XSONObject member, string name) => member is null ? "" : getNumberText(member.Long(name));
}
