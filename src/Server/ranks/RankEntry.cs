/*
 * Builds the rows that name a player or a brotherhood in lists, each from the live record passed
 * in.
 */
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>How lists of the best name those in them.</summary>
internal static class RankEntry
{
    public static BSONObject Of(World world, Player player)
    {
        var entry = Row.Of(("nation", player.Nation), ("username", player.Name));
        // Without a badge the entry has no brotherhood field at all, rather than an empty one.
        return world.Brotherhoods.Badge(player.Brotherhood) is { } badge ? entry.With(("brotherhood", badge)) : entry;
    }

    public static BSONObject Of(Brotherhood brotherhood) => Row.Of(
        ("brotherhoodNation", brotherhood.Tree["brotherhoodNation"].str), ("brotherhoodIcon", brotherhood.Tree["brotherhoodIcon"].str),
        ("brotherhoodName", brotherhood.Name));
}
