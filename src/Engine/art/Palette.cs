/*
 * Turns the text of a color into an SKColor. TryParse looks up the name or reads the hex code
 * before the first sign, then applies the changes from left to right, each to the result of the
 * one before. Names have to be added before a text that uses them is parsed.
 */
using System.Globalization;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// The named colors, and the way colors are written in the recipes from which sprites are drawn: "brass", "#C9A15A", "brass+20" (20% lighter),
/// "brass-20" (20% darker), "brass@60" (60% opaque), or a combination such as "brass+20@60".
/// </summary>
public sealed class Palette
{
    private readonly Dictionary<string, SKColor> colors = new(StringComparer.Ordinal)
    {
        ["white"] = SKColors.White,
        ["black"] = SKColors.Black,
        ["clear"] = SKColors.Transparent,
    };

    public IEnumerable<string> Names => colors.Keys;

    public void Add(string name, SKColor color) => colors[name] = color;

    public bool TryParse(string text, out SKColor color)
    {
        color = default;
        if (text == "") return false;
        var end = text.AsSpan(1).IndexOfAny("+-@");
        var name = end < 0 ? text : text[..(end + 1)];
        if (!colors.TryGetValue(name, out color) && !(name.StartsWith('#') && SKColor.TryParse(name, out color)))
            return false;
        for (var at = name.Length; at < text.Length;)
        {
            var next = text.AsSpan(at + 1).IndexOfAny("+-@");
            var stop = next < 0 ? text.Length : at + 1 + next;
            // The color may already hold a partial result here, so it counts only if the method
            // returns true.
            if (!float.TryParse(text.AsSpan(at + 1, stop - at - 1), CultureInfo.InvariantCulture, out var percent))
                return false;
            color = text[at] switch
            {
                '+' => Mix(color, SKColors.White.WithAlpha(color.Alpha), percent / 100),
                '-' => Mix(color, SKColors.Black.WithAlpha(color.Alpha), percent / 100),
                _ => color.WithAlpha((byte)Math.Clamp(color.Alpha * percent / 100 + .5f, 0, 255)),
            };
            at = stop;
        }
        return true;
    }

    public static SKColor Mix(SKColor a, SKColor b, float t)
    {
        // Without the limit, a share such as 1.5 from "+150" could leave the range of a byte.
        t = Math.Clamp(t, 0, 1);
        return new((byte)(a.Red + (b.Red - a.Red) * t + .5f), (byte)(a.Green + (b.Green - a.Green) * t + .5f),
            (byte)(a.Blue + (b.Blue - a.Blue) * t + .5f), (byte)(a.Alpha + (b.Alpha - a.Alpha) * t + .5f));
    }
}
