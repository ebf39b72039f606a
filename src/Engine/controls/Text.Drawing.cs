using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Draws the lines, one color at a time.</summary>
public sealed partial class Text
{
    private const float PaleShare = 0.5f;

    [ThreadStatic] private static SKPaint? paint;

    private SKTextBlob?[] blobs = [];
    private bool drawn;

    /// <summary>The area that the text is drawn on. It is larger than the lines, because some letters, accents and the shadow reach beyond them.</summary>
    public override SKRect Area(Vector2 size)
    {
        var lines = Written;
        if (lines.Width <= 0) return SKRect.Empty;
        var around = shownSize / 2 + Look.Outline + 1;
        lines.Inflate(around, around);
        return lines;
    }

    /// <summary>The colors in which the letters are drawn, except for parts that are pale on purpose.</summary>
    public IEnumerable<SKColor> Inks
    {
        get
        {
            Settle();
            if (!drawn) MakeBlobs();
            return Enumerable.Range(0, blobs.Length).Where(ink => blobs[ink] is not null && !layout.Look(ink).Pale).Select(ColorOf);
        }
    }

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        Settle();
        if (!drawn) MakeBlobs();
        paint ??= new SKPaint { IsAntialias = true };
        var origin = Origin;
        if (Look.Shadow.Alpha > 0)
        {
            paint.Color = Faded(Look.Shadow);
            (paint.Style, paint.StrokeWidth) = (Look.Outline > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill, 2 * Look.Outline);
            foreach (var blob in blobs)
                if (blob is not null) canvas.DrawText(blob, origin.X, origin.Y + 1, paint);
            paint.Style = SKPaintStyle.Fill;
        }
        for (var ink = 0; ink < blobs.Length; ink++)
        {
            if (blobs[ink] is not { } blob) continue;
            paint.Color = ColorOf(ink);
            canvas.DrawText(blob, origin.X, origin.Y, paint);
        }
    }

    public override void OnDestroyed()
    {
        foreach (var blob in blobs) blob?.Dispose();
        blobs = [];
        drawn = false;
    }

    private void MakeBlobs()
    {
        foreach (var blob in blobs) blob?.Dispose();
        if (blobs.Length != layout.InkCount) blobs = new SKTextBlob?[layout.InkCount];
        for (var ink = 0; ink < blobs.Length; ink++) blobs[ink] = layout.Blob(ink, shownSize, shownSize * lineSpacing, AlignX);
        drawn = true;
    }

    private SKColor ColorOf(int ink)
    {
        var look = layout.Look(ink);
        var color = look.Color is { } tag ? Faded(OnGround(Stage.Theme.CodeColors.Tagged(tag))) : Stage.Theme.CodeColors.Text(Color, Look.Color);
        return look.Pale ? color.WithAlpha((byte)(color.Alpha * PaleShare)) : color;
    }

    private SKColor Faded(SKColor color) => color.WithAlpha((byte)(color.Alpha * Math.Clamp(Alpha, 0, 1)));

    /// <summary>
    /// Adapts the color of a color tag to the background. Such tags have dark colors, made for parchment. Light text is on a dark
    /// background, so the colors of its tags are brightened.
    /// </summary>
    private SKColor OnGround(SKColor tag)
    {
        if (Brightness(Look.Color) < 150 || Brightness(tag) > 110) return tag;
        var strongest = Math.Max((byte)1, Math.Max(tag.Red, Math.Max(tag.Green, tag.Blue)));
        return new SKColor(Raise(tag.Red), Raise(tag.Green), Raise(tag.Blue), tag.Alpha);

        byte Raise(byte part) => (byte)(100 + part * 125 / strongest);
    }

    private static int Brightness(SKColor color) => (color.Red * 3 + color.Green * 6 + color.Blue) / 10;
}
