using System.Xml.Linq;

namespace Quorvel.Archive;

/// <summary>
/// The notice that is packed with each program. It names everybody whose work the program contains, with the licenses that have to be passed on.
/// </summary>
public static class Notice
{
    public const string Name = "NOTICE.txt";

    private const string Introduction = """
        Quorvel contains the work of others. Their names and licenses are listed here.

        The icons are from Material Design Icons (https://materialdesignicons.com), under the Apache License 2.0.
        """;

    /// <summary>Notices and licenses in the project's own folders.</summary>
    private static readonly string[] own = ["src/Client/Resources/World/NOTICE.md", "src/Client/Resources/World/UNICODE-LICENSE.txt", "src/Engine/resources/Fonts/OFL.txt"];

    private static readonly string line = $"\n\n{new string('=', 80)}\n\n";

    /// <param name="root">The project's folder.</param>
    /// <param name="files">The files that the build used, from packages and elsewhere.</param>
    public static string Of(string root, IEnumerable<string> files)
    {
        var packages = files.Select(FolderOf).OfType<string>().Distinct().Select(static folder => new Package(folder)).OrderBy(static package => package.Name, StringComparer.OrdinalIgnoreCase).ToList();
        var texts = from package in packages
                    from text in package.Texts
                    group package.Name by text into same
                    select $"{string.Join(", ", same)}:\n\n{same.Key}";
        var licenses = packages.Where(static package => package.License is not null).GroupBy(static package => package.License!).OrderBy(static named => named.Key, StringComparer.Ordinal)
            .Select(named => TextOf(root, named.Key, named.First().Name));
        return string.Join(line, [Introduction, .. own.Select(file => Read(Path.Combine(root, file))), string.Join("\n\n", packages), .. texts, .. licenses]) + "\n";
    }

    /// <summary>The folder of the package that a file belongs to, or null for the project's own files.</summary>
    private static string? FolderOf(string file)
    {
        var folder = Path.GetDirectoryName(file);
        while (folder is not null && !Directory.EnumerateFiles(folder, "*.nuspec").Any()) folder = Path.GetDirectoryName(folder);
        return folder;
    }

    private static string TextOf(string root, string license, string package)
    {
        var file = Path.Combine(root, "tools", "Archive", "licenses", license + ".txt");
        return File.Exists(file) ? Read(file) : throw new InvalidDataException($"The package {package} has the license {license}: write its text to {file}");
    }

    private static string Read(string file) => File.ReadAllText(file).ReplaceLineEndings("\n").Trim('\n');

    private sealed class Package
    {
        /// <summary>A file with one of these words in its name is a license or a notice.</summary>
        private static readonly string[] terms = ["license", "notice", "copying"];

        private readonly string version, owner;

        public Package(string folder)
        {
            var facts = XDocument.Load(Directory.EnumerateFiles(folder, "*.nuspec").First()).Root!.Elements().First();
            (Name, version, owner) = (Fact("id")!.Value, Fact("version")!.Value, (Fact("copyright") ?? Fact("authors")!).Value);
            if (Fact("license") is not { } license) throw new InvalidDataException($"The package {Name} names no license");
            if (license.Attribute("type")?.Value == "expression") License = license.Value;
            var brought = Directory.GetFiles(folder).Where(static file => terms.Any(term => Path.GetFileName(file).Contains(term, StringComparison.OrdinalIgnoreCase)));
            if (License is null) brought = brought.Append(Path.Combine(folder, license.Value));
            Texts = [.. brought.Order(StringComparer.Ordinal).Select(Read).Distinct()];

            XElement? Fact(string name) => facts.Elements().FirstOrDefault(fact => fact.Name.LocalName == name);
        }

        public string Name { get; }

        /// <summary>The standard name of the license, or null if the package has a license of its own.</summary>
        public string? License { get; }

        /// <summary>The license texts and notices in the package.</summary>
        public List<string> Texts { get; }

        public override string ToString() => $"{Name} {version}\n{owner}\nLicense: {License ?? "see below"}";
    }
}
