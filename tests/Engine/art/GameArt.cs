using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>The files from which the game's sprites are drawn, as they are packaged with the game.</summary>
static class GameArt
{
    private const string Folder = "Resources/Art/";

    public static IEnumerable<(string file, string text)> Files()
    {
        var client = System.Reflection.Assembly.Load("Quorvel.Client");
        foreach (var name in client.GetManifestResourceNames().Where(n => n.StartsWith(Folder)).Order(StringComparer.Ordinal))
        {
            using var reader = new StreamReader(client.GetManifestResourceStream(name)!);
            yield return (name[Folder.Length..], reader.ReadToEnd());
        }
    }

    public static SpriteLibrary Library() => new(Files());
}
