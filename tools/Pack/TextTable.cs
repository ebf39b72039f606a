using System.Text;
using System.Text.RegularExpressions;

namespace Quorvel.Pack;

/// <summary>
/// The game's texts, read from files in which a key stands on a line of its own and each of its nine languages on an
/// indented line below, or one line for all of them after a "*". "{Archer}" in a text stands for the text of that key.
/// A key like "{Tasks category=buildings}Name" stands for one key for each such row of a table: "task100Name", "task101Name"… In its texts,
/// "{targetLv}" is what the row has there, and "{scroll{targetObj}Name}" the text of a key that the row completes. A key written for a single row wins.
/// Whatever is wrong is reported by file and line, all of it at once.
/// </summary>
/// <param name="isDraft">Texts may lack languages: those who speak them read English, and the developer is warned.</param>
public sealed partial class TextTable(bool isDraft = false)
{
    /// <summary>The languages in the order in which every key gives them.</summary>
    public static readonly string[] Languages = ["EN", "CN", "TW", "JP", "DE", "FR", "ES", "RU", "AR"];

    /// <summary>Languages in other scripts: a sentence that equals the English one hasn't been translated.</summary>
    private static readonly string[] OwnScript = ["CN", "TW", "JP", "RU", "AR"];

    /// <summary>What the keys of computer players' chat messages begin with. Only these messages say "tu" and "ты" to the player.</summary>
    public const string Talk = "Talk";

    /// <summary>What a language never has in a text of the game, and what belongs there.</summary>
    private static readonly (string Language, Regex Fault, string Instead, bool InTalk)[] Faults =
    [
        ("FR", StraightApostrophe(), "an apostrophe is ’", true),
        ("RU", ShortDash(), "a dash is —", true),
        ("FR", Tu(), "the game says vous", false),
        ("RU", Ty(), "the game says вы", false),
    ];

    private readonly List<Entry> entries = [];
    private readonly List<Entry> families = [];
    private readonly Dictionary<string, string> places = [];

    public List<string> Errors { get; } = [];

    public List<string> Warnings { get; } = [];

    public int Count => entries.Count;

    public void Read(string file, IEnumerable<string> lines)
    {
        Entry? entry = null;
        var number = 0;
        foreach (var line in lines)
        {
            number++;
            var place = $"{file}({number})";
            if (line.Length == 0 || line[0] == '#') continue;

            if (!char.IsWhiteSpace(line[0]))
            {
                Finish(entry);
                entry = new Entry(line.TrimEnd(), place, []);
                if (!KeyForm().IsMatch(entry.Key) && !Family().IsMatch(entry.Key))
                    Report(place, $"\"{entry.Key}\" isn't a key: only letters, digits, \"-\", \"_\" and \"!\"");
                else if (!places.TryAdd(entry.Key, place)) Report(place, $"{entry.Key} is already at {places[entry.Key]}");
                continue;
            }

            var text = line.Trim();
            if (entry != null && text.StartsWith("* "))
            {
                foreach (var each in Languages) entry.Texts.TryAdd(each, text[2..].Trim());
                continue;
            }

            var language = text.Length < 2 ? text : text[..2];
            if (entry == null || !Languages.Contains(language) || (text.Length > 2 && text[2] != ' '))
                Report(place, $"expected a language ({string.Join(", ", Languages)}) and its text below a key");
            else if (!entry.Texts.TryAdd(language, Unquote(text[2..].Trim()))) Report(place, $"{entry.Key} has {language} twice");
        }

        Finish(entry);
    }

    /// <summary>Writes the texts of families, and inserts those of other keys where they are named. Called once, when all files are read.</summary>
    public void Join(RowTables? tables = null)
    {
        var own = places.Keys.ToHashSet();
        foreach (var family in families) Expand(family, tables, own);
        var byKey = entries.DistinctBy(entry => entry.Key).ToDictionary(entry => entry.Key);
        foreach (var entry in entries)
        {
            foreach (var (language, text) in entry.Texts.ToArray())
            {
                entry.Texts[language] = Reference().Replace(text, match =>
                {
                    if (byKey.TryGetValue(match.Groups[1].Value, out var named) && !Reference().IsMatch(named.In(language))) return named.In(language);

                    Report(entry.Place, $"{entry.Key}: {match.Value} isn't a key with a text of its own");
                    return match.Value;
                });
            }
        }

        CheckWords();
    }

    /// <summary>One word for one thing: what reads the same in English does so in every language. Units of a letter or two depend on their place.</summary>
    private void CheckWords()
    {
        foreach (var same in entries.GroupBy(entry => entry.Texts.GetValueOrDefault("EN", "")).Where(same => same.Key.Trim().Length > 2))
        {
            var first = same.First();
            foreach (var entry in same.Skip(1))
            {
                if (entry.Texts.Keys.Intersect(first.Texts.Keys).FirstOrDefault(language => entry.Texts[language] != first.Texts[language]) is { } other)
                    Report(entry.Place, $"{entry.Key} is {first.Key} in English, but not in {other}: use {{{first.Key}}}, or say in English what differs");
            }
        }
    }

    /// <summary>
    /// One object from key to an object from language to text. Line breaks stay the two characters that stand in the
    /// source; the game turns them into lines.
    /// </summary>
    /// <param name="beginning">Only texts whose keys begin with this.</param>
    public string ToJson(string beginning = "")
    {
        var json = new StringBuilder("{");
        foreach (var entry in entries)
        {
            if (!entry.Key.StartsWith(beginning, StringComparison.Ordinal)) continue;
            json.Append(json.Length == 1 ? "\n\"" : ",\n\"").Append(entry.Key).Append("\":{");
            json.AppendJoin(',', Languages.Select(language => $"\"{language}\":\"{entry.In(language)}\""));
            json.Append('}');
        }

        return json.Append("\n}\n").ToString();
    }

    /// <summary>In a draft, gives these names to things that no text names.</summary>
    public void Name(IEnumerable<(string Key, string Name)> things)
    {
        foreach (var (key, name) in things)
        {
            if (!places.TryAdd(key, "")) continue;
            entries.Add(new Entry(key, "", new() { ["EN"] = name }));
            if (isDraft) Warnings.Add($"texts: warning TEXT: {key} is missing: it reads \"{name}\"");
            else Report("texts", $"{key} is missing, the name of \"{name}\"");
        }
    }

    /// <summary>Makes the texts of a family's rows, except for those that have their own.</summary>
    private void Expand(Entry family, RowTables? tables, HashSet<string> own)
    {
        var parts = Family().Match(family.Key).Groups;
        var (table, column, value) = (parts["table"].Value, parts["column"].Value, parts["value"].Value);
        var rows = tables?.Rows(table).Where(row => row.Cells.GetValueOrDefault(column) == value).ToList() ?? [];
        if (rows.Count == 0) Report(family.Place, $"{table} has no row with \"{value}\" as {column}");
        foreach (var (name, cells) in rows)
        {
            var key = name + parts["ending"].Value;
            if (own.Contains(key)) continue;
            if (!places.TryAdd(key, family.Place)) Report(family.Place, $"{key} is already at {places[key]}");
            entries.Add(new Entry(key, family.Place, family.Texts.ToDictionary(text => text.Key,
                text => Reference().Replace(text.Value, match => cells.GetValueOrDefault(match.Groups[1].Value, match.Value)))));
        }
    }

    private void Finish(Entry? entry)
    {
        if (entry == null) return;

        (Family().IsMatch(entry.Key) ? families : entries).Add(entry);
        var english = entry.Texts.GetValueOrDefault("EN", "");
        var missing = Languages.Where(language => entry.Texts.GetValueOrDefault(language, "") == "").ToList();
        if (isDraft && missing.Count > 0 && english != "") Warnings.Add($"{entry.Place}: warning TEXT: {entry.Key} lacks {string.Join(", ", missing)}");
        else if (missing.Count > 0) Report(entry.Place, $"{entry.Key} lacks {string.Join(", ", missing)}");
        missing.ForEach(language => entry.Texts.Remove(language));
        foreach (var language in Languages.Except(missing))
        {
            var text = entry.Texts[language];
            if (text.Contains('"') || LooseBackslash().IsMatch(text))
                Report(entry.Place, $"{entry.Key} {language}: no double quotes, and no backslash except in \\n");

            if (Marks(text) != Marks(english)) Report(entry.Place, $"{entry.Key} {language} has the marks \"{Marks(text)}\", EN has \"{Marks(english)}\"");

            if (text == english && text.Trim().Contains(' ') && OwnScript.Contains(language) && !Reference().IsMatch(text))
                Report(entry.Place, $"{entry.Key} {language} is still English");

            foreach (var (_, fault, instead, _) in Faults.Where(fault => fault.Language == language && (fault.InTalk || !entry.Key.StartsWith(Talk, StringComparison.Ordinal))))
                if (fault.Match(text) is { Success: true } found) Report(entry.Place, $"{entry.Key} {language} has \"{found.Value}\": {instead}");
        }
    }

    /// <summary>Placeholders and colors, which must be the same in every language whatever their order.</summary>
    private static string Marks(string text) =>
        string.Join(' ', Mark().Matches(text).Select(match => match.Value).Order(StringComparer.Ordinal));

    private static string Unquote(string text) =>
        text.Length > 1 && text[0] == '"' && text[^1] == '"' ? text[1..^1] : text;

    private void Report(string place, string problem) => Errors.Add($"{place}: error TEXT: {problem}");

    [GeneratedRegex("^[A-Za-z0-9_-]+!?$")]
    private static partial Regex KeyForm();

    [GeneratedRegex(@"^\{(?<table>[\w.]+) (?<column>\w+)=(?<value>\w+)\}(?<ending>\w+)$")]
    private static partial Regex Family();

    [GeneratedRegex(@"\{([A-Za-z0-9_-]+)\}")]
    private static partial Regex Reference();

    [GeneratedRegex(@"\[\d\]|</?color[^>]*>")]
    private static partial Regex Mark();

    [GeneratedRegex(@"\\(?!n)")]
    private static partial Regex LooseBackslash();

    [GeneratedRegex("'")]
    private static partial Regex StraightApostrophe();

    [GeneratedRegex(@"(?<!\S)[-–](?!\S)")]
    private static partial Regex ShortDash();

    [GeneratedRegex(@"\b(tu|te|toi|ton|ta|tes|tien|tiennes?|t[’'](?=\w))\b", RegexOptions.IgnoreCase)]
    private static partial Regex Tu();

    /// <summary>"ты" with its verbs, which end like a few other words.</summary>
    [GeneratedRegex(@"\b(ты|теб[яе]|тобо[йю]|тво(й|я|ё|е|и|ю|его|ей|ему|ём|ем|им|ими|их)|(?!лишь|брешь|тишь|плешь)\w+[еёи]шь(ся)?)\b", RegexOptions.IgnoreCase)]
    private static partial Regex Ty();

    private sealed record Entry(string Key, string Place, Dictionary<string, string> Texts)
    {
        /// <summary>The text in this language, in English where that is missing.</summary>
        public string In(string language) => Texts.GetValueOrDefault(language) ?? Texts.GetValueOrDefault("EN", "");
    }
}
