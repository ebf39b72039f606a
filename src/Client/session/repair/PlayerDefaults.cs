using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The records that a player's account needs, with their initial values. New accounts
/// start with all of them; older accounts get those that they lack.
/// </summary>
public sealed class PlayerDefaults(long now)
{
    private BSONObject Sections => field ??= new TreePattern(now).Expand(Resources.Text("playerDefaults.json"));

    public BSONObject Player => Sections["playerInfo"];

    /// <summary>
    /// Gives the player the records with these names, which belong together. Returns
    /// false and changes nothing if he already has the first one.
    /// </summary>
    public bool Add(XSONObject player, params ReadOnlySpan<string> names)
    {
        if (player.HasField(names[0])) return false;
        foreach (var name in names) player.AddField(name, Player[name].ToXSONObject());
        return true;
    }

    /// <summary>Adds all fields of a section, unless it already has the field <paramref name="marker"/>.</summary>
    public bool Fill(XSONObject section, string name, string marker)
    {
        if (section.HasField(marker)) return false;
        foreach (var field in Sections[name].keys) section.AddField(field, Sections[name][field].ToXSONObject());
        return true;
    }
}
