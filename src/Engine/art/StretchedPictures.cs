using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// Keeps stretched copies of sliced sprites in the sizes that are drawn again and again. Without a graphics card, drawing such a copy is ten
/// times as fast as stretching the sprite's nine parts again.
/// </summary>
internal sealed class StretchedPictures
{
    /// <summary>Scales that differ by less than this are treated as equal.</summary>
    private const float Fine = 0.0002f;

    /// <summary>
    /// How many sizes are remembered at most. Without a limit, there would be more and more: a window that unfolds has a new size in each frame.
    /// </summary>
    private const int SizesKnown = 2000;

    private readonly Dictionary<(SKImage From, int Scale, SKSizeI Size), Entry> entries = [];
    private long uses;

    private sealed class Entry(long bytes)
    {
        public long Bytes => bytes;
        public SKImage? Image { get; set; }
        public long LastUse { get; set; }
    }

    public long Bytes { get; private set; }

    /// <summary>Draws a sliced sprite at the canvas's origin.</summary>
    /// <param name="center">The part of the source that is stretched.</param>
    /// <param name="scale">How many pixels are drawn for each pixel of the source, in each direction.</param>
    /// <param name="limit">How many bytes all stretched copies together may use.</param>
    public void Draw(SKCanvas canvas, SKImage from, SKRectI center, float scale, SKSizeI size, SKPaint paint, long limit)
    {
        // With a graphics card, stretching is as fast as copying, so nothing is kept.
        if (canvas.Context is null && Find(from, center, scale, size, limit) is { } picture) canvas.DrawImage(picture, 0, 0, SKSamplingOptions.Default, paint);
        else Stretch(canvas, from, center, scale, size, paint);
    }

    /// <summary>Call this before a source is freed.</summary>
    public void Forget(SKImage from)
    {
        foreach (var (key, entry) in entries)
            if (key.From == from) Drop(key, entry);
    }

    /// <summary>
    /// The copy for a size. Null when a size is drawn for the first time, since a size that changes with every frame isn't worth a copy. Also
    /// null if the copy would use more than the limit.
    /// </summary>
    private SKImage? Find(SKImage from, SKRectI center, float scale, SKSizeI size, long limit)
    {
        var wanted = (from, (int)MathF.Round(scale / Fine), size);
        if (!entries.TryGetValue(wanted, out var entry))
        {
            var bytes = (long)size.Width * size.Height * 4;
            if (bytes <= 0 || bytes > limit) return null;
            if (entries.Count == SizesKnown) DropAll(static entry => entry.Image is null);
            entries.Add(wanted, new Entry(bytes));
            return null;
        }
        entry.LastUse = ++uses;
        if (entry.Image is not null) return entry.Image;
        while (Bytes > 0 && Bytes + entry.Bytes > limit)
        {
            var (key, oldest) = entries.Where(static known => known.Value.Image is not null).MinBy(static known => known.Value.LastUse);
            Drop(key, oldest);
        }
        Bytes += entry.Bytes;
        return entry.Image = Make(from, center, scale, size);
    }

    private void DropAll(Predicate<Entry> which)
    {
        foreach (var (key, entry) in entries)
            if (which(entry)) Drop(key, entry);
    }

    private void Drop((SKImage, int, SKSizeI) key, Entry entry)
    {
        entries.Remove(key);
        if (entry.Image is null) return;
        entry.Image.Dispose();
        Bytes -= entry.Bytes;
    }

    private static SKImage Make(SKImage from, SKRectI center, float scale, SKSizeI size)
    {
        using var picture = new SKBitmap(new SKImageInfo(size.Width, size.Height), SKBitmapAllocFlags.ZeroPixels);
        using (var canvas = new SKCanvas(picture)) Stretch(canvas, from, center, scale, size, null);
        // An image shares the memory of its bitmap only if the bitmap is immutable.
        picture.SetImmutable();
        return SKImage.FromBitmap(picture);
    }

    private static void Stretch(SKCanvas canvas, SKImage from, SKRectI center, float scale, SKSizeI size, SKPaint? paint)
    {
        canvas.Scale(scale);
        canvas.DrawImageNinePatch(from, center, new SKRect(0, 0, size.Width / scale, size.Height / scale), SKFilterMode.Linear, paint);
    }
}
