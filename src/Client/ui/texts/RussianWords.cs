using System.Text.RegularExpressions;

namespace Quorvel.Client;

/// <summary>
/// Corrects Russian texts that other code builds in the same way for every language: "Lv." and "Exp" become Russian words, and
/// "Cavalry Attack + 20%" gets a colon after "Cavalry".
/// </summary>
public static partial class RussianWords
{
    /// <summary>The space between a number and its unit. No line may end there.</summary>
    private const string Held = "\u00A0";

    public static string Write(string shown)
    {
        shown = LevelSign().Replace(shown, sign => (sign.Groups[1].Success ? " ур." : "Ур.") + Held);
        shown = AfterShortWord().Replace(shown, letter => letter.Value.ToLowerInvariant());
        shown = Strengthened().Replace(ExperienceSign().Replace(shown, "опыта"), ": ");
        shown = PointsGained().Replace(shown, points => Counted(points.Groups[1].ValueSpan, "очко", "очка", "очков"));
        return Unit().Replace(shown, Held);
    }

    /// <summary>
    /// The form that a word has after a number: the first for 1, 21…, the second for 2 to 4, 22 to 24…, and the third for all others.
    /// </summary>
    private static string Counted(ReadOnlySpan<char> number, string one, string few, string many) => number switch
    {
        [.., '1', _] => many,
        [.., '1'] => one,
        [.., '2' or '3' or '4'] => few,
        _ => many,
    };

    /// <summary>"Lv." before a number. If a word comes before it, the space between them is part of the match, and the Russian "ур." is in lowercase.</summary>
    [GeneratedRegex(@"((?<=\w) )?\bLv\.\s?(?=[0-9])")]
    private static partial Regex LevelSign();

    /// <summary>The first letter of "Honor" in "Max. Honor". In Russian it is lowercase.</summary>
    [GeneratedRegex(@"(?<=\bМакс\. )\p{Lu}")]
    private static partial Regex AfterShortWord();

    [GeneratedRegex(@"(?<=[0-9] )Exp\b")]
    private static partial Regex ExperienceSign();

    [GeneratedRegex("(?<=\\+([0-9]+) )Очки")]
    private static partial Regex PointsGained();

    /// <summary>The space after "Cavalry" in a text such as "Cavalry Attack + 20%". A colon takes its place.</summary>
    [GeneratedRegex(@"(?<=\p{IsCyrillic}) (?=<color[^<>]*>[\p{IsCyrillic} ]+</color> \+<|\p{Lu}\p{IsCyrillic}+ \+[0-9]+%)")]
    private static partial Regex Strengthened();

    [GeneratedRegex(@"(?<=[0-9](</color>)?) (?=(д|ч|мин|с)\b)")]
    private static partial Regex Unit();
}
