using System.Text.RegularExpressions;

namespace Quorvel.Client;

/// <summary>
/// Corrects the Arabic of texts that other code puts together the same way for every language: "Lv. 5" and "+60 Exp" are written in words,
/// "+20 Points" and "Place #2" as people say them, lists with Arabic commas, and "3 hours" with a different word than "24 hours".
/// </summary>
public static partial class ArabicWords
{
    private static readonly string Experience = ArabicShaper.Shape("خبرة");

    private static readonly string Point = ArabicShaper.Shape("نقطة");

    /// <summary>The text of the heading "Points" where it follows a number, as in "+20 Points".</summary>
    private static readonly Regex PointsGained = new($"(?<=\\+[0-9]+ ){ArabicShaper.Shape("النقاط")}");

    /// <summary>The blank after "Cavalry" in the bonus of a city, "Cavalry Attack +20%". A colon takes its place.</summary>
    private static readonly Regex CityBonus = new($"(?<=[\\uFB50-\\uFEFC]) (?=({ArabicShaper.Shape("الهجوم")}|{ArabicShaper.Shape("الصحة")}) \\+[0-9]+%)");

    /// <summary>The Arabic word for "level".</summary>
    public static readonly string Level = ArabicShaper.Shape("مستوى");

    /// <summary>Words that need a colon when a name follows them.</summary>
    private static readonly string[] Heads = [.. new[] { "الحضارة", "الأخوية", "الميزة الرئيسية" }.Select(text => ArabicShaper.Shape(text))];

    /// <summary>The blank between a number and its unit. No line may end there.</summary>
    private const string Held = "\u00A0";

    /// <summary>
    /// The forms of each unit of time: for many, for three to ten, for one and for two. The forms for one and two are written without a
    /// number. Each unit is in the dictionary twice: under its form for many and under the one for three to ten.
    /// </summary>
    private static readonly Dictionary<string, (string Many, string Few, string One, string Two)> Units = new (string Many, string Few, string One, string Two)[]
    {
        ("يوم", "أيام", "يوم\u00A0واحد", "يومين"), ("ساعة", "ساعات", "ساعة\u00A0واحدة", "ساعتين"),
        ("دقيقة", "دقائق", "دقيقة\u00A0واحدة", "دقيقتين"), ("ثانية", "ثوانٍ", "ثانية\u00A0واحدة", "ثانيتين"),
    }.Select(unit => (Many: ArabicShaper.Shape(unit.Many), Few: ArabicShaper.Shape(unit.Few), One: ArabicShaper.Shape(unit.One), Two: ArabicShaper.Shape(unit.Two)))
        .SelectMany(unit => new[] { (unit.Many, unit), (unit.Few, unit) }).ToDictionary();

    /// <summary>Whether <see cref="Write"/> would replace an abbreviation in this text with an Arabic word. The text may have no Arabic letters yet.</summary>
    public static bool Knows(string shown) => shown.Contains("Lv.", StringComparison.Ordinal) || shown.EndsWith(" Exp", StringComparison.Ordinal);

    public static bool IsHead(string text) => Heads.Contains(text);

    /// <summary>Writes the words and signs of a text in Arabic. Call this before the text is put in right-to-left order.</summary>
    public static string Write(string shown)
    {
        shown = LevelAtEnd().Replace(shown, "$2 $1");
        shown = LevelSign().Replace(shown, sign => (sign.Index > 0 && char.IsLetter(shown[sign.Index - 1]) ? " " : "") + Level + " " + sign.Groups[1].Value);
        shown = CityBonus.Replace(Strengthened().Replace(shown, ": "), ": ");
        shown = PlaceSign().Replace(PointsGained.Replace(shown, Point), " ").Replace("; ", "؛ ");
        return Colon().Replace(Comma().Replace(ExperienceSign().Replace(shown, Experience), "، "), "");
    }

    /// <summary>
    /// Gives each unit of time the form for the number on its right, and puts each plus next to its number. The line must be ready for
    /// drawing.
    /// </summary>
    public static string Count(string drawn) => Unit().Replace(OneOrTwo().Replace(Gain().Replace(drawn, ""), WithoutNumber), unit =>
        Units.TryGetValue(unit.Groups[1].Value, out var forms)
            ? (int.Parse(unit.Groups[2].Value) is >= 3 and <= 10 ? forms.Few : forms.Many) + Held : unit.Value);

    private static string WithoutNumber(Match unit) => Units.TryGetValue(unit.Groups["unit"].Value, out var forms)
        ? unit.Result("${colour}" + (unit.Groups["number"].ValueSpan is "1" ? forms.One : forms.Two) + "${end}") : unit.Value;

    /// <summary>The level at the end of a text from the tables. The text is ready for drawing, so its end is on the left.</summary>
    [GeneratedRegex(@"^(Lv\. [0-9]+) ([\uFB50-\uFEFC ]+)$", RegexOptions.Multiline)]
    private static partial Regex LevelAtEnd();

    [GeneratedRegex(@"(VIP )?Lv\. ?(?=[0-9])")]
    private static partial Regex LevelSign();

    [GeneratedRegex(@"(?<=[\uFB50-\uFEFC]) #(?=[0-9])")]
    private static partial Regex PlaceSign();

    [GeneratedRegex(@"(?<=[0-9] )Exp\b")]
    private static partial Regex ExperienceSign();

    [GeneratedRegex(@"(?<=[0-9%>\uFB50-\uFEFC]), ")]
    private static partial Regex Comma();

    /// <summary>The blank after "Cavalry" in a text such as "Cavalry Attack + 20%". A colon takes its place.</summary>
    [GeneratedRegex(@"(?<=[\uFB50-\uFEFC]) (?=<color[^<>]*>[\uFB50-\uFEFC ]+</color> \+ )")]
    private static partial Regex Strengthened();

    /// <summary>The blank between a word and its colon. Units of time, as in "6d : 23h", keep theirs.</summary>
    [GeneratedRegex(@"(?<=[\uFB50-\uFEFC]{2}) (?=: )")]
    private static partial Regex Colon();

    /// <summary>The blank after the plus of a gain, as in "Attack + 20%". It is removed, because a plus has a blank after it only between two numbers.</summary>
    [GeneratedRegex(@"(?<=<color[^<>]*>\+) (?=[0-9.]+%)")]
    private static partial Regex Gain();

    /// <summary>A unit with the number 1 or 2, as in "2 hours". The number may have a color of its own.</summary>
    [GeneratedRegex(@"(?<![\uFB50-\uFEFC])(?<unit>[\uFB50-\uFEFC]+) (?<colour><color[^<>]*>)?(?<number>[12])(?<end>(?(colour)</color>))(?![0-9,.:/])")]
    private static partial Regex OneOrTwo();

    [GeneratedRegex(@"(?<![\uFB50-\uFEFC])([\uFB50-\uFEFC]+)(?: |(?=[0-9,+]+/))(?=(?:<[^<>]*>)?(?:[0-9,+]+/|-)?([0-9]{1,6})(?![0-9,.:/]))")]
    private static partial Regex Unit();
}
