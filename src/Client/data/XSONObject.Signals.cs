using System.Collections.Concurrent;
using System.Text.RegularExpressions;

namespace Quorvel.Client;

/// <summary>Every change in the player database marks the part where it happens, so that only changed parts are saved.</summary>
public sealed partial class XSONObject
{
    /// <summary>The marks of all parts, by names such as "unitsWritable" and "unitsSourceWritable". Null until a database is loaded or a part is marked.</summary>
    public static WriteSignals writeSignals { get; private set; }

    private static readonly ConcurrentDictionary<string, string> keyCache = new();
    private static readonly Regex rgx = new(@"\..*");

    public static void initWriteSignals() => writeSignals = new WriteSignals();

    /// <summary>The name of the database part to which a path such as "$.units.0.health" belongs.</summary>
    public static string getKey(string path) => keyCache.GetOrAdd(path, static path => rgx.Replace(path.Replace("$.", ""), "", 1));

    /// <summary>
    /// Marks the database part to which a path belongs, so that the next save includes it. Static tables and
    /// the city cache are marked only with forceUpdate. Forced marks aren't counted in <see cref="DatabasePart.Writes"/>.
    /// </summary>
    public static void setWritable(string k, bool forceUpdate) => Raise(getKey(k), forceUpdate);

    private static void Raise(string name, bool force = false, bool isDeed = true)
    {
        if (writeSignals == null) initWriteSignals();
        if (DatabasePart.Find(name) is not { } part) return;
        part.Change(isWrite: !force && isDeed);
        if (force || part.Ordinary) writeSignals.Raise(part);
    }

    public static void setAllWritable() { foreach (var part in DatabasePart.All) Raise(part.Name, force: true); }
    public static void setPlayerDataWritable() { foreach (var part in DatabasePart.All) if (part.PlayerData) Raise(part.Name, force: true); }

    public static void resetWritable(string n) => writeSignals?.Clear(getKey(n) + "Writable");
    public static void resetSourceWritable(string n) => writeSignals?.Clear(getKey(n) + "SourceWritable");
    public static void resetAllWritable() { foreach (var part in DatabasePart.All) if (part.ResetWithAll) resetWritable(part.Name); }
    public static void resetAllSourceWritable() { foreach (var part in DatabasePart.All) if (part.ResetWithAll) resetSourceWritable(part.Name); }
}
