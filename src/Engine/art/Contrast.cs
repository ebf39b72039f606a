using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>How well one color stands out from another, from 1 to 21: 3 is legible, 4.5 easy to read.</summary>
public static class Contrast
{
    public const double Legible = 3, Readable = 4.5;

    private static readonly double[] linear = [.. Enumerable.Range(0, 256).Select(static part => part <= 10 ? part / 255.0 / 12.92 : Math.Pow((part / 255.0 + 0.055) / 1.055, 2.4))];

    public static double Of(SKColor a, SKColor b)
    {
        var (light, dark) = (Luminance(a), Luminance(b));
        return (Math.Max(light, dark) + 0.05) / (Math.Min(light, dark) + 0.05);
    }

    public static double Luminance(SKColor color) => 0.2126 * linear[color.Red] + 0.7152 * linear[color.Green] + 0.0722 * linear[color.Blue];
}
