using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>Many pictures on one, in rows, each above its name.</summary>
sealed class ContactSheet : IDisposable
{
    private const int LeastColumns = 3, Width = 640, Gap = 12, Label = 28;

    private readonly List<(string Name, SKImage Picture)> pictures = [];

    public void Add(string name, SKImage picture)
    {
        var info = new SKImageInfo(Width, Width * picture.Height / picture.Width);
        using var surface = SKSurface.Create(info);
        surface.Canvas.DrawImage(picture, new SKRect(0, 0, info.Width, info.Height), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        pictures.Add((name, surface.Snapshot()));
    }

    public SKImage Draw()
    {
        var (columns, height) = (Math.Min(Math.Max(LeastColumns, (int)Math.Ceiling(Math.Sqrt(pictures.Count))), pictures.Count), pictures[0].Picture.Height + Label);
        var rows = (pictures.Count + columns - 1) / columns;
        using var surface = SKSurface.Create(new SKImageInfo(columns * (Width + Gap) + Gap, rows * (height + Gap) + Gap));
        using var font = new SKFont(Fonts.Of(FontRole.Regular), 18);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White };
        surface.Canvas.Clear(SKColors.Black);
        foreach (var (at, (name, picture)) in pictures.Index())
        {
            var (x, y) = (Gap + at % columns * (Width + Gap), Gap + at / columns * (height + Gap));
            surface.Canvas.DrawImage(picture, x, y, SKSamplingOptions.Default);
            surface.Canvas.DrawText(name, x, y + height - 8, SKTextAlign.Left, font, paint);
        }
        return surface.Snapshot();
    }

    public void Dispose() => pictures.ForEach(item => item.Picture.Dispose());
}
