using System.Text.RegularExpressions;

namespace Quorvel.Client;

/// <summary>
/// What code puts together is drawn as the player's language writes it: "Bonus : 1,500 + 2.5%" as Bonus: 1.500 + 2,5 % in German.
/// A sign never ends a line whose number stands on the next one.
/// </summary>
public static partial class Punctuation
{
    private const string Held = "\u00A0";

    public static string Write(string shown, string language)
    {
        shown = Change().Replace(shown, "$1$2%");
        // The rest is ordered before it is drawn. Blanks at the ends would keep a line from its edge.
        if (language is "AR" or "ar") return shown is "?" ? "؟" : Gained().Replace(shown.Trim(' '), ",");
        shown = Level().Replace(Gained().Replace(Signed().Replace(shown, Held), ","), " Lv. ");
        shown = Colon().Replace(shown, language is "FR" ? Held : "");
        return language switch
        {
            "DE" or "ES" => Numbers(shown, "."),
            "FR" => Numbers(shown, Held),
            "RU" => Numbers(RussianWords.Write(shown), Held),
            "CN" or "TW" or "JP" => EastAsianSigns.Write(PercentSign().Replace(shown, "")),
            _ => PercentSign().Replace(shown, ""),
        };
    }

    private static string Numbers(string shown, string thousands) =>
        PercentSign().Replace(NumberSign().Replace(shown, sign => sign.ValueSpan is "," ? thousands : ","), Held);

    /// <summary>A change that stands alone, as "+ 100 %".</summary>
    [GeneratedRegex(@"^([+-]) (\d+) %$")]
    private static partial Regex Change();

    /// <summary>The blank between a sign and its number.</summary>
    [GeneratedRegex(@"(?<=[+-]) (?=(<color[^<>]*>)?\d)")]
    private static partial Regex Signed();

    /// <summary>Thousands that stand together, in "+8250".</summary>
    [GeneratedRegex(@"(?<=\+\d+)(?=(\d{3})+(?!\d))")]
    private static partial Regex Gained();

    /// <summary>A level that touches the word before it.</summary>
    [GeneratedRegex(@"(?<=\w)Lv\.(?=\d)")]
    private static partial Regex Level();

    /// <summary>Between a word and its colon French alone has a blank. Units of time, as in "6d : 23h", keep theirs.</summary>
    [GeneratedRegex(@"(?<=\p{L}\p{L}) ?(?=: )")]
    private static partial Regex Colon();

    [GeneratedRegex(@"(?<=\d),(?=\d{3}(?!\d))|(?<=\d)\.(?=\d+%)")]
    private static partial Regex NumberSign();

    [GeneratedRegex(@"(?<=\d(</color>)?) ?(?=%)")]
    private static partial Regex PercentSign();
}
