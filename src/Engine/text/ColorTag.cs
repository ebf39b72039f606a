using System.Globalization;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// The tags that color a part of a text: from &lt;color=#RRGGBB&gt; or &lt;color=#RRGGBBAA&gt; to &lt;/color&gt;. They may be nested.
/// </summary>
internal static class ColorTag
{
    private const string Start = "<color=#";
    private const string End = "</color>";

    /// <summary>The length of the tag at the beginning of the text, or 0 if there is none. An end tag has no color.</summary>
    public static int Read(ReadOnlySpan<char> text, out SKColor? color)
    {
        color = null;
        if (text.StartsWith(End, StringComparison.OrdinalIgnoreCase)) return End.Length;
        if (!text.StartsWith(Start, StringComparison.OrdinalIgnoreCase)) return 0;
        var close = text.IndexOf('>');
        var digits = close < 0 ? default : text[Start.Length..close];
        if (digits.Length is not (6 or 8) || !uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value)) return 0;
        if (digits.Length == 6) value = value << 8 | 0xFF;
        color = new SKColor((byte)(value >> 24), (byte)(value >> 16), (byte)(value >> 8), (byte)value);
        return close + 1;
    }
}
