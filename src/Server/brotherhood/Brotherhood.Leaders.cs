using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>A brotherhood's president and officers, and who succeeds the president.</summary>
internal sealed partial class Brotherhood
{
    private const string PromotedToOfficer = "PromoteToOfficer";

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
            Tell(id, PromotedToOfficer);
        }
        Keep();
    }

    /// <summary>
    /// Makes an officer an ordinary member. If the letter about his promotion hasn't reached him yet, it never will. Otherwise, a leader could fill the mailbox of
    /// a sleeping member by promoting and demoting him again and again.
    /// </summary>
    public void Demote(string id)
    {
        if (IsPresident(id) || Members[id] is not { } member) throw new Refusal("verificationFailed");
        member.SetField("officer", 0);
        world.Players.Find(id)?.Withdraw(PromotedToOfficer);
        Keep();
    }

    /// <summary>Gives the place of a president who has stopped playing to his successor. Both of them get a letter.</summary>
    public void ReplacePresident()
    {
        var (absent, next) = (President, Heir);
        Lead(next.Id);
        // Games that don't know this type of message show its title and content.
        absent.Send(Row.Of(("msgType", "BroNewLeader"), ("leader", next.Name), ("title", "Brotherhood"), ("content", $"While you were away, {next.Name} became the leader of your brotherhood.")));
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

    /// <summary>Sends a member a letter, unless he still has the same one from an earlier time.</summary>
    private void Tell(string id, string message)
    {
        if (world.Players.Find(id) is not { IsComputer: false } player) return;
        // The record may still list a letter that his devices have deleted because of its age.
        if (player["interact"].Must("messages").list.Any(letter => letter["msgType"]?.str == message && letter.Outdated(world.Now) is null)) return;
        player.Send(Row.Of(("msgType", message)));
    }
}
