using System.Globalization;
using SkiaSharp;

namespace Quorvel.Desktop;

/// <summary>The window's place in the system's window units, and whether the window is maximized or in full screen.</summary>
public readonly record struct WindowPlace(SKRectI Box, bool Maximized = false, bool FullScreen = false)
{
    private const int FirstWidth = 1280;
    private const int FirstHeight = 854;
    private const int SmallestWidth = 720;
    private const int SmallestHeight = 480;

    /// <summary>The size below which the window can't be made smaller. On small displays, it is about half their width and height.</summary>
    public static SKSizeI Smallest(IEnumerable<SKRectI> displays, float scale)
    {
        var fit = displays.Aggregate(scale, static (least, display) => Fit(display, least));
        return new((int)(SmallestWidth * fit), (int)(SmallestHeight * fit));
    }

    /// <summary>
    /// The place at the first start: in the middle of the display, with some of the display left visible around the window. If that would make
    /// the window too small to read, it is maximized.
    /// </summary>
    public static WindowPlace First(SKRectI display, float scale)
    {
        var fit = Fit(display, scale);
        var size = new SKSizeI((int)(FirstWidth * fit), (int)(FirstHeight * fit));
        return new(SKRectI.Create(display.MidX - size.Width / 2, display.MidY - size.Height / 2, size.Width, size.Height), Maximized: size.Width < SmallestWidth * scale);
    }

    /// <summary>
    /// The same place, if the player could reach the window there and it isn't too large for the displays. Otherwise, the window gets the same place and size as at
    /// the first start.
    /// </summary>
    public WindowPlace On(IReadOnlyList<SKRectI> displays, float scale)
    {
        var (box, all) = (Box, displays.Aggregate(SKRectI.Union));
        // Enough of the window's upper edge must be visible to drag the window by it.
        var isInReach = displays.Any(display => SKRectI.Intersect(box, display) is { Width: >= 100, Height: >= 100 } && box.Top >= display.Top);
        if (isInReach && box.Width <= all.Width && box.Height <= all.Height) return this;
        var first = First(displays[0], scale);
        return this with { Box = first.Box, Maximized = Maximized || first.Maximized };
    }

    /// <summary>The place that <see cref="ToString"/> describes, or an empty one if the text describes none.</summary>
    public static WindowPlace Parse(string text)
    {
        var parts = text.Split(' ');
        var numbers = new int[6];
        if (parts.Length != numbers.Length) return default;
        for (var i = 0; i < numbers.Length; i++)
            if (!int.TryParse(parts[i], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out numbers[i]) || Math.Abs((long)numbers[i]) > 100_000) return default;
        return new(SKRectI.Create(numbers[0], numbers[1], numbers[2], numbers[3]), numbers[4] == 1, numbers[5] == 1);
    }

    /// <summary>The scale, or less if the display is too small for it.</summary>
    private static float Fit(SKRectI display, float scale) =>
        Math.Min(scale, 0.9f * Math.Min(display.Width / (float)FirstWidth, display.Height / (float)FirstHeight));

    public override string ToString() =>
        string.Create(CultureInfo.InvariantCulture, $"{Box.Left} {Box.Top} {Box.Width} {Box.Height} {(Maximized ? 1 : 0)} {(FullScreen ? 1 : 0)}");
}
