using Quorvel.Pack;

// Makes the packaged texts and world tables: Pack RESOURCES FILEKEY OUTPUT, a folder, a file and a folder.
if (args is not [var resources, var keyFile, var output])
{
    Console.Error.WriteLine("usage: Pack RESOURCES FILEKEY OUTPUT");
    return 2;
}

var texts = new TextTable();
foreach (var file in Directory.GetFiles(Path.Combine(resources, "Lngs"), "*.txt").Order(StringComparer.Ordinal))
    texts.Read(file, File.ReadLines(file));
texts.Join();

var world = new WorldTables();
var (cities, nations) = (Path.Combine(resources, "World", "cities.tsv"), Path.Combine(resources, "World", "nations.tsv"));
world.Read(cities, File.ReadLines(cities), nations, File.ReadLines(nations));

var errors = texts.Errors.Concat(world.Errors).ToList();
errors.ForEach(Console.Error.WriteLine);
if (errors.Count > 0) return 1;

Directory.CreateDirectory(Path.Combine(output, "Lngs"));
File.WriteAllText(Path.Combine(output, "Lngs", "lng.json"), texts.ToJson());
var key = File.ReadAllText(keyFile).Trim();
foreach (var (name, json) in world.Tables())
    File.WriteAllBytes(Path.Combine(output, name + ".bytes"), WorldTables.Encipher(json, key));
return 0;
