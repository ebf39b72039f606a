namespace Quorvel.Client;

public static class TextFilter
{
    /// <summary>The text without emoji and everything else that takes two characters, which other players' devices can't show.</summary>
    public static string check(string s)
    {
        if (s is not null) return string.Concat(s.Where(letter => !char.IsSurrogate(letter)));
        xDebug.LogError("TextFilter 发生错误");
        return "";
    }
}
