using System.Text;
using System.Text.RegularExpressions;

namespace Quorvel.Pack;

/// <summary>
/// The game's texts, read from files. Each key is on a line of its own, with an indented line below it for each of the nine languages, or a
/// single line that begins with "*" and is for all of them. In a text, "{Archer}" is replaced by the text of the key "Archer".
/// A key such as "{Tasks category=buildings}Name" is a family: it makes a key for each row of the table "Tasks" that has this category, such as
/// "task100Name". In its texts, "{targetLv}" is replaced by the row's value in the column "targetLv". If the row's "targetObj" is 18,
/// "{scroll{targetObj}Name}" is replaced by the text of the key "scroll18Name". If the files also contain the key "task100Name" itself, its text there
/// is used instead. All faults are reported at once, with file and line.
/// </summary>
/// <param name="isDraft">True if translations may be missing. Players see the English text in their place, and the developer is warned.</param>
public sealed partial class TextTable(bool isDraft = false)
{
    /// <summary>The languages, in the order in which each key lists them.</summary>
    public static readonly string[] Languages = ["EN", "CN", "TW", "JP", "DE", "FR", "ES", "RU", "AR"];

    /// <summary>Languages that aren't written in Latin letters. If a sentence is the same there as in English, it hasn't been translated.</summary>
    private static readonly string[] OwnScript = ["CN", "TW", "JP", "RU", "AR"];

    /// <summary>
    /// The keys of all chat messages from computer players begin with this. Only these messages may address the player as "tu" and "ты".
    /// </summary>
    public const string Talk = "Talk";

    /// <summary>Mistakes that the texts of a language must not contain, and what is right instead.</summary>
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

    /// <summary>
    /// Makes the texts of families, and replaces references such as "{Archer}" with the text of that key. Call this once, after all files have been read.
    /// </summary>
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

    /// <summary>
    /// Checks that texts that are equal in English are equal in every other language, too, so that a thing has only one name. Texts of one
    /// or two letters, such as "h" and "No", are left out, because their translation depends on the context.
    /// </summary>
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
    /// The texts as JSON: {key: {language: text}}. Line breaks are still the two characters "\n", which the game replaces.
    /// </summary>
    /// <param name="beginning">Only texts whose keys begin with this are included.</param>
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

    /// <summary>Gives these names to things that have no text yet. Each of them is reported: as a warning in a draft, otherwise as an error.</summary>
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

    /// <summary>Makes a text for each row of a family, except for rows that have a text of their own.</summary>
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

    /// <summary>The placeholders and colors in a text. They must be the same in every language, but may be in a different order.</summary>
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

    /// <summary>Finds "ты" and its verbs. A few other words that end like these verbs are left out.</summary>
    [GeneratedRegex(@"\b(ты|теб[яе]|тобо[йю]|тво(й|я|ё|е|и|ю|его|ей|ему|ём|ем|им|ими|их)|(?!лишь|брешь|тишь|плешь)\w+[еёи]шь(ся)?)\b", RegexOptions.IgnoreCase)]
    private static partial Regex Ty();

    private sealed record Entry(string Key, string Place, Dictionary<string, string> Texts)
    {
        /// <summary>The text in a language, or the English one if it is missing.</summary>
        public string In(string language) => Texts.GetValueOrDefault(language) ?? Texts.GetValueOrDefault("EN", "");
    }
}
