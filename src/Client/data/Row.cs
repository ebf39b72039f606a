namespace Quorvel.Client;

/// <summary>Builds trees. The code looks like the tree that it builds: <c>Row.Of(("buildTime", 5), ("unlock", false))</c>.</summary>
public static class Row
{
    /// <summary>What a field may hold.</summary>
    public readonly struct Cell
    {
        /// <summary>Numbers aren't masked here. A tree that masks its numbers does so when the cell is added to it.</summary>
        private readonly Slot content;

        private Cell(in Slot content) => this.content = content;

        public static implicit operator Cell(long value) => new(Slot.Of(value, true));
        public static implicit operator Cell(Value value) => (long)value;
        public static implicit operator Cell(double value) => new(Slot.Of(TreeNode.Whole(value), false));
        public static implicit operator Cell(bool value) => new(Slot.Of(value));
        public static implicit operator Cell(string? value) => new(Slot.Of(value));
        public static implicit operator Cell(TreeNode? value) => new(Slot.Of(value));

        internal Slot For<T>(T row) where T : TreeNode<T>, new() =>
            content.Node is { } node and not T ? throw new ArgumentException($"{node.GetType().Name} nodes can't be added to a tree of {typeof(T).Name} nodes")
            : content.Type is TreeNode.Type.NUMBER && content.Node is null ? row.NumberSlot(content.Number, content.Whole) : content;
    }

    public static BSONObject Of(params ReadOnlySpan<(string Name, Cell Value)> cells) => BSONObject.obj.With(cells);

    /// <summary>Adds fields at the end. Fields that the row already has stay as they are, and trees that are null are skipped.</summary>
    public static T With<T>(this T row, params ReadOnlySpan<(string Name, Cell Value)> cells) where T : TreeNode<T>, new()
    {
        foreach (var (name, value) in cells)
            if (value.For(row) is { IsEmpty: false } slot) row.AddField(name, slot);
        return row;
    }

    /// <summary>Replaces fields where they are, or adds them at the end.</summary>
    public static T Set<T>(this T row, params ReadOnlySpan<(string Name, Cell Value)> cells) where T : TreeNode<T>, new()
    {
        foreach (var (name, value) in cells) row.SetField(name, value.For(row));
        return row;
    }

    /// <summary>Builds one row for each number of a range. A row's name is the prefix followed by its number.</summary>
    public static BSONObject Each(string prefix, int from, int to, Func<int, Cell> row)
    {
        var rows = BSONObject.obj;
        for (var number = from; number <= to; number++) rows.With((prefix + number, row(number)));
        return rows;
    }

    public static BSONObject Each(IEnumerable<string> names, Func<string, Cell> row)
    {
        var rows = BSONObject.obj;
        foreach (var name in names) rows.With((name, row(name)));
        return rows;
    }

    public static BSONObject List(params IEnumerable<string?> texts)
    {
        var list = BSONObject.arr;
        foreach (var text in texts) list.Add(text);
        return list;
    }
}
