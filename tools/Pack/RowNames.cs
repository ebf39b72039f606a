using System.Text.RegularExpressions;

namespace Quorvel.Pack;

/// <summary>
/// Names for new things that have no text yet, made from their rows in the tables. This way, a new row can be seen in the game at once.
/// </summary>
public static partial class RowNames
{
    /// <summary>A name for each thing, and the key of its text. The name is used only if there is no text with that key.</summary>
    public static IEnumerable<(string Key, string Name)> Of(RowTables tables) =>
    [
        .. tables.Names("Items").Select((name, at) => ($"item{at + 1}Name", Words(name))),
        .. tables.Rows("Civilizations").Select(row => (row.Name.Replace("civilization", "civilizationName"), row.Cells["civName"])),
        .. tables.Rows("Campaigns").Select(row => (row.Name + "Name", row.Cells["battleName"])),
        .. tables.Names("gameSettings.policyConfig.policies").Concat(tables.Names("gameSettings.equipmentConfig.equipments")).Select(name => (name + "Name", Words(name))),
    ];

    /// <summary>Makes "Silk Cord" from "silkCord".</summary>
    private static string Words(string name) => char.ToUpperInvariant(name[0]) + Capital().Replace(name[1..], " $0");

    [GeneratedRegex("[A-Z]")]
    private static partial Regex Capital();
}
