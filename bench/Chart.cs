/*
 * Draws a line chart into an image in memory. Draw first derives the scale from the highest value
 * of all curves, because Y, which turns values into pixels, depends on it. The grid and labels
 * come next, then the curves on top of them. The caller owns the returned image.
 */
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>A chart with a few curves over the same days. Each curve has its own color, and its name stands next to the chart in that color.</summary>
static class Chart
{
    /// <summary>
    /// In pixels. The margins leave 880 x 240 for the curves; the right one is wide because it
    /// holds their names.
    /// </summary>
    private const int Width = 1180, Height = 300, Left = 70, Right = 230, Above = 34, Below = 26;

    private static readonly SKColor[] colours =
        [new(0xFFE6B450), new(0xFF6CB4EE), new(0xFF8CD67E), new(0xFFEE7C6C), new(0xFFC39BEE), new(0xFF5FD4C4), new(0xFFF2A0C8), new(0xFFB8B8B8), new(0xFFD0E060), new(0xFF7F8CFF)];

    public static SKImage Draw(string title, double days, IReadOnlyList<(string Name, IReadOnlyList<(double Day, double Value)> Points)> curves)
    {
        using var surface = SKSurface.Create(new SKImageInfo(Width, Height));
        using var heading = new SKFont(Fonts.Of(FontRole.Regular), 18);
        using var small = new SKFont(Fonts.Of(FontRole.Regular), 13);
        using var paint = new SKPaint { IsAntialias = true, StrokeWidth = 1 };
        var canvas = surface.Canvas;
        canvas.Clear(new SKColor(0xFF16202C));
        Write(title, Left, 23, heading, SKColors.White);

        // Without any points the maximum is 0, for which Step still returns 0.1, so Y never
        // divides by zero.
        var step = Step(curves.SelectMany(static curve => curve.Points).Select(static point => point.Value).DefaultIfEmpty().Max());
        var highest = step * 4;
        for (var line = 0; line <= 4; line++)
        {
            // Write leaves its text color in the shared paint, so the grid's color is set again
            // for each line.
            paint.Color = new SKColor(0x40FFFFFF);
            canvas.DrawLine(Left, Y(line * step), Width - Right, Y(line * step), paint);
            Write($"{line * step:#,0.#}", Left - 8, Y(line * step) + 4, small, SKColors.LightGray, SKTextAlign.Right);
        }
        for (var day = 0; day <= days; day += days > 15 ? 5 : 1) Write($"{day}", X(day), Height - 8, small, SKColors.LightGray, SKTextAlign.Center);

        foreach (var (at, (name, points)) in curves.Index())
        {
            var colour = colours[at % colours.Length];
            using var way = new SKPathBuilder();
            foreach (var (number, (day, value)) in points.Index())
                if (number == 0) way.MoveTo(X(day), Y(value));
                else way.LineTo(X(day), Y(value));
            using var path = way.Detach();
            // The curve has its own paint, because a stroke style in the shared one would turn the
            // text into outlines.
            using var stroke = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 2, Color = colour };
            canvas.DrawPath(path, stroke);
            Write(name, Width - Right + 14, Above + 14 + 20 * at, small, colour);
        }
        return surface.Snapshot();

        // Day 0 is at 70 and the last day at 950; days must be greater than 0.
        float X(double day) => (float)(Left + day / days * (Width - Left - Right));
        float Y(double value) => (float)(Height - Below - value / highest * (Height - Above - Below));

        void Write(string text, float x, float y, SKFont font, SKColor colour, SKTextAlign align = SKTextAlign.Left)
        {
            paint.Color = colour;
            canvas.DrawText(text, x, y, align, font, paint);
        }
    }

    /// <summary>The step from one line of the scale to the next: the smallest round number that reaches the highest value in four steps.</summary>
    private static double Step(double highest)
    {
        // The power of ten at or below a quarter of the highest value. For 930 that is 100, and
        // the factors 1 and 2 reach only 400 and 800, so 2.5 gives a step of 250 and a scale up to
        // 1,000.
        var power = Math.Pow(10, Math.Floor(Math.Log10(Math.Max(highest, 1) / 4)));
        return power * new[] { 1, 2, 2.5, 5, 10 }.First(factor => 4 * factor * power >= highest);
    }
}
