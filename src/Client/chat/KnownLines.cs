using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The lines that computer players say, in all languages. A line can be looked up by its text in any of these languages.</summary>
public static class KnownLines
{
    private static readonly Lazy<System.Threading.Tasks.Task<Dictionary<string, BSONObject>>> lines = new(() => System.Threading.Tasks.Task.Run(Read));

    /// <summary>Begins to read the lines on another thread.</summary>
    public static void Prepare() => _ = lines.Value;

    /// <summary>The line in the given language, or null if computer players never say it.</summary>
    public static string In(string language, string line) => lines.Value.Result.GetValueOrDefault(line)?[language]?.str;

    private static Dictionary<string, BSONObject> Read()
    {
        var (texts, known) = (new BSONObject(FileIO.readFromSources("Lngs/talk")), new Dictionary<string, BSONObject>());
        foreach (var key in texts.keys)
            foreach (var language in Names.Languages) known.TryAdd(texts[key][language].str, texts[key]);
        return known;
    }
}
