namespace Quorvel.Client;

/// <summary>Every change of the player database marks its part, so that only changed parts are saved.</summary>
public sealed partial class XSONObject
{
    /// <summary>The signals by name, such as "unitsWritable" and "unitsSourceWritable"; none before the first use.</summary>
    public static WriteSignals writeSignals { get; private set; }

    public static void initWriteSignals() => writeSignals = new WriteSignals();

    /// <summary>The database part that a path such as "$.units.0.health" lies in.</summary>
    public static string getKey(string path)
    {
        var key = path.Replace("$.", "");
        var stop = key.IndexOf('.');
        return stop < 0 ? key : key[..stop];
    }

    public static void setWritable(string k, bool forceUpdate)
    {
        if (writeSignals == null) initWriteSignals();
        if (DatabasePart.Find(getKey(k)) is { } part && (forceUpdate || part.Ordinary)) writeSignals.Raise(part);
    }

    public static void setAllWritable() => Raise(_ => true);
    public static void setPlayerDataWritable() => Raise(part => part.PlayerData);

    private static void Raise(Predicate<DatabasePart> which)
    {
        if (writeSignals == null) initWriteSignals();
        foreach (var part in DatabasePart.All) if (which(part)) writeSignals.Raise(part);
    }

    public static void resetWritable(string n) => writeSignals?.Clear(getKey(n) + "Writable");
    public static void resetSourceWritable(string n) => writeSignals?.Clear(getKey(n) + "SourceWritable");
    public static void resetAllWritable() { foreach (var part in DatabasePart.All) if (part.ResetWithAll) resetWritable(part.Name); }
    public static void resetAllSourceWritable() { foreach (var part in DatabasePart.All) if (part.ResetWithAll) resetSourceWritable(part.Name); }
}
