using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The records that the game gave its players over the years, with their first values. New accounts start with all of them;
/// older ones get what they lack.
/// </summary>
public sealed class PlayerDefaults(long now)
{
    private BSONObject Sections => field ??= new TreePattern(now).Expand(Resources.Text("playerDefaults.json"));

    public BSONObject Player => Sections["playerInfo"];

    /// <summary>Gives the player the records of these names, which belong together. False, with nothing done, if the first one is there already.</summary>
    public bool Add(XSONObject player, params ReadOnlySpan<string> names)
    {
        if (player.HasField(names[0])) return false;
        foreach (var name in names) player.AddField(name, Player[name].ToXSONObject());
        return true;
    }

    /// <summary>Gives a section all its fields if the marker, which stands for all of them, is missing.</summary>
    public bool Fill(XSONObject section, string name, string marker)
    {
        if (section.HasField(marker)) return false;
        foreach (var field in Sections[name].keys) section.AddField(field, Sections[name][field].ToXSONObject());
        return true;
    }
}
