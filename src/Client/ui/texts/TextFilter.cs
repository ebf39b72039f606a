using System.Text.RegularExpressions;

namespace Quorvel.Client;

public static partial class TextFilter
{
    /// <summary>The text without emoji and other characters that take up two chars. Other players' devices can't show them.</summary>
    public static string check(string s)
    {
        if (s is not null) return Emoji().Replace(s, "");
        xDebug.LogError("TextFilter 发生错误");
        return "";
    }

    /// <summary>
    /// An emoji with the invisible characters that join emoji or choose how they look. If those stayed, a name would be refused because of
    /// characters that nobody sees.
    /// </summary>
    [GeneratedRegex(@"\u200D?[\uD800-\uDFFF][\uFE0F\u200D]*")]
    private static partial Regex Emoji();
}
