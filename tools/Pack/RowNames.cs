using System.Text.RegularExpressions;

namespace Quorvel.Pack;

/// <summary>What new things are called until somebody writes their names: as their tables call them. So a row is seen as soon as it stands there.</summary>
public static partial class RowNames
{
    /// <summary>The keys of their names' texts, and the names.</summary>
    public static IEnumerable<(string Key, string Name)> Of(RowTables tables) =>
    [
        .. tables.Names("Items").Select((name, at) => ($"item{at + 1}Name", Words(name))),
        .. tables.Rows("Civilizations").Select(row => (row.Name.Replace("civilization", "civilizationName"), row.Cells["civName"])),
        .. tables.Rows("Campaigns").Select(row => (row.Name + "Name", row.Cells["battleName"])),
        .. tables.Names("gameSettings.policyConfig.policies").Concat(tables.Names("gameSettings.equipmentConfig.equipments")).Select(name => (name + "Name", Words(name))),
    ];

    /// <summary>"silkCord" is a silk cord.</summary>
    private static string Words(string name) => char.ToUpperInvariant(name[0]) + Capital().Replace(name[1..], " $0");

    [GeneratedRegex("[A-Z]")]
    private static partial Regex Capital();
}
