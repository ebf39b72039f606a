using System.Text;
using System.Text.RegularExpressions;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Removes from typed texts what other players' devices can't show, and from names what the server refuses.</summary>
public static partial class TextFilter
{
    /// <summary>The text without emoji and other characters that take up two chars. Passwords depend on what exactly is removed here.</summary>
    public static string check(string s)
    {
        if (s is not null) return Emoji().Replace(s, "");
        xDebug.LogError("TextFilter 发生错误");
        return "";
    }

    /// <summary>
    /// A text as input fields take it. Unlike <see cref="check"/>, this leaves nothing of an emoji that is made of several signs: the "♂" of a
    /// running man goes, too.
    /// </summary>
    public static string withoutEmoji(string typed) => WholeEmoji().Replace(typed, "");

    /// <summary>A typed name without the characters that the server refuses in names.</summary>
    public static string name(string typed)
    {
        // What is left can form a new color tag.
        while (Unfit().IsMatch(typed)) typed = Unfit().Replace(typed, "");
        return typed;
    }

    /// <summary>
    /// A typed password as it would be on any other keyboard: with accented letters of one character, and with usual letters, blanks and digits in place of wide
    /// or Arabic ones. The player sees only dots, so he can't know which of them his keyboard types.
    /// </summary>
    public static string password(string typed) => string.Concat(
        Whole(typed).Normalize(NormalizationForm.FormKC).Select(static letter => char.IsDigit(letter) ? (char)('0' + (int)char.GetNumericValue(letter)) : letter));

    /// <summary>.NET normalizes neither half an emoji, which is left when a password is cut, nor U+FFFE, which isn't a character.</summary>
    private static string Whole(string typed) => check(typed).Replace("\uFFFE", "");

    /// <summary>What a name must not contain, because names appear in the middle of other texts and must not look like other names.</summary>
    [GeneratedRegex("""
        [\p{Cc}\p{Cf}\u2028\u2029-[\u200C\u200D]]  # line breaks, changes of direction, and invisible characters
        # Between letters, Arabic and Indian scripts need the invisible joiners.
        | (?<![\u0600-\u06FF\u0750-\u077F\u0900-\u0DFF]) [\u200C\u200D]
        | [\u200C\u200D] (?![\u0600-\u06FF\u0750-\u077F\u0900-\u0DFF])
        | (?<!\p{S}) [\uFE00-\uFE0F] (?!\u20E3)      # variation selectors that don't belong to a symbol
        | </?color
        """, RegexOptions.IgnoreCase | RegexOptions.CultureInvariant | RegexOptions.IgnorePatternWhitespace)]
    public static partial Regex Unfit();

    /// <summary>
    /// The name that a new player or brotherhood gets. It looks like the typed one, but is the same on all keyboards. For example, some keyboards type an
    /// accented letter as two characters. Here, they become one.
    /// </summary>
    public static string newName(string typed)
    {
        // No allowed name is longer. Strangers can send any text to the server as a name, and some texts of 2,000 characters would take half a second.
        typed = typed[..Math.Min(typed.Length, 100)];
        // What is left can form something new that doesn't belong into a name.
        for (var last = ""; last != typed;)
            (last, typed) = (typed, Deceptive().Replace(name(Usual(Whole(typed))), static match => char.IsWhiteSpace(match.Value[0]) ? " " : ""));
        return typed;
    }

    /// <summary>
    /// Unusual ways to type a letter or its accents, each with the usual one. They are in a file because the server runs without the system's language library,
    /// and then .NET doesn't normalize texts.
    /// </summary>
    private static Dictionary<string, string> usual => field ??=
        Resources.Text("letters.txt").Split('\n').Select(static line => line.Split('\t')).SelectMany(static line => line.Skip(1).Select(typed => (typed, line[0]))).ToDictionary();

    /// <summary>The text as most keyboards type it: with the usual letters, and with accented letters of one character.</summary>
    private static string Usual(string typed)
    {
        var text = new StringBuilder();
        foreach (var letter in typed.SelectMany(static letter => usual.GetValueOrDefault($"{letter}") ?? $"{letter}"))
            if (text.Length > 0 && usual.TryGetValue($"{text[^1]}{letter}", out var both)) text.Remove(text.Length - 1, 1).Append(both);
            else text.Append(letter);
        return text.ToString();
    }

    /// <summary>What new names don't contain, either. Older names may contain it, and their owners still have to log in with them.</summary>
    [GeneratedRegex("""
        [\u034F\u115F\u1160\u17B4\u17B5\u180B-\u180F\u2800\u3164\uFFA0]  # letters and marks that are invisible
        | [\p{Zs}-[\ \u3000]]                     # blanks that look like the usual one
        # Invisible characters that keep letters apart which never join, or join letters that do so anyway.
        | (?<=[ءأإآاةدذرزژوؤى]) \u200C | (?<=[\u0600-\u077F]) \u200D
        # Arabic letters that are already joined. Few keyboards type them, but in reverse order, they look like a usual name. Some are as wide as a sentence.
        | [\uFB50-\uFDFF\uFE70-\uFEFC]
        """, RegexOptions.CultureInvariant | RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex Deceptive();

    /// <summary>
    /// An emoji with the invisible characters that join emoji or choose how they look. If those stayed, a name would be refused because of
    /// characters that nobody sees.
    /// </summary>
    [GeneratedRegex(@"\u200D?[\uD800-\uDFFF][\uFE0F\u200D]*")]
    private static partial Regex Emoji();

    /// <summary>An emoji with all signs that are joined to it, before and after it.</summary>
    [GeneratedRegex(@"(?:\p{S}\uFE0F?\u200D)*[\uD800-\uDFFF]+(?:\uFE0F|\u200D\p{S}?)*")]
    private static partial Regex WholeEmoji();
}
