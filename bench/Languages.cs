namespace Quorvel.Bench;

/// <summary>The game's languages, by the codes of its text files or as systems call them.</summary>
static class Languages
{
    private static readonly Dictionary<string, string> systems = new(StringComparer.OrdinalIgnoreCase)
    {
        ["en"] = "en", ["de"] = "de", ["fr"] = "fr", ["es"] = "es", ["ru"] = "ru", ["ar"] = "ar",
        ["jp"] = "ja", ["ja"] = "ja", ["cn"] = "zh", ["zh"] = "zh", ["tw"] = "zh-TW", ["zh-TW"] = "zh-TW",
    };

    /// <summary>The languages in the arguments, or English if there is none. Each comes with the system's name for it.</summary>
    public static List<(string Name, string System)> In(string[] args) =>
        [.. args.Where(IsOne).DefaultIfEmpty("en").Select(name => (name.ToLowerInvariant(), systems[name]))];

    public static bool IsOne(string name) => systems.ContainsKey(name);
}
