using System.Text.RegularExpressions;

namespace Quorvel.Client;

/// <summary>What code writes alike in every language is drawn in Chinese: "+60 Exp" in words, and minutes that stand alone, "25分", so that nobody takes them for points.</summary>
public static partial class ChineseWords
{
    public static string Write(string shown, bool traditional) =>
        Minutes().Replace(Experience().Replace(shown, traditional ? "經驗" : "经验"), traditional ? "分鐘" : "分钟");

    [GeneratedRegex(@"(?<=\d )Exp$")]
    private static partial Regex Experience();

    [GeneratedRegex(@"(?<=^\d+)分$")]
    private static partial Regex Minutes();
}
