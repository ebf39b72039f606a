using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The trees that were used lately, kept in memory. Those that nobody has used for a while are dropped, since the file has them.</summary>
internal sealed class TreesAtHand
{
    /// <summary>
    /// The newer trees are those that were used since <see cref="Age"/> last dropped any. Written as text, they may have about this many characters in
    /// total, and so may the older trees. In memory, each character needs about ten bytes. So on a small machine, all trees take up at most a fifth of the
    /// memory.
    /// </summary>
    private static readonly long most = Math.Min(15_000_000, GC.GetGCMemoryInfo().TotalAvailableMemoryBytes / 100);

    private Dictionary<(string Kind, string Id), (BSONObject? Tree, int Length)> newer = [], older = [];
    private long letters;

    /// <summary>Returns false if the tree must be read from the file. For a tree that was removed, returns true, and the tree is null.</summary>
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

    /// <summary>Drops the older trees when the newer ones take up too much memory. Call this only while nobody is working with a tree.</summary>
    public void Age()
    {
        if (letters > most) (older, newer, letters) = (newer, [], 0);
    }
}
