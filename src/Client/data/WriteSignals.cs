namespace Quorvel.Client;

/// <summary>
/// Which database parts have changed since they were last saved. Each part has two signals: "unitsWritable" is raised while the encrypted
/// file of "units" is outdated, and "unitsSourceWritable" while its readable file is outdated. Clear a signal before you read the part, so
/// that no change is missed.
/// </summary>
public sealed class WriteSignals
{
    private static readonly Dictionary<string, int> positions =
        DatabasePart.All.SelectMany(part => new[] { part.Name + "Writable", part.Name + "SourceWritable" })
            .Select((key, at) => KeyValuePair.Create(key, at)).ToDictionary();

    private readonly bool[] raised = new bool[positions.Count];

    public int Count => raised.Length;

    public bool this[string key] => positions.TryGetValue(key, out var at) && Volatile.Read(ref raised[at]);

    public bool ContainsKey(string key) => positions.ContainsKey(key);

    internal void Raise(DatabasePart part)
    {
        Volatile.Write(ref raised[part.Position * 2], true);
        Volatile.Write(ref raised[part.Position * 2 + 1], true);
    }

    internal void Clear(string key)
    {
        if (positions.TryGetValue(key, out var at)) Interlocked.Exchange(ref raised[at], false);
    }
}
