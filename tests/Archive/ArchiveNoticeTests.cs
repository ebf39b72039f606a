/*
 * Checks the text that Notice.Of puts together from the project folder and a list of library
 * paths. Each test builds small packages in a temporary folder through Package and passes on the
 * library paths it returns. Then it looks at the finished text, or at the message of the exception
 * if a license can't be settled.
 */
using Quorvel.Archive;

namespace Quorvel.Tests;

public sealed class ArchiveNoticeTests : IDisposable
{
    private readonly TemporaryFolder folder = new();

    public void Dispose() => folder.Dispose();

    [Fact]
    public void The_notice_names_everybody_whose_work_is_included_and_contains_all_licenses()
    {
        // "Again" and "Bringing" carry the same third-party text, but one ends with a line break
        // and the other doesn't. They must still share one section, headed "Again, Bringing:". The
        // last path belongs to no package and has no nuspec.
        string[] files =
        [
            Package("Named", """<copyright>Copyright Ann</copyright><license type="expression">MIT</license>"""),
            Package("Bringing", """<authors>Ben</authors><license type="file">terms.txt</license>""", ("terms.txt", "Do as you like."), ("THIRD-PARTY-NOTICES.TXT", "With parts by Cleo.")),
            Package("Again", """<authors>Ben</authors><license type="expression">MIT</license>""", ("THIRD-PARTY-NOTICES.TXT", "With parts by Cleo.\r\n")),
            Path.Combine(folder.Path, "Quorvel.Engine.dll"),
        ];
        var notice = Notice.Of(TestClient.ProjectFolder, files);
        // Splitting at a part gives one piece more than the part occurs, so each must occur
        // exactly once. The MIT text too, though two packages name that license. The part stands
        // in both tuples so that a failure shows which one it was.
        foreach (var part in new[]
        {
            "GeoNames", "UNICODE LICENSE", "SIL OPEN FONT LICENSE", "Material Design Icons", "Named 1.2\nCopyright Ann\nLicense: MIT", "Bringing 1.2\nBen",
            "Do as you like.", "Again, Bringing:\n\nWith parts by Cleo.", "Permission is hereby granted, free of charge, to any person obtaining a copy\nof this software",
        })
            Assert.Equal((part, 1), (part, notice.Split(part).Length - 1));
    }

    [Theory]
    [InlineData("""<license type="expression">Zlib</license>""", "The package New has the license Zlib: write its text to ")]
    [InlineData("", "The package New names no license")]
    public void The_archives_arent_made_if_the_license_of_a_package_is_missing(string license, string reason) =>
        Assert.StartsWith(reason, Assert.Throws<InvalidDataException>(() => Notice.Of(TestClient.ProjectFolder, [Package("New", "<authors>Dora</authors>" + license)])).Message);

    /// <summary>Makes a package with the same folders and files as a downloaded one.</summary>
    /// <returns>The path of the package's library.</returns>
    private string Package(string name, string facts, params ReadOnlySpan<(string Name, string Text)> files)
    {
        folder.Write($"{name}/{name}.nuspec", $"""<package xmlns="http://schemas.microsoft.com/packaging/2013/05/nuspec.xsd"><metadata><id>{name}</id><version>1.2</version>{facts}</metadata></package>""");
        foreach (var (file, text) in files) folder.Write($"{name}/{file}", text);
        // An empty file will do: Notice.Of gets only the path, and the nuspec lies two folders
        // above the library's own.
        folder.Write($"{name}/lib/net10.0/{name}.dll", "");
        return Path.Combine(folder.Path, name, "lib", "net10.0", name + ".dll");
    }
}
