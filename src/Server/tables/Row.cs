/*
 * Builds BSONObject trees from names and values. An implicit conversion wraps each value in a
 * Cell, which keeps the matching AddField call until Put supplies the row and the name.
 */
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Writes trees as they read: <c>Row.Of(("buildTime", 5), ("unlock", false))</c>.</summary>
public static class Row
{
    /// <summary>What a field may hold.</summary>
    public readonly struct Cell
    {
        /// <summary>
        /// The value is captured in this delegate. In a default Cell it is null, so Put would
        /// throw.
        /// </summary>
        private readonly Action<BSONObject, string> set;

        private Cell(Action<BSONObject, string> set) => this.set = set;

        /// <summary>
        /// An int also comes through here, because C# widens it to long first. A double doesn't
        /// convert and needs a cast.
        /// </summary>
        public static implicit operator Cell(long value) => new((row, name) => row.AddField(name, value));
        public static implicit operator Cell(bool value) => new((row, name) => row.AddField(name, value));
        public static implicit operator Cell(string value) => new((row, name) => row.AddField(name, value));
        public static implicit operator Cell(BSONObject value) => new((row, name) => row.AddField(name, value));

        internal void Put(BSONObject row, string name) => set(row, name);
    }

    public static BSONObject Of(params ReadOnlySpan<(string Name, Cell Value)> cells) => BSONObject.obj.With(cells);

    /// <summary>
    /// Changes the given row itself and returns it, so calls can be chained, or the result ignored
    /// as in GameTables.WithArmies.
    /// </summary>
    public static BSONObject With(this BSONObject row, params ReadOnlySpan<(string Name, Cell Value)> cells)
    {
        foreach (var (name, value) in cells) value.Put(row, name);
        return row;
    }

    /// <summary>One row for each number of a range, named by a prefix and the number.</summary>
    public static BSONObject Each(string prefix, int from, int to, Func<int, Cell> row)
    {
        var rows = BSONObject.obj;
        // Both ends are included: "th", 1 and 10 give th1 to th10. If from is greater than to, no
        // row is added.
        for (var number = from; number <= to; number++) row(number).Put(rows, prefix + number);
        return rows;
    }

    public static BSONObject Each(IEnumerable<string> names, Func<string, Cell> row)
    {
        var rows = BSONObject.obj;
        foreach (var name in names) row(name).Put(rows, name);
        return rows;
    }

    public static BSONObject List(params IEnumerable<string> texts)
    {
        var list = BSONObject.arr;
        foreach (var text in texts) list.Add(text);
        return list;
    }
}
