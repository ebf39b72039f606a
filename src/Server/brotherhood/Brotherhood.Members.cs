using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>A brotherhood's members: how they join, change and leave.</summary>
internal sealed partial class Brotherhood
{
    public IEnumerable<Player> Players => Members.keys.Select(world.Players.Find).OfType<Player>();

    public IEnumerable<Player> People => Players.Where(static player => !player.IsComputer);

    /// <summary>The human members who haven't stopped playing.</summary>
    public IEnumerable<Player> Active => People.Where(static player => !player.HasStopped);

    public IEnumerable<Player> Computers => Players.Where(static player => player.IsComputer);

    public bool IsFull => Members.Count >= tree.Long("maxMember");

    /// <summary>
    /// Whether the member takes part in the brotherhood's war. Those who joined after it had begun don't, and some others sit it out to make the sides equal.
    /// </summary>
    public bool Fights(string player) => Members[player]?.HasField("warBlock") == false;

    public void Join(Player player, bool founds = false)
    {
        if (player.Brotherhood != "" || IsFull) throw new Refusal("verificationFailed");
        Enter(player, founds);
        if (founds) tree.SetField("president", player.Name);
        Count();
        Introduce(player);
    }

    /// <summary>Adds several computer players at once. None of them may belong to a brotherhood yet.</summary>
    public void Welcome(IReadOnlyCollection<Player> players)
    {
        foreach (var player in players) Enter(player);
        Count();
        foreach (var player in players) Introduce(player);
    }

    /// <summary>Shows a member's new name to the others and to the enemy in a war. If he is the president, his nation becomes the brotherhood's.</summary>
    public void Rename(Player player)
    {
        Members.Must(player.Id).SetField("memberName", player.Name);
        if (IsPresident(player.Id))
        {
            tree.Set(("president", player.Name), ("brotherhoodNation", player.Nation));
            world.Council.Show(this);
        }
        Keep();
        world.Wars.Introduce(this, player);
        if (IsPresident(player.Id)) world.Cities.Introduce(this);
    }

    /// <summary>Updates the member's honor that the others see, and the brotherhood's total.</summary>
    public void NoteHonor(Player player)
    {
        if (Members[player.Id] is not { } member || member.Long("gloryMedals") == player.Honor) return;
        member.SetField("gloryMedals", player.Honor);
        Count();
    }

    /// <summary>Removes a member. If he was the president, his successor takes over. A brotherhood without members is deleted.</summary>
    public void Leave(Player player)
    {
        var presided = IsPresident(player.Id);
        world.Missions.KeepShare(this, player);
        Members.RemoveField(player.Id);
        player["interact"].SetField("ubid", "");
        CallSoldiersHome(player);
        player.Keep("interact");
        player.Withdraw("BroWar");
        Introduce(player);
        if (!People.Any()) world.Wars.CallOff(this);
        if (Members.Count == 0)
        {
            world.Store.Remove(Kind, Id);
            world.BrotherhoodLife.Forget(this);
            return;
        }
        if (presided) Lead(Heir.Id);
        Count();
    }

    /// <summary>Recounts members and honor, and stores the changes.</summary>
    public void Count()
    {
        tree.SetField("currentMember", Members.Count);
        tree.SetField("gloryMedals", Members.list.Sum(member => member.Long("gloryMedals")));
        Keep();
    }

    private void Enter(Player player, bool founds = false)
    {
        Members.AddField(player.Id, Row.Of(
            ("memberID", player.Id), ("memberName", player.Name), ("president", founds ? 1 : 0), ("officer", founds ? 1 : 0),
            ("contribution", 0), ("totalContribution", 0), ("lv", 1), ("gloryMedals", player.Honor), ("warPoints", 0), ("chanceLeft", 0),
            ("joined", founds ? 0 : world.Now)));
        if (tree.Long("warStatus") == BroWarStatus.AtWar) Members.Must(player.Id).SetField("warBlock", true);
        player["interact"].SetField("ubid", Id);
        world.Brotherhoods.ForgetApplications(player);
        player.Keep("interact");
    }

    /// <summary>Shows on the world map and on the battle maps which brotherhood the player belongs to now.</summary>
    private void Introduce(Player player)
    {
        world.Cities.Introduce(player);
        world.RealTimeArenas.Introduce(player);
    }
}
