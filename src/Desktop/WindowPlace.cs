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
    /// The box of a window that has come to another display, whose scale is so many times that of the old one. The window looks as large as before if it
    /// fits, and stays as close as possible to where it was.
    /// </summary>
    public static SKRectI Move(SKRectI box, IEnumerable<SKRectI> displays, float scale)
    {
        var display = displays.MaxBy(display => SKRectI.Intersect(box, display) is var seen ? (long)seen.Width * seen.Height : 0);
        var fit = Math.Min(scale, 0.9f * Math.Min(display.Width / (float)box.Width, display.Height / (float)box.Height));
        var (width, height) = ((int)(box.Width * fit), (int)(box.Height * fit));
        // This leaves room for the window's frame.
        display.Inflate(-display.Width / 20, -display.Height / 20);
        var left = Math.Max(display.Left, Math.Min(box.MidX - width / 2, display.Right - width));
        var top = Math.Max(display.Top, Math.Min(box.Top, display.Bottom - height));
        return SKRectI.Create(left, top, width, height);
    }

    /// <summary>
    /// The place that a text describes. Null if the text describes none, or if the player couldn't reach the window on these displays. A
    /// window that is too large for the displays gets the same place and size as at the first start.
    /// </summary>
    public static WindowPlace? Parse(string text, IReadOnlyList<SKRectI> displays, float scale)
    {
        var parts = text.Split(' ');
        var numbers = new int[6];
        if (parts.Length != numbers.Length) return null;
        for (var i = 0; i < numbers.Length; i++)
            if (!int.TryParse(parts[i], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out numbers[i]) || Math.Abs((long)numbers[i]) > 100_000) return null;
        var box = SKRectI.Create(numbers[0], numbers[1], numbers[2], numbers[3]);
        var all = displays.Aggregate(SKRectI.Empty, SKRectI.Union);
        foreach (var display in displays)
        {
            var seen = SKRectI.Intersect(box, display);
            // Enough of the window's upper edge must be visible to drag the window by it.
            if (seen.Width < 100 || seen.Height < 100 || box.Top < display.Top) continue;
            var place = new WindowPlace(box, numbers[4] == 1, numbers[5] == 1);
            if (box.Width <= all.Width && box.Height <= all.Height) return place;
            var first = First(display, scale);
            return place with { Box = first.Box, Maximized = place.Maximized || first.Maximized };
        }
        return null;
    }

    /// <summary>The scale, or less if the display is too small for it.</summary>
    private static float Fit(SKRectI display, float scale) =>
        Math.Min(scale, 0.9f * Math.Min(display.Width / (float)FirstWidth, display.Height / (float)FirstHeight));

    public override string ToString() =>
        string.Create(CultureInfo.InvariantCulture, $"{Box.Left} {Box.Top} {Box.Width} {Box.Height} {(Maximized ? 1 : 0)} {(FullScreen ? 1 : 0)}");
}
