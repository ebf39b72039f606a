using System.Text.RegularExpressions;
using Quorvel.Client;

namespace Quorvel.Tests;

public partial class UnusedTextsTests
{
    /// <summary>
    /// The code or a screen's file may put a key together from at most this many parts, such as "Msg", "BroWarWon" and "Title". Numbers don't count
    /// as parts.
    /// </summary>
    private const int MostParts = 3;

    private readonly HashSet<string> words = [], parts = new(StringComparer.OrdinalIgnoreCase);

    [Fact]
    public void Every_text_is_shown_somewhere()
    {
        // A picture's tooltip is the text whose key is the picture's name, so these names count as used.
        words.UnionWith(GameArt.Library().Names);
        var source = Path.Combine(TestClient.ProjectFolder, "src");
        foreach (var file in Directory.EnumerateFiles(source, "*.*", SearchOption.AllDirectories))
        {
            var (theme, isTable) = (Path.GetRelativePath(source, file), file.EndsWith(".txt"));
            if (Built().IsMatch(theme) || !(isTable || Path.GetExtension(file) is ".cs" or ".xml" or ".json")) continue;
            var isText = isTable && theme.StartsWith("Client");
            var content = File.ReadAllText(file);
            foreach (Match word in (isText ? Quoted() : Word()).Matches(content)) words.Add(word.Value);
            if (isText) continue;
            foreach (Match part in (isTable ? Word() : Quoted()).Matches(content)) parts.Add(Number().Replace(part.Value, ""));
        }
        var unused = new BSONObject(FileIO.readFromSources("Lngs/lng")).keys.Where(key => !words.Contains(key) && !IsMadeOf(Number().Replace(key, ""), MostParts)).ToList();
        Assert.True(unused.Count == 0, "nothing shows these texts: " + string.Join(", ", unused));
    }

    private bool IsMadeOf(string key, int most) =>
        parts.Contains(key) || most > 1 && Enumerable.Range(2, Math.Max(0, key.Length - 3)).Any(end => parts.Contains(key[..end]) && IsMadeOf(key[end..], most - 1));

    [GeneratedRegex(@"[\\/](obj|bin)[\\/]")]
    private static partial Regex Built();

    [GeneratedRegex(@"[\w-]+!?")]
    private static partial Regex Word();

    /// <summary>Words between quotes or next to an interpolated value, such as "policy" in <c>$"policy{index}"</c>.</summary>
    [GeneratedRegex(@"(?<=[""{}])[\w-]{2,}(?=[""{}])")]
    private static partial Regex Quoted();

    [GeneratedRegex(@"\d")]
    private static partial Regex Number();
}
