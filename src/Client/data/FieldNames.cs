using System.Collections;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Security.Cryptography;

namespace Quorvel.Client;

/// <summary>
/// The names of an object's fields, in order. Objects with the same fields can share a list until one of them changes. The first search in a
/// long list builds an index. If a name appears twice, a search finds the first one.
/// </summary>
public sealed class FieldNames : IReadOnlyList<string>
{
    private const int Walked = 8;

    internal static readonly FieldNames None = new([], 0) { Shared = true };

    private string[] names;
    private int count;
    private Index index;

    /// <summary>The number of completed changes.</summary>
    private volatile int version;

    internal FieldNames(string[] names, int count) => (this.names, this.count) = (names, count);

    /// <summary>Whether other objects may use this list, too. If so, it must not change anymore.</summary>
    internal bool Shared { get; set; }

    public int Count => count;
    public string this[int at] => names[at];

    internal int IndexOf(string name)
    {
        if (count > Walked) return name == null ? -1 : ReadyIndex().Find(name);
        var all = names;
        for (var i = 0; i < all.Length && i < count; i++)
            if (all[i] == name)
                return i;
        return -1;
    }

    internal bool Is(ReadOnlySpan<string> others) => others.SequenceEqual(names.AsSpan(0, count));

    private Index ReadyIndex()
    {
        var now = version;
        var ready = index;
        return ready != null && ready.Fits(names, now) ? ready : index = new Index(names, count, now);
    }

    /// <summary>Returns a list that may be changed and has space for one more name: this list, or a copy if other objects may use this one.</summary>
    internal FieldNames ToChange()
    {
        var list = Shared ? new FieldNames([.. names.AsSpan(0, count)], count) : this;
        if (list.count < list.names.Length) return list;
        Array.Resize(ref list.names, Math.Max(4, list.count * 2));
        return list;
    }

    internal void Append(string name)
    {
        names[count] = name;
        if (index is { } ready && ready.Fits(names, version)) ready.Append(count);
        count++;
        version++;
    }

    internal void RemoveAt(int at)
    {
        names.AsSpan((at + 1)..count).CopyTo(names.AsSpan(at));
        names[--count] = null;
        version++;
    }

    /// <summary>A new random number each time the program starts, so that nobody can send names that are chosen to have the same hash.</summary>
    private static readonly ulong secret = BitConverter.ToUInt64(RandomNumberGenerator.GetBytes(8)) | 1;

    internal static uint Hash(ReadOnlySpan<char> text)
    {
        var hash = secret + (ulong)text.Length;
        for (; text.Length >= 4; text = text[4..])
            hash = Mix(hash ^ Unsafe.ReadUnaligned<ulong>(ref Unsafe.As<char, byte>(ref MemoryMarshal.GetReference(text))));
        foreach (var c in text) hash = Mix(hash ^ c);
        return (uint)(hash >> 32);
    }

    private static ulong Mix(ulong value) => Math.BigMul(value, secret, out var low) ^ low;

    public Enumerator GetEnumerator() => new(this);
    IEnumerator<string> IEnumerable<string>.GetEnumerator() => GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public struct Enumerator(FieldNames names) : IEnumerator<string>
    {
        private int at = -1;

        public readonly string Current => names[at];
        readonly object IEnumerator.Current => Current;

        public bool MoveNext() => ++at < names.Count;
        public void Reset() => at = -1;
        public readonly void Dispose() { }
    }

    /// <summary>
    /// A hash table of the names' positions. It stores each position plus one, because 0 ends a chain. Readers build an index without
    /// a lock, so the index remembers which version of the names it covers. If another thread changed the names meanwhile, the next
    /// reader builds a new index.
    /// </summary>
    private sealed class Index
    {
        private readonly string[] names;
        private readonly int[] heads, next;
        private volatile int version;

        /// <param name="version">The list's version before the names were read.</param>
        public Index(string[] names, int count, int version)
        {
            (this.names, this.version) = (names, version);
            heads = new int[BitOperations.RoundUpToPowerOf2((uint)names.Length)];
            next = new int[names.Length];
            for (var i = Math.Min(count, names.Length) - 1; i >= 0; i--)
            {
                ref var head = ref Head(names[i]);
                next[i] = head;
                head = i + 1;
            }
        }

        public bool Fits(string[] names, int version) => this.names == names && this.version == version;

        private ref int Head(string name) => ref heads[Hash(name) & (uint)(heads.Length - 1)];

        public int Find(string name)
        {
            for (var i = Head(name) - 1; i >= 0; i = next[i] - 1)
                if (names[i] == name)
                    return i;
            return -1;
        }

        /// <summary>Adds the name that was just appended to the list.</summary>
        public void Append(int at)
        {
            ref var link = ref Head(names[at]);
            while (link != 0) link = ref next[link - 1];
            link = at + 1;
            version++;
        }
    }
}
