using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>All brotherhoods, and who wants to join them.</summary>
internal sealed class Brotherhoods(World world)
{
    private const string Applied = "applied";

    private BrotherhoodIndex index => field ??= new(world);

    /// <summary>The brotherhood, or null.</summary>
    public Brotherhood Find(string id)
    {
        if (string.IsNullOrEmpty(id) || world.Store.Find(Brotherhood.Kind, id) is not { } tree) return null;
        if (BrotherhoodRecord.IsOld(tree)) world.Store.Keep(Brotherhood.Kind, id, tree = BrotherhoodRecord.Stored(tree));
        return new Brotherhood(world, tree);
    }

    /// <summary>Name and icon of the brotherhood, or null for none.</summary>
    public BSONObject Badge(string id) => Find(id)?.Badge;

    public IEnumerable<Brotherhood> All() => index.Best().Select(Find);

    /// <summary>The most honored ones whose names contain that text.</summary>
    public IEnumerable<Brotherhood> Named(string name) => index.Named(name).Select(Find);

    /// <summary>Those of a nation, the most honored first; where nobody has founded one, computer players do.</summary>
    public List<Brotherhood> In(string nation)
    {
        var found = index.In(nation).ConvertAll(Find);
        if (found.Count == 0 && GeographyTables.Capital(nation) is not null) found.Add(Settle(nation));
        return found;
    }

    public Brotherhood Found(Player founder, string name, string icon, string nation, string description)
    {
        TypedText.Name(name);
        if (index.Has(name)) throw new Refusal("usernameTaken");
        var tree = Row.Of(
            ("ubid", Guid.NewGuid().ToString()), ("brotherhoodName", name), ("brotherhoodIcon", icon), ("brotherhoodNation", nation),
            ("brotherhoodDesc", description));
        var rest = new TreePattern(world.Now).Expand(Tables.Text("brotherhood.json"));
        foreach (var field in rest.keys) tree.AddField(field, rest[field]);
        // There is somebody to borrow from the first day on.
        tree.AddField("units", Troops.Make(1, 0));
        tree["units"]["lightInfantry"].SetField("own", Recruits);
        tree["barrack"].SetField("currentPopulation", Recruits * GameTables.Population("lightInfantry"));
        var brotherhood = new Brotherhood(world, tree);
        brotherhood.Join(founder, founds: true);
        return brotherhood;
    }

    private const int Recruits = 20;

    /// <summary>Computer presidents take everybody.</summary>
    public void Apply(Player player, Brotherhood brotherhood)
    {
        if (brotherhood.IsLedByComputer)
        {
            Admit(brotherhood, player);
            return;
        }
        brotherhood.Tree["applicants"].SetField(player.Id, Row.Of(
            ("applicantNation", player.Nation), ("applicantName", player.Name),
            ("applicantPrestige", player["playerInfo"]["prestige"].n), ("applicantGloryMedals", player.Honor)));
        brotherhood.Keep();
        var interact = player["interact"];
        if (!interact.HasField(Applied)) interact.AddField(Applied, BSONObject.obj);
        interact[Applied].SetField(brotherhood.Id, world.Now);
        player.Keep("interact");
    }

    /// <summary>Who belongs to another one by now only leaves the list.</summary>
    public void Accept(Brotherhood brotherhood, string applicant)
    {
        if (!brotherhood.Tree["applicants"].HasField(applicant)) return;
        if (world.Players.Find(applicant) is { Brotherhood: "" } player) Admit(brotherhood, player);
        else Decline(brotherhood, applicant);
    }

    public void Decline(Brotherhood brotherhood, string applicant)
    {
        brotherhood.Tree["applicants"].RemoveField(applicant);
        brotherhood.Keep();
    }

    /// <summary>Who has joined one applies nowhere else any more.</summary>
    public void ForgetApplications(Player player)
    {
        if (player["interact"][Applied] is not { } applied) return;
        player["interact"].RemoveField(Applied);
        foreach (var id in applied.keys)
            if (Find(id) is { } other && other.Tree["applicants"].HasField(player.Id)) Decline(other, player.Id);
    }

    /// <summary>The new member's next heartbeat brings him all of it.</summary>
    private static void Admit(Brotherhood brotherhood, Player player)
    {
        brotherhood.Join(player);
        if (!player.IsComputer) player.Send(Row.Of(("msgType", "BroJoined")));
    }

    private Brotherhood Settle(string nation)
    {
        var members = world.Players.Computers(nation).Select(world.Players.Find).Where(player => player.Brotherhood == "").ToList();
        if (members.Count == 0) members.Add(Crowd.Newcomer(world, nation));
        var name = GeographyTables.Capital(nation)["na"].str;
        var brotherhood = Found(members[0], name[..Math.Min(name.Length, TypedText.LongestName - 6)] + " Guard", "bro" + (1 + nation.Sum(letter => letter) % 22), nation, "");
        foreach (var member in members.Skip(1)) brotherhood.Join(member);
        return brotherhood;
    }
}
