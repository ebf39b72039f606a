namespace Quorvel.Client;

/// <summary>A player's standing in an arena: the places that he holds, and the points that they are worth.</summary>
/// <param name="Holder">The player, as described in the record of one of his places.</param>
/// <param name="Since">When he took the last of these places.</param>
public readonly record struct Standing(XSONObject Holder, int Places, long Points, long Since)
{
    /// <summary>All players who hold places, the best first. The server ranks them in the same way when it awards the prizes.</summary>
    public static List<Standing> Of(XSONObject arena)
    {
        var all = new Dictionary<string, Standing>();
        var cities = arena.At("cities");
        for (var at = 0; at < (cities?.Count ?? 0); at++)
        {
            var holder = cities[at]["ownerInfo"];
            if (holder.Text("uuid") is not { Length: > 0 } id) continue;
            var known = all.GetValueOrDefault(id);
            all[id] = new Standing(holder, known.Places + 1, known.Points + cities[at].Long("points"), Math.Max(known.Since, holder.Long("occupiedSince")));
        }
        return [.. all.Values.OrderByDescending(one => one.Points).ThenByDescending(one => one.Places).ThenBy(one => one.Since).ThenBy(one => one.Holder.Text("uuid"), StringComparer.Ordinal)];
    }
}
