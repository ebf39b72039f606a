using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>All brotherhoods.</summary>
internal sealed class Brotherhoods(World world)
{
    /// <summary>The brotherhood, or null.</summary>
    public Brotherhood Find(string id) =>
        !string.IsNullOrEmpty(id) && world.Store.Find(Brotherhood.Kind, id) is { } tree ? new Brotherhood(world, tree) : null;

    /// <summary>Name and icon of the brotherhood, or null for none.</summary>
    public BSONObject Badge(string id) => Find(id)?.Badge;

    public IEnumerable<Brotherhood> All() => world.Store.Ids(Brotherhood.Kind).Select(Find);

    /// <summary>Those of a nation; where nobody has founded one, computer players do.</summary>
    public List<Brotherhood> In(string nation)
    {
        var found = All().Where(brotherhood => brotherhood.Tree["brotherhoodNation"].str == nation).ToList();
        if (found.Count == 0 && GeographyTables.Capital(nation) is not null) found.Add(Settle(nation));
        return found;
    }

    public Brotherhood Found(Player founder, string name, string icon, string nation, string description)
    {
        TypedText.Name(name);
        if (All().Any(other => string.Equals(other.Name, name, StringComparison.OrdinalIgnoreCase))) throw new Refusal("usernameTaken");
        var tree = Row.Of(
            ("ubid", Guid.NewGuid().ToString()), ("brotherhoodName", name), ("brotherhoodIcon", icon), ("brotherhoodNation", nation),
            ("brotherhoodDesc", description));
        var rest = new TreePattern(world.Now).Family("scroll", Tables.Of("Scrolls").keys).Family("compoundScroll", Tables.Of("CompoundScrolls").keys)
            .Expand(Tables.Text("brotherhood.json"));
        foreach (var field in rest.keys) tree.AddField(field, rest[field]);
        tree.AddField("units", Troops.Make(1, 0));
        tree.AddField("items", PlayerDatabase.Items());
        var brotherhood = new Brotherhood(world, tree);
        brotherhood.Join(founder, founds: true);
        return brotherhood;
    }

    private Brotherhood Settle(string nation)
    {
        var members = world.Players.Computers(nation).Select(world.Players.Find).Where(player => player.Brotherhood == "").ToList();
        if (members.Count == 0) members.Add(Crowd.Newcomer(world, nation));
        var brotherhood = Found(members[0], GeographyTables.Capital(nation)["na"].str + " Guard", "bro" + (1 + nation.Sum(letter => letter) % 22), nation, "");
        foreach (var member in members.Skip(1)) brotherhood.Join(member);
        return brotherhood;
    }
}
