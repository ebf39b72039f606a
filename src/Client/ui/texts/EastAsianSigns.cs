using System.Text.RegularExpressions;

namespace Quorvel.Client;

/// <summary>
/// Replaces the Western punctuation that the game has put into Chinese and Japanese texts: "軽歩兵, 海軍: 2 日" becomes "軽歩兵、海軍：2日",
/// "攻撃力 + 20% (3 日)" becomes "攻撃力+20%（3日）", "6日 : 23時間" becomes "6日23時間", "増える(10%アップ); 全" becomes "増える（10%アップ）。全",
/// and "1274 年（公元前）" becomes "公元前1274年".
/// </summary>
public static partial class EastAsianSigns
{
    private const string Character = @"[\u3040-\u30FF\u4E00-\u9FFF]", Begin = @"(<color=[^>]*>)?", End = "(</color>)?";

    public static string Write(string shown)
    {
        shown = Units().Replace(shown, "");
        shown = Colon().Replace(Separator().Replace(shown, static sign => sign.ValueSpan[0] is ',' ? "、" : "；"), "：");
        return Era().Replace(Blank().Replace(Brackets().Replace(shown, "（${aside}）").Replace("）; ", "）。"), ""), "$2$1年");
    }

    [GeneratedRegex($"(?<={Character}{End})[,;] |(?<=[\\d%]{End})[,;] (?={Begin}(\\d+ ?)?{Character})")]
    private static partial Regex Separator();

    [GeneratedRegex($"(?<={Character}{End}) ?: (?={Begin}({Character}|\\d))|(?<=[\\d%]{End}) ?: (?={Begin}{Character})")]
    private static partial Regex Colon();

    /// <summary>The colon between two units of time, and units that are zero: both are left out.</summary>
    [GeneratedRegex(@"(?<!\d)0分 ?: (?=[1-9])|(?<=\d([日天时時分]|時間|小[时時])) ?: (0(時間|小?[时時]|[分秒])|(?=\d))")]
    private static partial Regex Units();

    /// <summary>
    /// Spaces before a unit of time, after Chinese or Japanese punctuation, and on both sides of a plus or minus as in "攻撃力 + 20%".
    /// </summary>
    [GeneratedRegex($@"(?<=\d) (?=[年日時分秒天小])|(?<=[、。！？：]) |(?<={Character}{End}{Begin}) (?=[+-]\s{Begin}\d)|(?<={Character}{End}{Begin} [+-])\s(?={Begin}\d)")]
    private static partial Regex Blank();

    /// <summary>A year before the common era.</summary>
    [GeneratedRegex(@"(\d+)年（([公西紀]元前)）")]
    private static partial Regex Era();

    /// <summary>Brackets with Chinese or Japanese text in them, and brackets with a percentage if such text precedes them.</summary>
    [GeneratedRegex($@"(?<={Character}{End}) *\((?<aside>[^()]*({Character}|\d%))\)|(?<=[\d%]{End}) *\((?<aside>[^()]*{Character}[^()]*)\)")]
    private static partial Regex Brackets();
}
