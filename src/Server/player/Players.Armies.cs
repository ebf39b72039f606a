namespace Quorvel.Server;

/// <summary>
/// Players' whole armies: all their soldiers, whether they are at home, in cities of the world, on battle maps or on their way. If only those at home counted,
/// a player could get weaker opponents by sending his army away first.
/// </summary>
public sealed partial class Players
{
    /// <summary>What the player's whole army is worth.</summary>
    internal long Worth(Player player) => Worth([player])[player.Id];

    /// <summary>What each player's whole army is worth, by his id.</summary>
    internal Dictionary<string, long> Worth(IReadOnlyCollection<Player> players)
    {
        var armies = Armies(players);
        return players.ToDictionary(static player => player.Id, player => armies[player.Id].Worth(Troops.Prices(player["units"])));
    }

    /// <summary>Each player's whole army, by his id.</summary>
    internal Dictionary<string, Corps> Armies(IReadOnlyCollection<Player> players)
    {
        if (players.Count == 0) return [];
        var inCities = world.Cities.Armies(players.Select(static player => player.Id));
        return players.ToDictionary(static player => player.Id, player =>
            Corps.Of(player["units"]) + inCities[player.Id] + world.RealTimeArenas.Army(player) + player.OnTheWay);
    }
}
