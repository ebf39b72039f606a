using System.Text.RegularExpressions;

namespace Quorvel.Client;

/// <summary>
/// Corrects Chinese texts that other code writes the same way for every language. "Exp" becomes a Chinese word. "25分" becomes "25分钟",
/// because "分" can mean "points" as well as "minutes". The "、" between an effect and its duration becomes a "，".
/// </summary>
public static partial class ChineseWords
{
    public static string Write(string shown, bool traditional) =>
        Lasting().Replace(Minutes().Replace(Experience().Replace(shown, traditional ? "經驗" : "经验"), traditional ? "分鐘" : "分钟"), "，");

    [GeneratedRegex(@"(?<=\d )Exp$")]
    private static partial Regex Experience();

    [GeneratedRegex(@"(?<=^\d+)分$")]
    private static partial Regex Minutes();

    [GeneratedRegex(@"(?<=%(</color>)?)、(?=(<color[^>]*>)?\d+\s?(天|小[时時]|分|秒))")]
    private static partial Regex Lasting();
}
