using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>A brotherhood as the store keeps it. Call <see cref="Keep"/> after changing its <see cref="Tree"/>.</summary>
internal sealed partial class Brotherhood(World world, BSONObject tree)
{
    public const string Kind = "brotherhoods";

    public BSONObject Tree => tree;
    public string Id => tree.Text("ubid");
    public string Name => tree.Text("brotherhoodName");
    public BSONObject Members => tree.Must("members");

    /// <summary>Name and icon, for lists and reports.</summary>
    public BSONObject Badge => Row.Of(("brotherhoodName", Name), ("brotherhoodIcon", tree.Text("brotherhoodIcon")));

    /// <summary>The record as it is sent to a member who already has the tables of levels.</summary>
    public BSONObject Sent => BrotherhoodRecord.Whole(tree, withTables: false);

    public BSONObject Whole() => BrotherhoodRecord.Whole(tree, withTables: true);

    /// <summary>Stores the changes; members see them with their next heartbeats.</summary>
    public void Keep()
    {
        tree.SetField("version", tree.Long("version") + 1);
        world.Store.Keep(Kind, Id, tree);
    }

    /// <summary>Stores the values of a record that <see cref="Whole"/> has returned and the caller has changed.</summary>
    public void Take(BSONObject whole)
    {
        var changed = BrotherhoodRecord.Stored(whole);
        foreach (var name in changed.keys) tree.SetField(name, changed[name]);
        Keep();
    }

    /// <summary>Adds an entry to one of the record's lists, and drops the oldest if there are too many.</summary>
    public void Note(string list, BSONObject entry)
    {
        const int Newest = 20;
        var kept = BSONObject.arr;
        foreach (var known in tree.Must(list).list.Append(entry).TakeLast(Newest)) kept.Add(known);
        tree.SetField(list, kept);
    }

    /// <summary>Notes who has attacked a member, so that the others can take revenge.</summary>
    /// <param name="id">The attack's id.</param>
    /// <param name="attacker">The attacker's name.</param>
    /// <param name="face">What members see of the attacker.</param>
    public void Want(string id, string attacker, BSONObject face, Player victim, long at) => Note("wantedList", Row.Of(
        ("urid", id), ("attackerName", attacker), ("defenderName", victim.Name), ("attackerPlayerInfo", face),
        ("validTimestamp", at), ("broRevenged", false), ("revenger", "")));

    /// <summary>
    /// The entry of "wantedList" for which the member may take revenge on the raider. Null if there is none: each raid can be avenged only once, each member can
    /// try it only once, and a raider who has joined the brotherhood is safe.
    /// </summary>
    /// <param name="named">The id of the raid that the member's device has named. If that one isn't open to him, another one of the same raider counts.</param>
    public BSONObject? Wanted(Player avenger, Player raider, string? named = null) => Members.HasField(raider.Id) ? null : tree.Must("wantedList").list
        .Where(entry => entry.Must("attackerPlayerInfo")["uuid"]?.str == raider.Id && !entry.Flag("broRevenged") && entry["tried"]?.HasField(avenger.Id) != true)
        .OrderByDescending(entry => entry.Text("urid") == named).FirstOrDefault();
}
