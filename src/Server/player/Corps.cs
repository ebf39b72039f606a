using System.Runtime.CompilerServices;
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// How many soldiers of each type an army has, in the order of <see cref="Names.Units"/>. Armies are added up all the time, so this is a struct, which leaves
/// no garbage.
/// </summary>
internal readonly struct Corps : IEquatable<Corps>
{
    private const int Types = 6;

    /// <summary>How many places in a camp a soldier of each type takes up.</summary>
    private static readonly long[] places = Array.ConvertAll(Names.Units, static type => (long)GameTables.Population(type));

    private readonly Counts counts;

    public Corps(Func<int, long> count)
    {
        for (var type = 0; type < Types; type++) counts[type] = Math.Max(0, count(type));
    }

    /// <summary>Reads soldiers' records, {type: {"own": number}}. A device may claim any number, so it is limited here.</summary>
    public static Corps Of(BSONObject? records) => new(type => Math.Min(int.MaxValue, records.Long(Names.Units[type], "own")));

    /// <summary>Reads {type: number}, the form of <see cref="Tree"/>.</summary>
    public static Corps OfTree(BSONObject? tree) => new(type => tree.Long(Names.Units[type]));

    public long this[int type] => counts[type];

    public long Size
    {
        get
        {
            var size = 0L;
            foreach (var count in counts) size += count;
            return size;
        }
    }

    public bool IsEmpty => Size == 0;

    /// <summary>How many places the soldiers take up in a camp.</summary>
    public long Places => Worth(places);

    public long Worth(long[] prices)
    {
        var worth = 0L;
        for (var type = 0; type < Types; type++) worth += this[type] * prices[type];
        return worth;
    }

    /// <summary>A share of the soldiers of each type. If the share is too small for a single soldier, returns one of each type that the army has.</summary>
    public Corps Part(double share)
    {
        var part = Each((All: this, share), static (of, type) => (long)(of.All[type] * of.share));
        return part.IsEmpty && share > 0 ? Each(this, static (all, type) => Math.Min(1, all[type])) : part;
    }

    /// <summary>The soldiers of each type, but no more than the other corps has.</summary>
    public Corps Within(Corps other) => Each((All: this, other), static (of, type) => Math.Min(of.All[type], of.other[type]));

    /// <summary>The soldiers as {type: number}.</summary>
    public BSONObject Tree()
    {
        var tree = BSONObject.obj;
        for (var type = 0; type < Types; type++)
            if (this[type] > 0) tree.AddField(Names.Units[type], this[type]);
        return tree;
    }

    /// <summary>The soldiers as records, {type: {"own": number}}.</summary>
    public BSONObject Records()
    {
        var tree = Tree();
        return Row.Each(tree.keys, type => Row.Of(("own", tree.Long(type))));
    }

    public static Corps operator +(Corps one, Corps other) => Each((one, other), static (of, type) => of.one[type] + of.other[type]);

    /// <summary>No type falls below 0.</summary>
    public static Corps operator -(Corps one, Corps other) => Each((one, other), static (of, type) => of.one[type] - of.other[type]);

    public bool Equals(Corps other)
    {
        for (var type = 0; type < Types; type++)
            if (this[type] != other[type]) return false;
        return true;
    }

    public override bool Equals(object? other) => other is Corps corps && Equals(corps);
    public override int GetHashCode() => Size.GetHashCode();

    private static Corps Each<T>(T of, Func<T, int, long> count)
    {
        var counts = default(Counts);
        for (var type = 0; type < Types; type++) counts[type] = Math.Max(0, count(of, type));
        return new(counts);
    }

    private Corps(Counts counts) => this.counts = counts;

    [InlineArray(Types)]
    private struct Counts
    {
        private long first;
    }
}
