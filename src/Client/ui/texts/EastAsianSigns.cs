using System.Text.RegularExpressions;

namespace Quorvel.Client;

/// <summary>What code puts together with Western signs is drawn as Chinese and Japanese are written: "軽歩兵, 海軍: 2 日" as 軽歩兵、海軍：2日.</summary>
public static partial class EastAsianSigns
{
    private const string Character = @"[\u3040-\u30FF\u4E00-\u9FFF]", Begin = @"(<color=[^>]*>)?", End = "(</color>)?";

    public static string Write(string shown)
    {
        shown = Colon().Replace(Comma().Replace(shown, "、"), "：");
        return Blank().Replace(shown, "");
    }

    [GeneratedRegex($"(?<={Character}{End}), |(?<=[\\d%]{End}), (?={Begin}(\\d+ ?)?{Character})")]
    private static partial Regex Comma();

    [GeneratedRegex($"(?<={Character}{End}) ?: (?={Begin}{Character})")]
    private static partial Regex Colon();

    /// <summary>Before a unit of time, and after signs that are as wide as a character.</summary>
    [GeneratedRegex(@"(?<=\d) (?=[年日時分秒天小])|(?<=[、。！？：]) ")]
    private static partial Regex Blank();
}
