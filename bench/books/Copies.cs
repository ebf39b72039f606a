using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Bench;

/// <summary>Compares the device's copy of the player's record with the server's, field by field.</summary>
static class Copies
{
    /// <summary>Fields that aren't compared: they change all the time, are changed only by the server, or are never uploaded.</summary>
    private static readonly string[] untold =
    [
        .. DatabasePart.ServersFields, "curPoints", "lastServerTime", "nextFullHearbeat", "palaceLv", "militaryPower", "syncKeys",
        "currentStamina", "lngVersions", "attackReports", "defenseReports", "messages", "lent",
    ];

    public static IEnumerable<string> Compare(XSONObject here, Player there) =>
        from section in DatabasePart.Uploaded.Select(static part => part.Name).Append("playerInfo").Append("battles")
        let known = there[section]
        let held = here[section].ToBSONObject()
        // Fields that the server doesn't have are temporary notes of the device, which are never uploaded.
        from field in held.keys.Where(known.HasField).Except(untold)
        from difference in Compare($"{section}.{field}", held[field], known[field])
        select difference;

    private static IEnumerable<string> Compare(string path, BSONObject here, BSONObject there)
    {
        if (here is null || here.ToString() == there?.ToString()) return [];
        return there is null || here.keys is not { Count: > 0 }
            ? [$"{path} is {here} on the device and {there?.ToString() ?? "missing"} on the server"]
            : here.keys.Except(untold).SelectMany(name => Compare($"{path}.{name}", here[name], there[name]));
    }
}
