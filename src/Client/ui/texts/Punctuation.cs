using System.Text.RegularExpressions;

namespace Quorvel.Client;

/// <summary>
/// Adapts the punctuation of a text to the player's language. In German, "Bonus : 1,500 + 2.5%" becomes "Bonus: 1.500 + 2,5 %".
/// A line never breaks between a plus, a minus or "Lv." and the number after it, nor between a number and the word "hours".
/// </summary>
public static partial class Punctuation
{
    private const string Held = "\u00A0";

    public static string Write(string shown, string language)
    {
        // Countdowns look the same in all languages. They change all the time, so this has to be fast.
        if (!shown.AsSpan().ContainsAnyExceptInRange('0', ':')) return shown;
        // These dashes stand for a missing value.
        shown = shown.Replace("- - -", "–").Replace("- -", "–");
        shown = Change().Replace(shown, "$1$2%");
        // ArabicWords replaces the other punctuation later, when the line is arranged from right to left.
        if (language is "AR" or "ar") return shown is "?" ? "؟" : Exclaimed().Replace(PercentSign().Replace(Gained().Replace(shown, ","), ""), "");
        shown = Level().Replace(Gained().Replace(Signed().Replace(shown, Held), ","), " Lv. ");
        if (language is not "EN") shown = Place().Replace(shown, ": ");
        shown = Exclaimed().Replace(Colon().Replace(shown, language is "FR" ? Held : ""), language is "FR" ? Held : "");
        if (language is not ("CN" or "TW" or "JP")) shown = Counted().Replace(LevelSign().Replace(Bonus().Replace(Dash().Replace(shown, language is "RU" ? "—" : "–"), ""), LevelIn(language)), Held);
        return language switch
        {
            "DE" => Numbers(shown, "."),
            "ES" => Numbers(Experience().Replace(shown, "$1 exp."), "."),
            "FR" => Numbers(Semicolon().Replace(shown, Held), Held),
            "RU" => Numbers(RussianWords.Write(shown), Held),
            "CN" or "TW" => ChineseWords.Write(EastAsianSigns.Write(PercentSign().Replace(shown, "")), language is "TW"),
            "JP" => EastAsianSigns.Write(PercentSign().Replace(Experience().Replace(shown, "経験値$1"), "")),
            _ => Apostrophe().Replace(PercentSign().Replace(shown, ""), "’"),
        };
    }

    private static string LevelIn(string language) => language switch { "FR" => "Niv.", "ES" => "Nv.", _ => "Lv." } + Held;

    private static string Numbers(string shown, string thousands) =>
        PercentSign().Replace(NumberSign().Replace(shown, sign => sign.ValueSpan is "," ? thousands : ","), Held);

    /// <summary>A text that consists only of a change, such as "+ 100 %".</summary>
    [GeneratedRegex(@"^([+-]) (\d+) %$")]
    private static partial Regex Change();

    /// <summary>The space after the plus of a gain, as in "Attack + 20%". It is removed, because only a sum has a space there.</summary>
    [GeneratedRegex(@"(?<=(?<!\d)\p{L}( |</?color[^<>]*>)*\+)\s(?=(<color[^<>]*>)?\d)")]
    private static partial Regex Bonus();

    /// <summary>The space between a plus or minus and its number.</summary>
    [GeneratedRegex(@"(?<=[+-]) (?=(<color[^<>]*>)?\d)")]
    private static partial Regex Signed();

    /// <summary>The places in a gain where a comma between thousands is missing, as in "+8250".</summary>
    [GeneratedRegex(@"(?<=\+\d+)(?=(\d{3})+(?!\d))")]
    private static partial Regex Gained();

    [GeneratedRegex(@"^(\+[\d,]+) Exp$")]
    private static partial Regex Experience();

    /// <summary>"Lv." without a space before it, as in "PaceLv.1".</summary>
    [GeneratedRegex(@"(?<=\w)Lv\.(?=\d)")]
    private static partial Regex Level();

    [GeneratedRegex(@"\bLv\. (?=\d)")]
    private static partial Regex LevelSign();

    /// <summary>The space between a number and the word "hours", or between the word "level" and its number, in any of the languages.</summary>
    [GeneratedRegex(@"(?<=\d) (?=hours?\b|Stunden?\b|heures?\b|horas?\b|час)|(?<=[Ll]evel|Stufe|[Nn]iveau|[Nn]ivel|[Уу]ров\p{L}{1,3}) (?=\d)")]
    private static partial Regex Counted();

    /// <summary>
    /// The place before a colon that follows a word or a gain, or before a semicolon that follows a parenthesis. Only French has a space
    /// there. Times such as "6d : 23h" keep the space before their colon.
    /// </summary>
    [GeneratedRegex(@"(?<=\p{L}\p{L}|\+[\d,]+) ?(?=: )|(?<=\))(?=; )")]
    private static partial Regex Colon();

    [GeneratedRegex(@"(?<=\w)(?=; )")]
    private static partial Regex Semicolon();

    /// <summary>The hyphen between two things, as in "Cavalry - Chariot".</summary>
    [GeneratedRegex(@"(?<=\p{L}(</color>)? )-(?= (<color[^<>]*>)?\p{L})")]
    private static partial Regex Dash();

    /// <summary>The "#" before a place in a ranking, as in "Platz #2", and the space before what is strengthened, as in "Kavallerie Angriff +7%".</summary>
    [GeneratedRegex(@"(?<=\b(Platz|Place|Puesto|Место|順位|名次)) #(?=\d)|(?<=\p{Ll}|\p{Lo}) (?=(Angriff|Leben|Attaque|Vie|Ataque|Vida|攻[击擊]|攻撃力|生命|体力) \+\d+%)")]
    private static partial Regex Place();

    /// <summary>The space between a percent sign and an exclamation mark, as in "10% !".</summary>
    [GeneratedRegex(@"(?<=%) (?=!)")]
    private static partial Regex Exclaimed();

    [GeneratedRegex(@"(?<=\p{L})'(?=\p{L})")]
    private static partial Regex Apostrophe();

    [GeneratedRegex(@"(?<=\d),(?=\d{3}(?!\d))|(?<=\d)\.(?=\d+%)")]
    private static partial Regex NumberSign();

    [GeneratedRegex(@"(?<=\d(</color>)?) ?(?=%)")]
    private static partial Regex PercentSign();
}
