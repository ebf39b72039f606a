using System.Globalization;
using Material.Icons;
using Quorvel.Pack;

CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;

// "Pack tables OUTPUT FILES..." checks the server's tables and joins them.
if (args is ["tables", var tree, .. var tables])
{
    var rows = new RowTables();
    foreach (var file in tables.Order(StringComparer.Ordinal)) rows.Read(file, File.ReadLines(file));
    rows.Join();
    rows.Errors.ForEach(Console.Error.WriteLine);
    if (rows.Errors.Count > 0) return 1;
    Directory.CreateDirectory(Path.GetDirectoryName(tree)!);
    File.WriteAllText(tree, rows.ToJson());
    return 0;
}

// "Pack glyphs OUTPUT" writes one line for each icon: its names, and then its outline.
if (args is ["glyphs", var outlines])
{
    Directory.CreateDirectory(Path.GetDirectoryName(outlines)!);
    File.WriteAllLines(outlines, Enum.GetNames<MaterialIconKind>().GroupBy(Enum.Parse<MaterialIconKind>)
        .Select(static icon => $"|{string.Join('|', icon)}|{MaterialIconDataProvider.GetData(icon.Key)}"));
    return 0;
}

// "Pack coasts LAND OUTPUT" makes the coasts for the map of the world. LAND is the file "land-50m.json" of the npm
// package "world-atlas", and OUTPUT is "coasts.bytes".
if (args is ["coasts", var land, var coasts])
{
    File.WriteAllBytes(coasts, Coasts.Pack(Coasts.Read(File.ReadAllText(land)).SelectMany(Coasts.Cut)));
    return 0;
}

// "Pack [draft] WORLD FILEKEY ROWS OUTPUT TEXTS..." makes the packaged world tables and texts. WORLD is the folder with the lists of cities and nations.
// FILEKEY is the file with the key that encrypts the world tables. ROWS are the server's tables whose rows have texts, separated by commas. OUTPUT is a
// folder, and TEXTS are all text files of the game. In a draft, translations may be missing.
var isDraft = args is ["draft", ..];
if (isDraft) args = args[1..];
if (args is not [var facts, var keyFile, var tablesOfTexts, var output, .. var files])
{
    Console.Error.WriteLine("usage: Pack [draft] WORLD FILEKEY ROWS OUTPUT TEXTS...");
    return 2;
}

var texts = new TextTable(isDraft);
foreach (var file in files.Order(StringComparer.Ordinal))
    texts.Read(file, File.ReadLines(file));
var named = new RowTables();
foreach (var file in tablesOfTexts.Split(',')) named.Read(file, File.ReadLines(file));
texts.Join(named);
texts.Name(RowNames.Of(named));

var world = new WorldTables();
var (nations, cities, towns) = (Path.Combine(facts, "nations.tsv"), Path.Combine(facts, "cities.tsv"), Path.Combine(facts, "towns.tsv"));
world.Read(nations, File.ReadLines(nations), cities, File.ReadLines(cities), towns, File.ReadLines(towns));

texts.Warnings.ForEach(Console.Error.WriteLine);
var errors = texts.Errors.Concat(world.Errors).ToList();
errors.ForEach(Console.Error.WriteLine);
if (errors.Count > 0) return 1;

Directory.CreateDirectory(Path.Combine(output, "Lngs"));
File.WriteAllText(Path.Combine(output, "Lngs", "lng.json"), texts.ToJson());
// The chats need only the messages of computer players, so these are also written to a small file of their own, which loads faster.
File.WriteAllText(Path.Combine(output, "Lngs", "talk.json"), texts.ToJson(TextTable.Talk));
var key = File.ReadAllText(keyFile).Trim();
foreach (var (name, json) in world.Tables())
    File.WriteAllBytes(Path.Combine(output, name + ".bytes"), WorldTables.Encipher(json, key));
return 0;
