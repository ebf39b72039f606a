using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What computer players say, word for word in all languages: each line is a whole text of the language tables.</summary>
public static class KnownLines
{
    private static readonly Lazy<System.Threading.Tasks.Task<Dictionary<string, BSONObject>>> lines = new(() => System.Threading.Tasks.Task.Run(Read));

    /// <summary>Begins to read the lines on another thread.</summary>
    public static void Prepare() => _ = lines.Value;

    /// <summary>The line in a language; null if it isn't one that computer players say.</summary>
    public static string In(string language, string line) => lines.Value.Result.GetValueOrDefault(line)?[language]?.str;

    private static Dictionary<string, BSONObject> Read()
    {
        var (texts, known) = (new BSONObject(FileIO.readFromSources("Lngs/talk")), new Dictionary<string, BSONObject>());
        foreach (var key in texts.keys)
            foreach (var language in Names.Languages) known.TryAdd(texts[key][language].str, texts[key]);
        return known;
    }
}
