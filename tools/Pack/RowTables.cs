using System.Globalization;
using System.Text.RegularExpressions;

namespace Quorvel.Pack;

/// <summary>
/// The game's balance as one tree, read from files of tables. Each table says where in the tree its rows belong and what its columns contain:
/// <code>
/// table gameSettings.itemControlV2
///   number   gemPrice palaceRatio   # a "#" begins a remark
///   number?  vipLv                  # a "-" leaves the value out
///   flag     inShop = yes           # all rows have this value, unless the column is in the heading, too
///
/// package     gemPrice  palaceRatio  vipLv
/// DoubleLoot  80        25           -
/// </code>
/// Cells are separated by two or more spaces. If each row has only one value, there is no heading, and the type of the values is written
/// after the table's name. All faults are reported at once, with file and line.
/// </summary>
public sealed partial class RowTables
{
    private readonly Branch root = [];
    private readonly Dictionary<string, string> places = [];
    private readonly List<(string Place, string Column, string Value, string[] Choices)> choices = [];

    public List<string> Errors { get; } = [];

    public void Read(string file, IEnumerable<string> lines)
    {
        Table? table = null;
        var number = 0;
        foreach (var line in lines)
        {
            var place = $"{file}({++number})";
            var text = Remark().Replace(line, "").TrimEnd();
            if (text.Length == 0) continue;
            if (text.StartsWith("table ", StringComparison.Ordinal)) table = Open(place, text[6..].Trim());
            else if (table is null) Report(place, "expected \"table\" and where its rows go");
            else if (char.IsWhiteSpace(text[0])) Declare(table, place, text.Trim());
            else if (table.Heading is null) Head(table, place, Cells(text));
            else Add(table, place, Cells(text));
        }
    }

    /// <summary>Checks the cells that must contain one of several words, or the name of a row. Call this once, after all files have been read.</summary>
    public void Join()
    {
        foreach (var (place, column, value, allowed) in choices)
        {
            if (allowed.Any(choice => choice[0] == '@' ? Has(choice[1..], value) : choice == value)) continue;
            Report(place, $"{column}: \"{value}\" isn't one of {string.Join(", ", allowed.Select(choice => choice[0] == '@' ? "the rows of " + choice[1..] : choice))}");
        }
    }

    public string ToJson() => root.ToString();

    /// <summary>The rows of a table by name. Their cells are texts in which times are in seconds, and flags are "true" or "false".</summary>
    public IEnumerable<(string Name, Dictionary<string, string> Cells)> Rows(string table) =>
        (Find(table) ?? []).Where(row => row.Value is Branch).Select(row => (row.Key, ((Branch)row.Value).ToDictionary(cell => cell.Key, cell => cell.Value.ToString()!.Trim('"'))));

    /// <summary>The names of a table's rows, in the order of the files.</summary>
    public IEnumerable<string> Names(string table) => (Find(table) ?? []).Keys;

    private Table? Open(string place, string declaration)
    {
        var parts = declaration.Split(' ', 2, StringSplitOptions.TrimEntries);
        var rows = root;
        foreach (var name in parts[0].Split('.'))
        {
            if (!rows.ContainsKey(name)) rows.Add(name, new Branch());
            if (rows[name] is Branch inner) rows = inner;
            else Report(place, $"{name} in {parts[0]} is already a value, not a table");
        }
        var table = new Table(parts[0], rows);
        if (parts.Length < 2) return table;
        Declare(table, place, parts[1] + " value");
        table.Heading = table.Columns;
        table.HasValues = true;
        return table;
    }

    private void Declare(Table table, string place, string declaration)
    {
        var match = Declaration().Match(declaration);
        if (table.Heading is not null) Report(place, "an indented line below the heading: rows must not be indented, and columns are declared above the heading");
        else if (!match.Success) Report(place, $"\"{declaration}\" declares no columns: expected number, time, flag, text, place, a choice|of|words or @Table, then names, and perhaps \"=\" and a value for all rows");
        else
            foreach (var name in match.Groups["name"].Captures.Select(capture => capture.Value))
            {
                if (table.Columns.Any(known => known.Name == name)) Report(place, $"the column {name} is declared twice");
                var column = new Column(name, match.Groups["type"].Value, match.Groups["list"].Success, match.Groups["optional"].Success,
                    match.Groups["value"] is { Success: true } all ? all.Value : null);
                table.Columns.Add(column);
                if (column.ForAll is not null) Value(column, place, column.ForAll);
            }
    }

    private void Head(Table table, string place, string[] cells)
    {
        table.Heading = [];
        foreach (var name in cells[1..])
        {
            var column = table.Columns.Find(column => column.Name == name);
            if (column is null) Report(place, $"{table.Name} has no column \"{name}\", only {string.Join(", ", table.Columns.Select(known => known.Name))}");
            else if (table.Heading.Contains(column)) Report(place, $"the heading names the column {name} twice");
            table.Heading.Add(column ?? new Column(name, "text", false, true, null));
        }
        foreach (var column in table.Columns)
            if (!table.Heading.Contains(column) && column is { ForAll: null, Optional: false, Type: not "place" }) Report(place, $"the column {column.Name} is missing");
    }

    private void Add(Table table, string place, string[] cells)
    {
        var (name, heading) = (cells[0], table.Heading!);
        if (!RowName().IsMatch(name)) Report(place, $"\"{name}\" isn't a name: only letters, digits, \"-\" and \"_\", and two spaces before the next cell");
        else if (!places.TryAdd($"{table.Name}.{name}", place)) Report(place, $"{name} is already at {places[$"{table.Name}.{name}"]}");
        else if (table.Rows.ContainsKey(name)) Report(place, $"{name} in {table.Name} is already a table");
        else if (cells.Length <= heading.Count) Report(place, $"{name} lacks a value for {heading[cells.Length - 1].Name}: a \"-\" leaves a cell empty, two spaces separate two cells");
        else if (cells.Length > heading.Count + 1) Report(place, $"{name} has {cells.Length - 1} values for {heading.Count} columns");
        else if (table.HasValues) table.Rows.Add(name, Value(heading[0], place, cells[1]) ?? "null");
        else
        {
            var row = new Branch();
            table.Rows.Add(name, row);
            foreach (var column in table.Columns)
            {
                var at = heading.IndexOf(column);
                var value = column.Type == "place" ? table.Rows.Count.ToString(CultureInfo.InvariantCulture)
                    : at < 0 || cells[at + 1] == "-" && column.ForAll is not null ? column.ForAll ?? "-" : cells[at + 1];
                if (Value(column, place, value) is { } json) row.Add(column.Name, json);
            }
        }
    }

    /// <summary>The cell as JSON, or null if it has no value.</summary>
    private string? Value(Column column, string place, string cell)
    {
        if (column.IsList) return $"[{(cell == "-" ? "" : string.Join(',', cell.Split(", ").Select(item => Value(column with { IsList = false }, place, item))))}]";
        if (cell == "-" && (column.Optional || column.Type == "text")) return column.Optional ? null : "\"\"";
        switch (column.Type)
        {
            case "number" or "place":
                if (Number().IsMatch(cell) && long.TryParse(cell.Replace("_", ""), CultureInfo.InvariantCulture, out var number)) return number.ToString(CultureInfo.InvariantCulture);
                return Wrong("a whole number, such as 20, -5 or 20_000");
            case "time":
                if (cell == "0") return cell;
                if (Time().Match(cell) is not { Success: true } time) return Wrong("a time, such as 45s, 20m or 1d12h");
                return ((((Part("d") * 24) + Part("h")) * 60 + Part("m")) * 60 + Part("s")).ToString(CultureInfo.InvariantCulture);
                long Part(string unit) => time.Groups[unit] is { Success: true } part ? long.Parse(part.Value, CultureInfo.InvariantCulture) : 0;
            case "flag":
                return cell switch { "yes" => "true", "no" => "false", _ => Wrong("yes or no") };
            case "text":
                return cell.AsSpan().ContainsAny('"', '\\') ? Wrong("a text without quotes and backslashes") : $"\"{cell}\"";
            default:
                choices.Add((place, column.Name, cell, column.Type.Split('|')));
                return $"\"{cell}\"";
        }

        string? Wrong(string expected)
        {
            Report(place, $"{column.Name}: \"{cell}\" is not {expected}");
            return null;
        }
    }

    /// <summary>Whether the path leads to a table that has a row of this name, or to a column that has this value in any row.</summary>
    private bool Has(string path, string value) =>
        Find(path) is { } rows ? rows.ContainsKey(value)
        : path.LastIndexOf('.') is > 0 and var dot && Find(path[..dot]) is { } others
            && others.Values.Any(row => (row as Branch)?.GetValueOrDefault(path[(dot + 1)..]) as string == $"\"{value}\"");

    private Branch? Find(string path)
    {
        var found = root;
        foreach (var name in path.Split('.')) found = found?.GetValueOrDefault(name) as Branch;
        return found;
    }

    private static string[] Cells(string line) => Gap().Split(line);

    private void Report(string place, string problem) => Errors.Add($"{place}: error TABLE: {problem}");

    [GeneratedRegex(@"(^|\s)#(\s.*)?$")]
    private static partial Regex Remark();

    [GeneratedRegex(@"\s{2,}|\t")]
    private static partial Regex Gap();

    [GeneratedRegex(@"^[\w-]+$")]
    private static partial Regex RowName();

    [GeneratedRegex(@"^(?<type>number|time|flag|text|place|@[\w.]+|@?[\w.]+(\|@?[\w.]+)+)(?<list>\[\])?(?<optional>\?)?(\s+(?<name>\w+))+(\s*=\s*(?<value>.+))?$")]
    private static partial Regex Declaration();

    [GeneratedRegex(@"^-?[0-9]+(_[0-9]{3})*$")]
    private static partial Regex Number();

    [GeneratedRegex(@"^(?=.)((?<d>[0-9]{1,4})d)?((?<h>[0-9]{1,4})h)?((?<m>[0-9]{1,4})m)?((?<s>[0-9]{1,7})s)?$")]
    private static partial Regex Time();

    /// <summary>A node of the tree. It holds JSON texts and other nodes by name, in the order of the files.</summary>
    private sealed class Branch : OrderedDictionary<string, object>
    {
        public override string ToString() => $"{{{string.Join(',', this.Select(entry => $"\"{entry.Key}\":{entry.Value}"))}}}";
    }

    /// <param name="ForAll">The value for rows that set none themselves.</param>
    private sealed record Column(string Name, string Type, bool IsList, bool Optional, string? ForAll);

    private sealed record Table(string Name, Branch Rows)
    {
        public List<Column> Columns { get; } = [];
        public List<Column>? Heading { get; set; }

        /// <summary>Whether each row is a single value instead of a node.</summary>
        public bool HasValues { get; set; }
    }
}
