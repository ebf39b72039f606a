using System.Buffers.Binary;
using System.Collections.Concurrent;
using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// How much closer together a typeface sets certain pairs of letters, such as "To" and "AV". This is read from its GPOS table, in the
/// OpenType format. If the table is missing or damaged, no pair is set closer.
/// </summary>
internal sealed class Kerning
{
    private const uint Gpos = 0x47504F53;
    private const uint Kern = 0x6B65726E;
    private const int PairLookup = 2;
    private const int ExtensionLookup = 9;
    private const int AdvanceBit = 4;

    private readonly byte[] table = [];
    private readonly float unitsPerEm;

    /// <summary>The positions of the pair tables in each lookup. If several tables of a lookup contain a pair, the first one is used.</summary>
    private readonly List<int[]> lookups = [];
    private readonly ConcurrentDictionary<(ushort, ushort), float> known = new();

    public Kerning(SKTypeface typeface)
    {
        unitsPerEm = typeface.UnitsPerEm;
        if (unitsPerEm <= 0 || !typeface.TryGetTableData(Gpos, out var data)) return;
        table = data;
        try
        {
            FindLookups();
        }
        catch (ArgumentOutOfRangeException)
        {
            lookups.Clear();
        }
    }

    /// <summary>The change of the distance between two neighboring letters, for letters of size 1. It is negative if they are set closer together.</summary>
    public float Between(ushort left, ushort right)
    {
        if (lookups.Count == 0) return 0;
        return known.TryGetValue((left, right), out var change) ? change : known[(left, right)] = Find(left, right);
    }

    private int Word(int at) => BinaryPrimitives.ReadUInt16BigEndian(table.AsSpan(at));

    private void FindLookups()
    {
        int features = Word(6), list = Word(8);
        var wanted = new SortedSet<int>();
        for (var i = 0; i < Word(features); i++)
        {
            var record = features + 2 + i * 6;
            if (BinaryPrimitives.ReadUInt32BigEndian(table.AsSpan(record)) != Kern) continue;
            var feature = features + Word(record + 4);
            for (var k = 0; k < Word(feature + 2); k++) wanted.Add(Word(feature + 4 + k * 2));
        }
        foreach (var index in wanted)
        {
            var lookup = list + Word(list + 2 + index * 2);
            var pairs = new List<int>();
            for (var i = 0; i < Word(lookup + 4); i++)
            {
                var (type, subtable) = (Word(lookup), lookup + Word(lookup + 6 + i * 2));
                if (type == ExtensionLookup) (type, subtable) = (Word(subtable + 2), subtable + (int)BinaryPrimitives.ReadUInt32BigEndian(table.AsSpan(subtable + 4)));
                if (type == PairLookup) pairs.Add(subtable);
            }
            if (pairs.Count > 0) lookups.Add([.. pairs]);
        }
    }

    private float Find(ushort left, ushort right)
    {
        var sum = 0;
        try
        {
            foreach (var subtables in lookups)
                foreach (var subtable in subtables)
                    if (Knows(subtable, left, right, out var change))
                    {
                        sum += change;
                        break;
                    }
        }
        catch (ArgumentOutOfRangeException)
        {
            return 0;
        }
        return sum / unitsPerEm;
    }

    private bool Knows(int pairs, int left, int right, out int change)
    {
        change = 0;
        var covered = Covered(pairs + Word(pairs + 2), left);
        if (covered < 0) return false;
        int first = Word(pairs + 4), second = Word(pairs + 6);
        var valueSize = 2 * (BitOperations.PopCount((uint)first) + BitOperations.PopCount((uint)second));
        int value;
        if (Word(pairs) == 1)
        {
            var set = pairs + Word(pairs + 10 + covered * 2);
            var found = Search(set + 2, Word(set), 2 + valueSize, right);
            if (found < 0) return false;
            value = set + 4 + found * (2 + valueSize);
        }
        else
        {
            var row = ClassOf(pairs + Word(pairs + 8), left) * Word(pairs + 14) + ClassOf(pairs + Word(pairs + 10), right);
            value = pairs + 16 + row * valueSize;
        }
        if ((first & AdvanceBit) != 0) change = (short)Word(value + 2 * BitOperations.PopCount((uint)first & (AdvanceBit - 1)));
        return true;
    }

    /// <summary>The index of a glyph in the list of those that a table covers, or -1.</summary>
    private int Covered(int coverage, int glyph)
    {
        if (Word(coverage) == 1) return Search(coverage + 4, Word(coverage + 2), 2, glyph);
        var range = Range(coverage + 4, Word(coverage + 2), glyph);
        return range < 0 ? -1 : Word(range + 4) + glyph - Word(range);
    }

    private int ClassOf(int classes, int glyph)
    {
        if (Word(classes) == 1)
        {
            var place = glyph - Word(classes + 2);
            return place >= 0 && place < Word(classes + 4) ? Word(classes + 6 + place * 2) : 0;
        }
        var range = Range(classes + 4, Word(classes + 2), glyph);
        return range < 0 ? 0 : Word(range + 4);
    }

    /// <summary>The index of the record that begins with the glyph, or -1.</summary>
    private int Search(int start, int count, int size, int glyph)
    {
        int low = 0, high = count - 1;
        while (low <= high)
        {
            var middle = (low + high) / 2;
            var here = Word(start + middle * size);
            if (here == glyph) return middle;
            if (here < glyph) low = middle + 1;
            else high = middle - 1;
        }
        return -1;
    }

    /// <summary>The position of the record whose range, given by its first two words, includes the glyph, or -1.</summary>
    private int Range(int start, int count, int glyph)
    {
        int low = 0, high = count - 1;
        while (low <= high)
        {
            var middle = (low + high) / 2;
            var here = start + middle * 6;
            if (glyph < Word(here)) high = middle - 1;
            else if (glyph > Word(here + 2)) low = middle + 1;
            else return here;
        }
        return -1;
    }
}
