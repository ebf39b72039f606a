using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>All brotherhoods, and who wants to join them.</summary>
internal sealed partial class Brotherhoods
{
    internal const string Applied = "applied";

    private readonly World world;
    private readonly Settlers settlers;

    public Brotherhoods(World world)
    {
        (this.world, settlers) = (world, new(world));
        MakeTable();
    }

    public Brotherhood? Find(string? id) => string.IsNullOrEmpty(id) || world.Store.Find(Brotherhood.Kind, id) is not { } tree ? null : new Brotherhood(world, tree);

    /// <summary>A brotherhood whose id comes from the server's own lists, so it must exist.</summary>
    private Brotherhood Of(string id) => Find(id) ?? throw new KeyNotFoundException($"brotherhood {id}");

    /// <summary>The name and icon of the brotherhood, or null if there is no brotherhood with this id.</summary>
    public BSONObject? Badge(string id) => Find(id)?.Badge;

    /// <summary>
    /// Counts the stars of all brotherhoods' soldiers again. A world may still have soldiers who were given the stars of those before them.
    /// </summary>
    public void RecountStars() => world.Once("brotherhoodStars", () =>
    {
        foreach (var own in All().Where(static own => Names.Units.Any(type => own.Tree.Long("units", type, "star") > 1)).ToList())
            Steward.Do(own, "", static game =>
            {
                foreach (var type in Names.Units.Where(game.isBroUnitTypeUnlocked)) game.updateBroUnitStar(game.u.getBroCurrentUnitNameByType(type), type);
                return true;
            });
    });

    /// <summary>The brotherhoods of a nation, the most honored first. If the brotherhoods of computer players don't exist yet, they are created now.</summary>
    public List<Brotherhood> In(string nation)
    {
        settlers.Settle(nation);
        return Known(nation);
    }

    /// <summary>Makes sure that the nation has at least one brotherhood.</summary>
    public void Settle(string nation) => settlers.Settle(nation, 1);

    public void GatherLeaders() => settlers.Gather();

    public Brotherhood Found(Player founder, string name, string icon, string nation, string description)
    {
        name = TypedText.Name(name);
        if (!IsFree(name)) throw new Refusal("usernameTaken");
        var tree = Row.Of(
            ("ubid", Guid.NewGuid().ToString()), ("brotherhoodName", name), ("brotherhoodIcon", icon), ("brotherhoodNation", nation),
            ("brotherhoodDesc", description));
        var rest = new TreePattern(world.Now).Expand(Tables.Text("brotherhood.json"));
        foreach (var field in rest.keys) tree.AddField(field, rest[field]);
        // Members can borrow soldiers from the first day on.
        tree.AddField("units", Troops.Make(1, 0));
        tree.Must("units").Must("lightInfantry").SetField("own", Recruits);
        var brotherhood = new Brotherhood(world, tree);
        brotherhood.CountSoldiers();
        brotherhood.Join(founder, founds: true);
        return brotherhood;
    }

    private const int Recruits = 20, MostApplicants = 50;

    /// <summary>Adds the player to the brotherhood's applicants. A computer president accepts everybody at once.</summary>
    public void Apply(Player player, Brotherhood brotherhood)
    {
        if (brotherhood.IsLedByComputer)
        {
            Admit(brotherhood, player);
            return;
        }
        var applicants = brotherhood.Tree.Must("applicants");
        applicants.SetField(player.Id, Row.Of(
            ("applicantNation", player.Nation), ("applicantName", player.Name),
            ("applicantPrestige", player.IsComputer ? Crowd.Prestige(player["units"]) : player["playerInfo"].Long("prestige")), ("applicantGloryMedals", player.Honor)));
        if (!player.IsComputer) PutPeopleFirst(applicants);
        // The list is kept short, since every member gets it.
        if (applicants.Count > MostApplicants) applicants.RemoveField(applicants.keys.OrderBy(id => applicants.Long(id, "applicantGloryMedals")).First());
        brotherhood.Keep();
        Remember(player, brotherhood);
    }

    private void PutPeopleFirst(BSONObject applicants)
    {
        foreach (var id in applicants.keys.Where(id => world.Players.Find(id) is { IsComputer: true }).ToList())
        {
            var applicant = applicants[id];
            applicants.RemoveField(id);
            applicants.AddField(id, applicant);
        }
    }

    /// <summary>Notes that the player has asked to join the brotherhood. Because of this note, a computer player doesn't ask again.</summary>
    public void Remember(Player player, Brotherhood brotherhood)
    {
        var interact = player["interact"];
        if (!interact.HasField(Applied)) interact.AddField(Applied, BSONObject.obj);
        interact.Must(Applied).SetField(brotherhood.Id, world.Now);
        player.Keep("interact");
    }

    public static bool HasApplied(Player player, Brotherhood brotherhood) => player["interact"][Applied]?.HasField(brotherhood.Id) == true;

    /// <summary>
    /// Accepts an applicant, even if others have taken his place on the list since it was sent to the officer's device. If he has joined another brotherhood by
    /// now, he is only removed from the list, and the result is false.
    /// </summary>
    public bool Accept(Brotherhood brotherhood, string applicant)
    {
        var player = world.Players.Find(applicant);
        if (player is { Brotherhood: "" } && HasApplied(player, brotherhood)) Admit(brotherhood, player);
        else Decline(brotherhood, applicant);
        return player is null || player.Brotherhood == "" || player.Brotherhood == brotherhood.Id;
    }

    public void Decline(Brotherhood brotherhood, string applicant)
    {
        brotherhood.Tree.Must("applicants").RemoveField(applicant);
        brotherhood.Keep();
    }

    /// <summary>Shows a player's new name and nation to his brotherhood or, if he has none yet, to those that he has asked to join.</summary>
    public void Rename(Player player)
    {
        Find(player.Brotherhood)?.Rename(player);
        foreach (var id in player["interact"].Keys(Applied))
            if (Find(id) is { } other && other.Tree.Must("applicants")[player.Id] is { } applicant)
            {
                applicant.Set(("applicantNation", player.Nation), ("applicantName", player.Name));
                other.Keep();
            }
    }

    /// <summary>Removes the player from all lists of applicants, because he now has a brotherhood.</summary>
    public void ForgetApplications(Player player)
    {
        if (player["interact"][Applied] is not { } applied) return;
        player["interact"].RemoveField(Applied);
        foreach (var id in applied.keys)
            if (Find(id) is { } other && other.Tree.Must("applicants").HasField(player.Id)) Decline(other, player.Id);
    }

    /// <summary>
    /// Adds a new member. A computer player says hello himself. Anybody else is welcomed, and gets the brotherhood's whole record with his next heartbeat.
    /// </summary>
    private void Admit(Brotherhood brotherhood, Player player)
    {
        brotherhood.Join(player);
        if (!player.IsComputer) player.Send(Row.Of(("msgType", "BroJoined")));
        world.SmallTalk.Greet(brotherhood, player);
    }
}
