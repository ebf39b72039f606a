using System.Text.RegularExpressions;

namespace Quorvel.Client;

/// <summary>
/// Makes what code puts together look as the player's language writes it: "Bonus : 1,500 + 2.5%" as Bonus: 1.500 + 2,5 % in German. No line
/// ends between a sign or a level and its number, nor between a number and its hours.
/// </summary>
public static partial class Punctuation
{
    private const string Held = "\u00A0";

    public static string Write(string shown, string language)
    {
        // Countdowns are alike in all languages, and change all the time.
        if (!shown.AsSpan().ContainsAnyExceptInRange('0', ':')) return shown;
        // Dashes for what isn't there.
        shown = shown.Replace("- - -", "–").Replace("- -", "–");
        shown = Change().Replace(shown, "$1$2%");
        // The rest of the Arabic signs follow when the line has been ordered.
        if (language is "AR" or "ar") return shown is "?" ? "؟" : Gained().Replace(shown, ",");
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

    /// <summary>A change that is the whole text, as "+ 100 %".</summary>
    [GeneratedRegex(@"^([+-]) (\d+) %$")]
    private static partial Regex Change();

    /// <summary>The blank after the plus of a gain, as in "Attack + 20%": this isn't a sum.</summary>
    [GeneratedRegex(@"(?<=(?<!\d)\p{L}( |</?color[^<>]*>)*\+)\s(?=(<color[^<>]*>)?\d)")]
    private static partial Regex Bonus();

    /// <summary>The blank between a sign and its number.</summary>
    [GeneratedRegex(@"(?<=[+-]) (?=(<color[^<>]*>)?\d)")]
    private static partial Regex Signed();

    /// <summary>Where thousands have no separator yet, as in "+8250".</summary>
    [GeneratedRegex(@"(?<=\+\d+)(?=(\d{3})+(?!\d))")]
    private static partial Regex Gained();

    [GeneratedRegex(@"^(\+[\d,]+) Exp$")]
    private static partial Regex Experience();

    /// <summary>A level that touches the word before it.</summary>
    [GeneratedRegex(@"(?<=\w)Lv\.(?=\d)")]
    private static partial Regex Level();

    [GeneratedRegex(@"\bLv\. (?=\d)")]
    private static partial Regex LevelSign();

    /// <summary>The blank between a number and its hours, or between a level and its number.</summary>
    [GeneratedRegex(@"(?<=\d) (?=hours?\b|Stunden?\b|heures?\b|horas?\b|час)|(?<=[Ll]evel|Stufe|[Nn]iveau|[Nn]ivel|[Уу]ров\p{L}{1,3}) (?=\d)")]
    private static partial Regex Counted();

    /// <summary>
    /// The place before the colon of a word or of its gain, and between a bracket and a semicolon: only French has a blank there. Units of
    /// time, as in "6d : 23h", keep theirs.
    /// </summary>
    [GeneratedRegex(@"(?<=\p{L}\p{L}|\+[\d,]+) ?(?=: )|(?<=\))(?=; )")]
    private static partial Regex Colon();

    [GeneratedRegex(@"(?<=\w)(?=; )")]
    private static partial Regex Semicolon();

    /// <summary>The hyphen between two things, as in "Cavalry - Chariot".</summary>
    [GeneratedRegex(@"(?<=\p{L}(</color>)? )-(?= (<color[^<>]*>)?\p{L})")]
    private static partial Regex Dash();

    /// <summary>The sign between a word and the place in a ranking.</summary>
    [GeneratedRegex(@"(?<=\b(Platz|Place|Puesto|Место|順位|名次)) #(?=\d)")]
    private static partial Regex Place();

    /// <summary>The blank between a share and its exclamation mark, as in "10% !".</summary>
    [GeneratedRegex(@"(?<=%) (?=!)")]
    private static partial Regex Exclaimed();

    [GeneratedRegex(@"(?<=\p{L})'(?=\p{L})")]
    private static partial Regex Apostrophe();

    [GeneratedRegex(@"(?<=\d),(?=\d{3}(?!\d))|(?<=\d)\.(?=\d+%)")]
    private static partial Regex NumberSign();

    [GeneratedRegex(@"(?<=\d(</color>)?) ?(?=%)")]
    private static partial Regex PercentSign();
}
