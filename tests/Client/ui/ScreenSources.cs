using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Reads screens and art straight from their files, so that changes show without a build.</summary>
public static class ScreenSources
{
    private static readonly Lazy<TemporaryFolder> copies = new(static () => Afterwards.Ending(Copy()));

    /// <summary>Makes all games in this process read their screens and art from the source files.</summary>
    public static void Use() => _ = copies.Value;

    private static TemporaryFolder Copy()
    {
        var (client, folder) = (Path.Combine(TestClient.ProjectFolder, "src", "Client"), new TemporaryFolder());
        var screens = Directory.CreateDirectory(Path.Combine(folder.Path, "Screens")).FullName;
        foreach (var file in Directory.EnumerateDirectories(client).Where(theme => Path.GetFileName(theme) is not ("Resources" or "bin" or "obj"))
            .SelectMany(theme => Directory.EnumerateFiles(theme, "*.xml", SearchOption.AllDirectories)))
            File.Copy(file, Path.Combine(screens, Path.GetFileName(file)));
        Resources.Register(Path.Combine(client, "Resources"));
        Resources.Register(folder.Path);
        return folder;
    }
}
