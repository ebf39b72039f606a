using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The trees that were used lately. What nobody has used for a while is dropped: the file has it.</summary>
internal sealed class TreesAtHand
{
    /// <summary>In letters of the trees' texts. A tree takes some ten bytes for each, and up to twice as many letters are at hand.</summary>
    private const long Most = 15_000_000;

    private Dictionary<(string Kind, string Id), (BSONObject? Tree, int Length)> newer = [], older = [];
    private long letters;

    /// <summary>False when it isn't at hand. One that was removed is null.</summary>
    public bool Find((string Kind, string Id) key, out BSONObject? tree)
    {
        var isFound = newer.TryGetValue(key, out var known);
        if (!isFound && (isFound = older.TryGetValue(key, out known))) Put(key, known.Tree, known.Length);
        tree = known.Tree;
        return isFound;
    }

    public void Put((string Kind, string Id) key, BSONObject? tree, int length = 0)
    {
        if (newer.TryGetValue(key, out var known)) letters -= known.Length;
        newer[key] = (tree, length);
        letters += length;
    }

    public void Forget((string Kind, string Id) key)
    {
        if (newer.Remove(key, out var known)) letters -= known.Length;
        older.Remove(key);
    }

    /// <summary>Must be called when nobody is working with any of them.</summary>
    public void Age()
    {
        if (letters > Most) (older, newer, letters) = (newer, [], 0);
    }
}
