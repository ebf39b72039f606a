using System.Text.RegularExpressions;

namespace Quorvel.Client;

/// <summary>
/// What code puts together is drawn as the player's language writes it: "Bonus : 1,500 + 2.5%" as Bonus: 1.500 + 2,5 % in German.
/// A sign never ends a line whose number stands on the next one.
/// </summary>
public static partial class Punctuation
{
    private const string Apart = "\u00A0";

    public static string Write(string shown, string language) => language switch
    {
        "EN" => Held(shown),
        "DE" or "ES" => Percent(Numbers(Held(shown), ".")),
        "RU" => Percent(Numbers(Held(shown), Apart)),
        "FR" => Percent(Numbers(Signed().Replace(shown, Apart), Apart)),
        _ => shown,
    };

    private static string Held(string shown) => Colon().Replace(Signed().Replace(shown, Apart), "");

    private static string Numbers(string shown, string thousands) => NumberSign().Replace(shown, sign => sign.ValueSpan is "," ? thousands : ",");

    private static string Percent(string shown) => PercentSign().Replace(shown, Apart);

    /// <summary>The blank between a sign and its number.</summary>
    [GeneratedRegex(@"(?<=[+-]) (?=\d)")]
    private static partial Regex Signed();

    /// <summary>The blank between a word and its colon. Units of time, as in "6d : 23h", keep theirs.</summary>
    [GeneratedRegex(@"(?<=\p{L}\p{L}) (?=: )")]
    private static partial Regex Colon();

    [GeneratedRegex(@"(?<=\d),(?=\d{3}(?!\d))|(?<=\d)\.(?=\d+%)")]
    private static partial Regex NumberSign();

    [GeneratedRegex(@"(?<=\d) ?(?=%)")]
    private static partial Regex PercentSign();
}
