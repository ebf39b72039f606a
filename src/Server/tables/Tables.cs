using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The game's balance, alike for all players: what everything costs, takes, holds and unlocks.</summary>
public static class Tables
{
    /// <summary>The sections of each player database that the tables fill.</summary>
    public static readonly string[] Sections =
        ["Strategies", "CompoundScrolls", "Civilizations", "Tasks", "Units", "Campaigns", "Scrolls", "Buildings", "gameSettings"];

    private static readonly Dictionary<string, BSONObject> tables = Sections.ToDictionary(name => name, _ => new BSONObject(TreeNode.Type.OBJECT));

    /// <summary>The table of that section; to be read only.</summary>
    public static BSONObject Of(string section) => tables[section];
}
