using System.Collections.Concurrent;

namespace Quorvel.Client;

/// <summary>Which database parts changed since they were saved: "unitsWritable" asks for the enciphered file, "unitsSourceWritable" for the readable copy.</summary>
public sealed class WriteSignals
{
    private readonly ConcurrentDictionary<string, bool> signals = new(
        DatabasePart.All.SelectMany(part => new[] { part.Name + "Writable", part.Name + "SourceWritable" }).Select(key => KeyValuePair.Create(key, false)));

    public int Count => signals.Count;
    public bool this[string key] => signals.TryGetValue(key, out var raised) && raised;
    public bool ContainsKey(string key) => signals.ContainsKey(key);

    internal void Raise(DatabasePart part)
    {
        signals[part.Name + "Writable"] = true;
        signals[part.Name + "SourceWritable"] = true;
    }

    internal void Clear(string key) => signals.TryUpdate(key, false, true);
}
