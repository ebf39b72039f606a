using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>A brotherhood's president and officers, and who succeeds the president.</summary>
internal sealed partial class Brotherhood
{
    public Player President => world.Players.Of(Members.keys.First(IsPresident));

    public bool IsLedByComputer => President.IsComputer;

    public bool IsPresident(string player) => Members.Long(player, "president") == 1;

    public bool IsOfficer(string player) => IsPresident(player) || Members.Long(player, "officer") == 1;

    /// <summary>Promotes a member to officer, or an officer to president, and tells him.</summary>
    public void Promote(string id)
    {
        var member = Members[id] ?? throw new Refusal("verificationFailed");
        if (member.Long("officer") == 1) Lead(id);
        else
        {
            member.SetField("officer", 1);
            Tell(id, "PromoteToOfficer");
        }
        Keep();
    }

    /// <summary>
    /// Only the president can begin wars and spend the funds. So if he stays away for two weeks, somebody who still plays takes his place. In the second week,
    /// others must have missed him: after a pause of the server or of all members, whoever comes back first doesn't become the president at once.
    /// </summary>
    public void ReplaceAbsentPresident()
    {
        const long Week = 7 * Day;
        var president = President;
        if (president.IsComputer || president.LastPlayed > world.Now - Week) return;
        var place = Members.Must(president.Id);
        if (place.Long("missed") <= president.LastPlayed) place.SetField("missed", world.Now);
        else if (place.Long("missed") <= world.Now - Week && Heir is { HasStopped: false } heir) Lead(heir.Id);
        else return;
        Keep();
    }

    /// <summary>
    /// The member who succeeds the president. People come before computer players, those who still play before all others, and officers before other members.
    /// Among equals, it is whoever has contributed the most.
    /// </summary>
    private Player Heir => Players.OrderBy(static player => player.IsComputer).ThenBy(static player => player.HasStopped)
        .ThenByDescending(player => Members.Long(player.Id, "officer")).ThenByDescending(player => Members.Long(player.Id, "totalContribution")).First();

    private void Lead(string id)
    {
        var next = Members.Must(id);
        foreach (var member in Members.list) member.SetField("president", 0);
        next.Set(("president", 1), ("officer", 1));
        tree.SetField("president", next.Text("memberName"));
        world.Council.Show(this);
        Tell(id, "PromoteToLeader");
    }

    private void Tell(string id, string message)
    {
        if (world.Players.Find(id) is { IsComputer: false } player) player.Send(Row.Of(("msgType", message)));
    }
}
