using Quorvel.Client;
using Quorvel.Pack;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>Makes the tables longer as a designer would: by rows in their files.</summary>
public static class MoreRows
{
    /// <summary>Must be called before anything is made from the tables.</summary>
    /// <param name="rows">Each with its table and the row that it follows: "Items Crystal".</param>
    public static void Add(params ReadOnlySpan<(string Behind, string Row)> rows)
    {
        var (files, wanted) = (Path.Combine(TestClient.ProjectFolder, "src", "Server"), rows.ToArray().ToLookup(row => row.Behind, row => row.Row));
        var tables = new RowTables();
        foreach (var file in Directory.EnumerateFiles(files, "*.txt", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
            if (!file.Contains("fileKey") && !Path.GetRelativePath(files, file).StartsWith("obj") && !Path.GetRelativePath(files, file).StartsWith("bin")) tables.Read(file, Longer(File.ReadLines(file)));
        tables.Join();
        Assert.Empty(tables.Errors);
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
}
