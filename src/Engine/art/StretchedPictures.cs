using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// A sliced sprite as it looks at the sizes that its boxes had last. Copying it costs the processor a tenth of stretching
/// the nine parts anew.
/// </summary>
internal sealed class StretchedPictures
{
    private const int MostSizes = 24;
    private const long MostPixels = 4_000_000;

    private readonly List<Entry> entries = [];

    private sealed record Entry(SKImage From, float Scale, SKSizeI Size)
    {
        public SKImage? Image { get; set; }

        public long Pixels => (long)Size.Width * Size.Height;
    }

    /// <summary>Draws it at the canvas's origin.</summary>
    /// <param name="center">The part of the source that is stretched.</param>
    /// <param name="scale">Pixels for one of the source's.</param>
    public void Draw(SKCanvas canvas, SKImage from, SKRectI center, float scale, SKSizeI size, SKPaint paint)
    {
        // A graphics card stretches as fast as it copies.
        if (canvas.Context is null && Find(from, scale, size) is { } entry)
        {
            entry.Image ??= Make(from, center, scale, size);
            canvas.DrawImage(entry.Image, 0, 0, SKSamplingOptions.Default, paint);
        }
        else Stretch(canvas, from, center, scale, size, paint);
    }

    /// <summary>Null at the first request: a size that changes with every frame isn't worth a picture.</summary>
    private Entry? Find(SKImage from, float scale, SKSizeI size)
    {
        for (var i = 0; i < entries.Count; i++)
        {
            var entry = entries[i];
            if (entry.From != from || MathF.Abs(entry.Scale - scale) > 0.0001f || entry.Size != size) continue;
            // What is in use moves away from the end at which entries are dropped.
            if (i + 1 < entries.Count) (entries[i], entries[i + 1]) = (entries[i + 1], entry);
            return entry;
        }
        Add(new(from, scale, size));
        return null;
    }

    private void Add(Entry entry)
    {
        if (entry.Pixels is <= 0 or > MostPixels) return;
        var pixels = entry.Pixels + entries.Sum(static e => e.Pixels);
        while (entries.Count > 0 && (pixels > MostPixels || entries.Count == MostSizes || entries[0].From != entry.From))
        {
            pixels -= entries[0].Pixels;
            entries[0].Image?.Dispose();
            entries.RemoveAt(0);
        }
        entries.Add(entry);
    }

    private static SKImage Make(SKImage from, SKRectI center, float scale, SKSizeI size)
    {
        using var surface = SKSurface.Create(new SKImageInfo(size.Width, size.Height));
        Stretch(surface.Canvas, from, center, scale, size, null);
        return surface.Snapshot();
    }

    private static void Stretch(SKCanvas canvas, SKImage from, SKRectI center, float scale, SKSizeI size, SKPaint? paint)
    {
        canvas.Scale(scale);
        canvas.DrawImageNinePatch(from, center, new SKRect(0, 0, size.Width / scale, size.Height / scale), SKFilterMode.Linear, paint);
    }
}
