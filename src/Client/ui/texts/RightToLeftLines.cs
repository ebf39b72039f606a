using System.Text;
using System.Text.RegularExpressions;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Puts the parts of an Arabic game's lines in the order in which they are drawn, from left to right. Each Arabic text of the game is already in that
/// order, but code appends numbers and other texts to it: "level" and "5" must then change places. An Arabic name in such a line is put in order here, too.
/// In all other texts, <see cref="Text"/> does that with what players typed.
/// </summary>
public sealed partial class RightToLeftLines(IEnumerable<string> texts)
{
    private const char Arabic = '\u05D0', Latin = 'A', Number = '0';
    private const int MostKept = 2000;

    /// <summary>
    /// Patterns for the values that code puts into a text: colored parts or plain names. The first pattern finds the longest possible name, the second
    /// one the shortest, and the third one the shortest within one part of a list. A plain name never begins with a blank, or with the period of the
    /// sentence before it.
    /// </summary>
    private const string Put = "( *<color[^<>]*>.*?</color>|[^<> .!][^<>]*)", Short = "( *<color[^<>]*>.*?</color>|[^<> .!][^<>]*?)",
        Listed = "( *<color[^<>]*>.*?</color>|[^<> .!؛][^<>؛]*?)";

    private readonly Dictionary<string, string> kept = [];
    private Dictionary<string, List<Regex>> byWord;

    public string Arrange(string shown)
    {
        if (!RightToLeftOrder.IsIn(shown) && !ArabicWords.Knows(shown)) return shown;
        if (kept.TryGetValue(shown, out var known)) return known;
        if (kept.Count >= MostKept) kept.Clear();
        return kept[shown] = ArabicWords.Count(string.Join('\n', ArabicWords.Write(shown).Split('\n').Select(line => RightToLeftOrder.IsIn(line) ? Order(line) : line)));
    }

    /// <summary>Joins the letters of typed words in a text whose other letters are already joined. The order of its parts stays as it is.</summary>
    public static string JoinTyped(string shown) => RightToLeftOrder.IsTyped(shown) ? shown : Typed().Replace(shown, static run => ArabicShaper.Shape(run.Value));

    /// <summary>
    /// Puts the parts of a line in order. A text from the language tables, or a colored part, is moved as a whole, as if it were a single
    /// letter.
    /// </summary>
    private string Order(string line)
    {
        var parts = new List<string>();
        var letters = new StringBuilder();
        for (var at = 0; at < line.Length;)
        {
            var (part, letter) = Next(line, at, out var length);
            parts.Add(part);
            letters.Append(letter);
            at += length;
            if (!ArabicWords.IsHead(part) || !Words().IsMatch(line[at..].TrimStart(' '))) continue;
            parts.Add(":");
            letters.Append(':');
        }
        if (parts.Count == 1) return parts[0];

        var signs = letters.ToString().ToCharArray();
        var order = new int[signs.Length];
        RightToLeftOrder.Arrange(signs, order);
        // Arrange may have turned a bracket around.
        return string.Concat(order.Select(at => parts[at][0] == letters[at] ? signs[at] + parts[at][1..] : parts[at]));
    }

    private (string Part, char Letter) Next(string line, int at, out int length)
    {
        if (Finished(line, at, out length) is { } text) return (text, Arabic);
        if (Coloured().Match(line, at) is { Success: true } tag)
        {
            length = tag.Length;
            var (colour, inner) = (tag.Groups[1].Value, tag.Groups[2].Value);
            if (RightToLeftOrder.IsIn(inner)) return (colour + Order(inner) + "</color>", Arabic);
            // The words before this part are now on its right, so its leading blanks move to its end.
            return (colour + inner.TrimStart(' ').PadRight(inner.Length) + "</color>", inner.Any(char.IsLetter) ? Latin : Number);
        }
        if (Typed().Match(line, at) is { Success: true } typed && typed.Index == at)
        {
            length = typed.Length;
            return (ArabicShaper.Shape(typed.Value), Arabic);
        }
        if (Signed().IsMatch(line, at))
        {
            length = 2;
            return (line.Substring(at, 2), Number);
        }
        length = char.IsHighSurrogate(line[at]) && at + 1 < line.Length ? 2 : 1;
        return (line.Substring(at, length), length == 2 ? Latin : line[at]);
    }

    /// <summary>
    /// Returns the longest text of the language tables that begins here, with the values in it put in order, too. If there is no such text, or if
    /// Arabic words go on after it, returns all the Arabic words that begin here. Returns null if neither begins here.
    /// </summary>
    private string Finished(string line, int at, out int length)
    {
        var text = Known(line, at);
        var words = Words().Match(line, at).Value;
        // Arabic words that go on after the text belong to the same part, unless they begin another text of the tables.
        if (words != "" && !(text?.Length >= words.Length) && !(text is not null && line[at + text.Length] == ' ' && Known(line, at + text.Length + 1) is not null))
        {
            length = words.Length;
            return words;
        }
        length = text?.Length ?? 0;
        return text is null ? null : Filled(text);
    }

    private string Filled(Match text)
    {
        var filled = text.Value;
        foreach (var put in text.Groups.Values.Skip(1).OrderByDescending(put => put.Index))
            if (RightToLeftOrder.IsIn(put.Value) || put.Value[0] == ' ')
                filled = filled[..(put.Index - text.Index)] + Order(put.Value) + filled[(put.Index - text.Index + put.Length)..];
        return filled;
    }

    private Match Known(string line, int at)
    {
        var word = Joined().Match(line, at);
        byWord ??= Index();
        Match longest = null;
        // A text may begin with a value. Then the first word here belongs to that value, and the text is found by one of the next words.
        for (; word.Success; word = word.NextMatch())
            foreach (var text in byWord.GetValueOrDefault(word.Value) ?? [])
                if (text.Match(line, at) is { Success: true } found && found.Index + found.Length > word.Index && found.Length > (longest?.Length ?? 0)) longest = found;
        return longest;
    }

    private Dictionary<string, List<Regex>> Index()
    {
        var index = new Dictionary<string, List<Regex>>();
        foreach (var line in texts.Append(ArabicWords.Level).SelectMany(text => ColourTag().Replace(text, "").Split('\n')).Distinct())
        {
            if (!Joined().Match(line).Success) continue;
            // Nothing marks the end of a value at the end of a text, so everything that follows belongs to the value.
            var pattern = new Regex(@"\G" + Hole().Replace(FirstHole().Replace(LastHole().Replace(Thousands().Replace(Regex.Escape(line), ",?"), Put), Listed), Short) + @"(?![\uFB50-\uFDFF\uFE70-\uFEFC])");
            var word = Joined().Match(line).Value;
            if (!index.TryGetValue(word, out var known)) index[word] = known = [];
            known.Add(pattern);
        }
        return index;
    }

    [GeneratedRegex(@"[\u064B-\u0652\uFB50-\uFDFF\uFE70-\uFEFC]+")]
    private static partial Regex Joined();

    [GeneratedRegex(@"\G[\u064B-\u0652\uFB50-\uFDFF\uFE70-\uFEFC]+( [\u064B-\u0652\uFB50-\uFDFF\uFE70-\uFEFC]+)*")]
    private static partial Regex Words();

    [GeneratedRegex(@"[\u0590-\u08FF]+([ '-][\u0590-\u08FF]+)*")]
    private static partial Regex Typed();

    [GeneratedRegex(@"\G(<color=[^<>]*>)(.*?)</color>")]
    private static partial Regex Coloured();

    /// <summary>A plus or minus before a number. It is kept together with the first digit, so that it stays on the left of the number.</summary>
    [GeneratedRegex(@"\G(?<![0-9])[+-](?=[0-9])")]
    private static partial Regex Signed();

    [GeneratedRegex(@"</?color[^<>]*>")]
    private static partial Regex ColourTag();

    /// <summary>The places in a number where the screen may have put a comma, as in "3,500".</summary>
    [GeneratedRegex(@"(?<=\d)(?=(\d{3})+(?!\d))")]
    private static partial Regex Thousands();

    [GeneratedRegex(@"\\\[\d]")]
    private static partial Regex Hole();

    /// <summary>A value on the far left of a text, where an Arabic sentence ends. In a list, it must not reach into the next text.</summary>
    [GeneratedRegex(@"^\\\[\d]")]
    private static partial Regex FirstHole();

    [GeneratedRegex(@"\\\[\d]$")]
    private static partial Regex LastHole();
}
