using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The game's balance, alike for all players: what everything costs, takes, holds and unlocks.</summary>
public static class Tables
{
    /// <summary>The sections of each player database that the tables fill.</summary>
    public static IEnumerable<string> Sections => GameTables.Sections.keys.Append("gameSettings");

    /// <summary>The table of that section; to be read only.</summary>
    public static BSONObject Of(string section) => section == "gameSettings" ? GameSettings.All : GameTables.Sections[section];

    /// <summary>A file that lies beside the tables.</summary>
    internal static string Text(string file)
    {
        using var reader = new StreamReader(typeof(Tables).Assembly.GetManifestResourceStream(file)!);
        return reader.ReadToEnd();
    }
}
