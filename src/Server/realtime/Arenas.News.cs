using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What each device knows of the arenas it has asked for, so that it's told only of changes.</summary>
internal sealed partial class Arenas
{
    private readonly Dictionary<(string Player, string Arena), BSONObject> known = [];

    /// <summary>The whole arena, for a device that asks.</summary>
    public BSONObject Show(Player player, string id) => known[(player.Id, id)] = State(player, id);

    /// <summary>A message for each arena in which something has changed since the device heard of it last.</summary>
    public List<BSONObject> News(string playerId)
    {
        var news = new List<BSONObject>();
        if (world.Players.Find(playerId) is not { } player) return news;
        foreach (var key in known.Keys.Where(key => key.Player == playerId).ToList())
        {
            var now = State(player, key.Arena);
            var changes = ArenaChanges.Between(known[key], now);
            known[key] = now;
            if (changes.Count > 0) news.Add(Row.Of(("ServiceName", "MapUpdates"), ("uaid", key.Arena), ("updates", changes)));
        }
        return news;
    }

    /// <summary>The device moves its own troops itself as soon as it has the order's reply.</summary>
    private void Moved(Player player, string id, BSONObject march)
    {
        if (!known.TryGetValue((player.Id, id), out var before)) return;
        var now = State(player, id)["player"]["cities"];
        foreach (var place in new[] { march["sourceCity"].str, march["targetCity"].str })
            if (now.HasField(place)) before["player"]["cities"].SetField(place, now[place]);
    }
}
