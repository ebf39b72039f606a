using Quorvel.Client;
using Quorvel.Pack;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>Makes the tables longer, as if a designer had added rows to their files.</summary>
public static class MoreRows
{
    private static readonly string files = Path.Combine(TestClient.ProjectFolder, "src", "Server");

    /// <summary>The row with the highest number among those of a kind, such as "scroll110" in "Scrolls".</summary>
    public static NumberedRow Last(string table, string kind)
    {
        var names = Read(static lines => lines).Names(table);
        return new(table, kind, names.Max(name => name.StartsWith(kind) && int.TryParse(name[kind.Length..], out var number) ? number : 0));
    }

    public static IEnumerable<string> Names(string table) => Read(static lines => lines).Names(table);

    /// <summary>Adds rows to the tables. Must be called before the game has made anything from the tables.</summary>
    /// <param name="rows">The new rows, each with the name of its table and of the row that it follows, such as "Items Crystal".</param>
    public static void Add(params ReadOnlySpan<(string Behind, string Row)> rows)
    {
        var wanted = rows.ToArray().ToLookup(row => row.Behind, row => row.Row);
        var tables = Read(Longer);
        Assert.Equal("", string.Join('\n', tables.Errors));
        var longer = new BSONObject(tables.ToJson());
        foreach (var name in longer.keys) Tables.Listed(name).Merge(longer[name]);

        IEnumerable<string> Longer(IEnumerable<string> lines)
        {
            var table = "";
            foreach (var line in lines)
            {
                yield return line;
                if (line.StartsWith("table ")) table = line.Split(' ')[1];
                else foreach (var row in wanted[$"{table} {line.Split(' ')[0]}"]) yield return row;
            }
        }
    }

    private static RowTables Read(Func<IEnumerable<string>, IEnumerable<string>> change)
    {
        var tables = new RowTables();
        foreach (var file in Directory.EnumerateFiles(files, "*.txt", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
            if (!file.Contains("fileKey") && !Path.GetRelativePath(files, file).StartsWith("obj") && !Path.GetRelativePath(files, file).StartsWith("bin")) tables.Read(file, change(File.ReadLines(file)));
        tables.Join();
        return tables;
    }
}

/// <summary>A row whose name ends with its number. Rows that are added after it get the next numbers.</summary>
public readonly record struct NumberedRow(string Table, string Kind, int Number)
{
    public string Behind => $"{Table} {Kind}{Number}";

    public string Next(int more = 1) => Kind + (Number + more);
}
