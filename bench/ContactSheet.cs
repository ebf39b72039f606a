/*
 * Combines pictures into one image, either as a plain column (Stack) or as a grid with names
 * (Draw). Draw doesn't scale anything, so its pictures should have gone through Reduce first. Both
 * methods dispose the pictures that they are given, need at least one, and leave the returned
 * image to the caller.
 */
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>Puts many pictures on one sheet, in rows, with each picture's name below it.</summary>
static class ContactSheet
{
    private const int LeastColumns = 3, Width = 640, Gap = 12, Label = 28;

    /// <summary>Scales a picture down to the size that it has on the sheet.</summary>
    public static SKImage Reduce(SKImage picture)
    {
        // Keeps the proportions: 1920 x 1080 becomes 640 x 360.
        var info = new SKImageInfo(Width, Width * picture.Height / picture.Width);
        using var surface = SKSurface.Create(info);
        surface.Canvas.DrawImage(picture, new SKRect(0, 0, info.Width, info.Height), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return surface.Snapshot();
    }

    /// <summary>Puts pictures of the same width below each other.</summary>
    public static SKImage Stack(IReadOnlyList<SKImage> pictures)
    {
        // There is a gap between pictures but none after the last, so two of height 300 need 612.
        using var surface = SKSurface.Create(new SKImageInfo(pictures[0].Width, pictures.Sum(static picture => picture.Height + Gap) - Gap));
        surface.Canvas.Clear(SKColors.Black);
        var y = 0;
        foreach (var picture in pictures)
        {
            surface.Canvas.DrawImage(picture, 0, y, SKSamplingOptions.Default);
            y += picture.Height + Gap;
            picture.Dispose();
        }
        return surface.Snapshot();
    }

    public static SKImage Draw(IReadOnlyList<(string Name, SKImage Picture)> pictures)
    {
        // Roughly a square, but with no empty columns: 10 pictures get 4 columns, and 2 pictures
        // get 2.
        var columns = Math.Min(Math.Max(LeastColumns, (int)Math.Ceiling(Math.Sqrt(pictures.Count))), pictures.Count);
        // Rounds the rows up, so 10 pictures in 4 columns take 3 rows. The first picture sets the
        // height of each row, so the others must not be taller.
        var (rows, height) = ((pictures.Count + columns - 1) / columns, pictures[0].Picture.Height + Label);
        using var surface = SKSurface.Create(new SKImageInfo(columns * (Width + Gap) + Gap, rows * (height + Gap) + Gap));
        using var font = new SKFont(Fonts.Of(FontRole.Regular), 18);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
        surface.Canvas.Clear(SKColors.Black);
        foreach (var (at, (name, picture)) in pictures.Index())
        {
            var (x, y) = (Gap + at % columns * (Width + Gap), Gap + at / columns * (height + Gap));
            using (picture) surface.Canvas.DrawImage(picture, x, y, SKSamplingOptions.Default);
            surface.Canvas.DrawText(name, x, y + height - 8, SKTextAlign.Left, font, paint);
        }
        return surface.Snapshot();
    }
}
