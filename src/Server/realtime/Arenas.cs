using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The rounds of the real-time war. The world and each nation have one round at a time. Players can also begin short rounds, called matches, and any
/// number of matches can go on at once.
/// </summary>
internal sealed partial class Arenas(World world)
{
    private const string Kind = "rounds", Camp = "camp";

    /// <summary>A player who looks at his map again this soon gets no message about what he has missed.</summary>
    private const long Glance = 5 * Minute;

    /// <summary>The rounds as they were read from the store. Each is valid as long as the store still holds the same record.</summary>
    private readonly Dictionary<string, (BSONObject Record, WarMap Map)> read = [];

    /// <summary>The news for devices that show a map.</summary>
    public ArenaNews News { get; } = new(world);

    /// <summary>The round as it is now, or null.</summary>
    public WarMap? Find(string id)
    {
        if (world.Store.Find(Kind, id) is not { } record) return null;
        if (!read.TryGetValue(id, out var known) || !ReferenceEquals(known.Record, record)) read[id] = known = (record, new WarMap(world, record));
        var map = known.Map;
        // This must be called even if nothing is due, because it also sets the map's clock. With the old time, a new march would begin too early.
        var passed = map.Advance();
        if (map.HasEnded || !passed && map.Until > world.Now) return map;
        if (map.Until <= world.Now) End(map);
        Keep(map);
        return map;
    }

    /// <summary>Returns the map as the player sees it. From then on, the server sends every change on the map to his device.</summary>
    public BSONObject Show(Player player, WarMap map)
    {
        News.Watch(map, player.Id);
        // A player who was away from the map only for a moment needs no message: the map itself shows him what has happened.
        if (!map.HasEnded) TellMissed(player, map, shortest: Glance);
        return map.Show(player);
    }

    /// <summary>
    /// Sends a player's troops to a place. Soldiers who are still in his camp can go only to a rally point, and are there at once. All others march from where
    /// they are. Returns the order as it was carried out, and the map's new version.
    /// </summary>
    public (BSONObject March, long Version) Deploy(Player player, BSONObject order)
    {
        var (map, source, target) = (Joined(player, order.Text("uaid")), order.Text("sourceCity"), order.Text("targetCity"));
        var wanted = Wanted(order["units"]);
        March march;
        if (source != Camp)
        {
            if (!player.HasTimeToMarch()) throw Refusal.To(player, "more marches than he could order");
            march = map.Send(player, source, target, wanted, order.Text("ucid"));
        }
        else
        {
            if (!map.Places.ContainsKey(target) || !Ground.IsRally(target)) throw new Refusal("verificationFailed");
            var soldiers = player.March(Front.Arenas, wanted);
            if (soldiers.IsEmpty) throw new Refusal("verificationFailed");
            march = map.Land(player, target, soldiers);
        }
        Keep(map);
        return (map.Show(march, isKnown: true), map.Version);
    }

    /// <summary>Makes a march arrive sooner, and returns the price.</summary>
    public BSONObject Accelerate(Player player, string id, string march, string key)
    {
        var map = Joined(player, id);
        if (!key.StartsWith("accelerate", StringComparison.Ordinal) || settings[key] is not { } choice) throw new Refusal("verificationFailed");
        var price = choice.Must("gem").n;
        if (player["playerInfo"].Long("gem") < price) throw new Refusal("verificationFailed");
        map.Accelerate(player, march, choice.Must("minute").n * Minute);
        Keep(map);
        return Row.Of(("gem", price));
    }

    public void Recall(Player player, string id, string march)
    {
        var map = Joined(player, id);
        player.ComeHome(map.Recall(player, march));
        Keep(map);
    }

    public void Strike(Player player, string id, string target)
    {
        var map = Joined(player, id);
        map.Strike(player, target);
        Keep(map);
    }

    public void Note(Player player, string id, string place, string memo)
    {
        var map = Joined(player, id);
        map.Note(player, place, memo);
        Keep(map);
    }

    /// <summary>Must be called when the player has joined or left a brotherhood, since its members don't fight each other on the maps.</summary>
    public void Introduce(Player player)
    {
        foreach (var id in Entered(player))
            if (Find(id) is { HasEnded: false } map)
            {
                map.Introduce(player);
                Keep(map);
            }
    }

    private WarMap Joined(Player player, string id) =>
        Find(id) is { HasEnded: false } map && map.Seats.ContainsKey(player.Id) ? map : throw new Refusal("verificationFailed");

    /// <summary>The soldiers whom an order asks for. Only the number of each type counts, not what else the order says about them.</summary>
    private static Corps Wanted(BSONObject? units)
    {
        var wanted = new long[Names.Units.Length];
        foreach (var name in units.Keys())
            if (Array.IndexOf(Names.Units, units.At(name, "unitType")?.str ?? name) is >= 0 and var type) wanted[type] += Math.Clamp(units.Long(name, "own"), 0, int.MaxValue);
        return new(type => wanted[type]);
    }

    private void Keep(WarMap map)
    {
        map.CountVersion();
        var record = map.Record();
        read[map.Id] = (record, map);
        world.Store.Keep(Kind, map.Id, record);
    }
}
