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
    /// The entry of "wantedList" for an attack. Null if there is none, if the attack has been avenged already, or if this member has tried to avenge it in vain.
    /// </summary>
    public BSONObject? Wanted(string? id, Player avenger) => tree.Must("wantedList").list
        .FirstOrDefault(entry => entry.Text("urid") == id && !entry.Flag("broRevenged") && entry["tried"]?.HasField(avenger.Id) != true);

    /// <summary>Whether the raider is on the wanted list, and this member hasn't tried to take revenge on him in vain.</summary>
    public bool MayAvenge(Player avenger, Player raider) => tree.Must("wantedList").list
        .Any(entry => entry.Must("attackerPlayerInfo")["uuid"]?.str == raider.Id && entry["tried"]?.HasField(avenger.Id) != true);
}
