namespace Quorvel.Bench;

/// <summary>The languages of the game. The command line names them by the game's own codes, such as "jp", or by the operating system's, such as "ja".</summary>
static class Languages
{
    private static readonly Dictionary<string, string> systems = new(StringComparer.OrdinalIgnoreCase)
    {
        ["en"] = "en", ["de"] = "de", ["fr"] = "fr", ["es"] = "es", ["ru"] = "ru", ["ar"] = "ar",
        ["jp"] = "ja", ["ja"] = "ja", ["cn"] = "zh", ["zh"] = "zh", ["tw"] = "zh-TW", ["zh-TW"] = "zh-TW",
    };

    /// <summary>The languages that the arguments name, each with the operating system's code for it. English if they name none.</summary>
    public static List<(string Name, string System)> In(string[] args) =>
        [.. args.Where(IsOne).DefaultIfEmpty("en").Select(name => (name.ToLowerInvariant(), systems[name]))];

    public static bool IsOne(string name) => systems.ContainsKey(name);
}
