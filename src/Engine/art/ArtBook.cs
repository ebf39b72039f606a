using System.Xml;
using System.Xml.Linq;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>How one sprite is drawn: its element and the parameters of its family.</summary>
sealed record Recipe(string Name, XElement Xml, string File, IReadOnlyDictionary<string, string> Parameters)
{
    public ArtNode Node => new(Xml, File, Parameters);
}

/// <summary>
/// The content of the recipe files: colors, definitions (elements made of others), sprites, families of sprites, and the nodes of the
/// <see cref="Theme"/>. A later sprite or color replaces an earlier one of the same name, but a second definition of the same name is a
/// fault. Any number of stages can share an art book.
/// </summary>
sealed class ArtBook
{
    private static readonly IReadOnlyDictionary<string, string> NoParameters = new Dictionary<string, string>();

    private readonly List<ArtNode> themeNodes = [];

    public Palette Palette { get; } = new();
    public Dictionary<string, Recipe> Sprites { get; } = new(StringComparer.Ordinal);
    public Dictionary<string, (XElement Xml, string File)> Definitions { get; } = new(StringComparer.Ordinal);

    /// <summary>Creates new nodes each time, since a node remembers which of its attributes were read.</summary>
    public IEnumerable<ArtNode> ThemeNodes => themeNodes.Select(node => new ArtNode(node.Xml, node.File, node.Parameters));

    public List<string> Problems { get; } = [];

    public ArtBook(IEnumerable<(string file, string text)> files)
    {
        foreach (var (file, text) in files)
            Guard(() =>
            {
                var root = XDocument.Parse(text, LoadOptions.SetLineInfo).Root!;
                foreach (var element in root.Elements())
                    Guard(() => Read(new ArtNode(element, file, NoParameters)), file);
            }, file);
    }

    private void Guard(Action read, string file)
    {
        try { read(); }
        catch (ArtFault fault) { Problems.Add(fault.Message); }
        catch (XmlException fault) { Problems.Add($"{file}:{fault.LineNumber}: {fault.Message}"); }
    }

    private void Read(ArtNode node)
    {
        switch (node.Kind)
        {
            case "Color":
                if (!Palette.TryParse(node.Text("value", "?"), out var color)) throw node.Fault($"unknown color \"{node.Text("value")}\"");
                Palette.Add(Name(node), color);
                break;
            case "Define":
                if (!Definitions.TryAdd(Name(node), (node.Xml, node.File))) throw node.Fault("is defined twice");
                break;
            case "Sprite": Add(Name(node), node, NoParameters); break;
            case "Family": ReadFamily(node); break;
            case "Style" or "Text" or "Tint": themeNodes.Add(node); break;
            default: throw node.Fault("is unknown here");
        }
    }

    private static string Name(ArtNode node) => node.Text("name") is { Length: > 0 } name ? name : throw node.Fault("has no name");

    private void Add(string name, ArtNode node, IReadOnlyDictionary<string, string> parameters) =>
        Sprites[name] = new(name, node.Xml, node.File, parameters);

    /// <summary>
    /// Reads a family: a single drawing, and a table with a line for each sprite that is made from it. "columns" names the table's columns.
    /// A "-" is an empty cell, and the last column contains the rest of the line. If there are several tables, each with its own columns,
    /// every line of one table is combined with every line of the others.
    /// </summary>
    private void ReadFamily(ArtNode node)
    {
        var tables = node.Xml.Elements("Table").ToArray();
        if (tables.Length == 0) throw node.Fault("has no <Table>");
        IEnumerable<(string, string)[]> members = [[]];
        foreach (var table in tables)
        {
            var rows = Rows(node, table);
            members = members.SelectMany(member => rows.Select(row => ((string, string)[])[.. member, .. row]));
        }
        foreach (var cells in members)
        {
            var parameters = cells.ToDictionary(c => c.Item1, c => c.Item2 == "-" ? "" : c.Item2);
            var member = new ArtNode(node.Xml, node.File, parameters);
            Add(member.Has("name") ? member.Text("name")! : parameters.GetValueOrDefault("name") ?? throw node.Fault("has no column \"name\""),
                node, parameters);
        }
    }

    private List<(string, string)[]> Rows(ArtNode node, XElement table)
    {
        var columns = ArtNode.Split((string?)table.Attribute("columns") ?? node.Text("columns", "name"));
        var rows = new List<(string, string)[]>();
        var line = ((IXmlLineInfo)table).LineNumber - 1;
        foreach (var row in table.Value.Split('\n'))
        {
            line++;
            var cells = row.Split((char[]?)null, columns.Length, StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
            if (cells.Length == columns.Length) rows.Add([.. columns.Zip(cells)]);
            else if (cells.Length > 0) Problems.Add($"{node.File}:{line}: {cells.Length} cells for {columns.Length} columns");
        }
        return rows;
    }
}
