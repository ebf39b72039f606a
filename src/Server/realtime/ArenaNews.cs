using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// Finds out what has changed on the maps that devices show. Each change is written only once for all devices, in up to three forms: for the player whose
/// soldiers it concerns, for the other members of his brotherhood (his fellows), and for everybody else.
/// </summary>
internal sealed class ArenaNews(World world)
{
    /// <summary>A map as it was last reported. The faces are what everybody sees of its places.</summary>
    private sealed record Told(
        long Version, long Strongest, Dictionary<string, Place> Places, Dictionary<string, BSONObject> Faces, Dictionary<string, March> Marches,
        Dictionary<string, string> Brotherhoods);

    /// <summary>One change, written for the owner of the soldiers, for his fellows and for everybody else; null for those who don't see it.</summary>
    private readonly record struct Update(string Owner, string? Own, string? Fellow, string? Other);

    private readonly Dictionary<string, HashSet<string>> watchers = [];
    private readonly Dictionary<string, Told> told = [];

    /// <summary>The players whose devices are connected. Nobody else gets any changes, so nobody else counts as watching.</summary>
    private readonly HashSet<string> connected = [];

    /// <summary>Whether any device shows a map.</summary>
    public bool IsAwaited => watchers.Count > 0;

    /// <summary>Must be called when a device gets a map. From then on, the device also gets the map's changes.</summary>
    public void Watch(WarMap map, string player)
    {
        if (!connected.Contains(player)) return;
        if (!watchers.TryGetValue(map.Id, out var players))
        {
            watchers[map.Id] = players = [];
            told[map.Id] = Now(map, map.Places.ToDictionary(static place => place.Key, place => map.Face(place.Value)));
        }
        players.Add(player);
    }

    public bool IsWatched(string map, string player) => watchers.TryGetValue(map, out var players) && players.Contains(player);

    /// <summary>Must be called when a player's device greets the server. It then gets no changes until it has asked for a map.</summary>
    public void Greet(string player)
    {
        Forget(player);
        connected.Add(player);
    }

    /// <summary>Must be called when a player's device is gone.</summary>
    public void Forget(string player)
    {
        connected.Remove(player);
        foreach (var (map, players) in watchers)
            if (players.Remove(player) && players.Count == 0)
            {
                watchers.Remove(map);
                told.Remove(map);
            }
    }

    /// <summary>
    /// For each map that has changed, returns a message to each player who watches it. If somebody on the map has joined or left the player's brotherhood, or the
    /// player himself has, the message is null: then the player's device must ask for the map again, since he has different fellows now.
    /// </summary>
    public List<(string Player, string? Message)> Collect()
    {
        List<(string, string?)>? news = null;
        foreach (var (id, players) in watchers)
        {
            if (world.RealTimeArenas.Find(id) is not { } map || told[id] is var before && before.Version == map.Version) continue;
            news ??= [];
            var now = told[id] = Now(map, before.Faces);
            var moved = before.Brotherhoods.Keys.Where(seat => now.Brotherhoods.TryGetValue(seat, out var own) && own != before.Brotherhoods[seat]).ToHashSet();
            var updates = Compare(map, before, now, moved);
            var head = $$"""{"ServiceName":"MapUpdates","serverTime":{{world.Now}},"uaid":"{{id}}","version":{{map.Version}},"updates":[""";
            foreach (var player in players)
                if (HasNewFellows(player)) news.Add((player, null));
                else news.Add((player, $"{head}{string.Join(',', updates.Select(update => Seen(map, update, player)).Where(static text => text is not null))}]}}"));

            bool HasNewFellows(string player) => moved.Contains(player) || now.Brotherhoods.GetValueOrDefault(player) is { Length: > 0 } own
                && moved.Any(other => before.Brotherhoods[other] == own || now.Brotherhoods[other] == own);
        }
        return news ?? [];
    }

    private static Told Now(WarMap map, Dictionary<string, BSONObject> faces) => new(
        map.Version, map.StrongestGarrison, new(map.Places), faces, new(map.Marches),
        map.Seats.ToDictionary(static seat => seat.Key, static seat => seat.Value.Brotherhood));

    private static string? Seen(WarMap map, Update update, string player) =>
        update.Owner == player ? update.Own : map.IsFellow(player, update.Owner) ? update.Fellow : update.Other;

    /// <param name="moved">The players who have joined or left a brotherhood. Others see this at their places and marches.</param>
    private static List<Update> Compare(WarMap map, Told before, Told now, HashSet<string> moved) =>
    [
        ForAll(Set("ctl.version", new BSONObject(now.Version))),
        .. before.Strongest == now.Strongest ? [] : (ReadOnlySpan<Update>)[ForAll(Set("ctl.strongest", new BSONObject(now.Strongest)))],
        .. now.Places.Values.Where(place => moved.Count > 0 || place != before.Places[place.Id])
            .SelectMany(place => Compare(map, before.Places[place.Id], place, now.Faces)),
        .. CompareMarches(map, before.Marches, now.Marches, moved),
    ];

    private static IEnumerable<Update> Compare(WarMap map, Place old, Place place, Dictionary<string, BSONObject> faces)
    {
        var id = place.Id;
        var (face, known) = (map.Face(place), faces[id]);
        faces[id] = face;
        foreach (var field in face.keys)
            if (known[field]?.Print() != face.Must(field).Print()) yield return ForAll(Set($"cities.{id}.{field}", face.Must(field)));
        foreach (var owner in old.Troops.Concat(place.Troops).Select(static troops => troops.Owner).Distinct())
            if (!old.Of(owner).Equals(place.Of(owner)))
            {
                var (army, key) = (map.Show(owner, place.Of(owner)), $"brotherhood.cities.{id}.deployData");
                yield return new(owner, Set($"player.cities.{id}.deployData", army), army.Count == 0 ? Remove(key, owner) : Set($"{key}.{owner}", army), null);
            }
        foreach (var owner in new[] { old.Holder, place.Holder }.Distinct())
            if (owner != "" && WarMap.ArmedFor(old, owner) != WarMap.ArmedFor(place, owner))
                yield return new(owner, Set($"player.cities.{id}.weaponAvailableUntil", new BSONObject(WarMap.ArmedFor(place, owner))), null, null);
    }

    private static IEnumerable<Update> CompareMarches(WarMap map, Dictionary<string, March> before, Dictionary<string, March> now, HashSet<string> moved)
    {
        foreach (var (id, march) in now)
            if (moved.Contains(march.Owner) || before.GetValueOrDefault(id) is var old && old != march && !(old is not null && old with { IsThere = march.IsThere } == march))
            {
                var (key, known) = ($"cities.{march.Target}.marchData.{id}", map.Show(march, isKnown: true));
                yield return new(march.Owner, Set("player." + key, known), Set("brotherhood." + key, known), Set(key, map.Show(march, isKnown: false)));
            }
        foreach (var (id, march) in before)
            if (!now.ContainsKey(id))
            {
                var key = $"cities.{march.Target}.marchData";
                yield return new(march.Owner, Remove("player." + key, id), Remove("brotherhood." + key, id), Remove(key, id));
            }
    }

    private static Update ForAll(string text) => new("", text, text, text);

    /// <summary>A command that sets a value on the device. An object or a list is sent as a text, with a backslash before each quotation mark.</summary>
    private static string Set(string key, BSONObject value) =>
        Row.Of(("cmd", "set"), ("key", key), ("value", value.isContainer ? BSONObject.StringObject(value.Print().Replace("\"", "\\\"")) : value)).Print();

    private static string Remove(string key, string name) => Row.Of(("cmd", "remove"), ("key", key), ("value", name)).Print();
}
