using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>A line of text for pictures that are made in advance. Any thread may measure and draw it.</summary>
public sealed class Lettering : IDisposable
{
    private readonly TextLayout layout = new();
    private readonly TextLook look;
    private readonly SKPaint paint = new() { IsAntialias = true };
    private SKTextBlob? blob;

    public Lettering(string text, TextLook look)
    {
        this.look = look;
        layout.Read(text, look.Font, tags: false);
        layout.Break(float.PositiveInfinity);
    }

    public float Width => layout.Width * look.Size;

    /// <summary>Draws the text centered on x, with the middle of its capital letters at y.</summary>
    public void Draw(SKCanvas canvas, float x, float y)
    {
        blob ??= layout.Blob(0, look.Size, look.Size, 0.5f);
        if (blob is null) return;
        y -= look.Size / 2;
        if (look.Shadow.Alpha > 0)
        {
            (paint.Color, paint.Style, paint.StrokeWidth) = (look.Shadow, look.Outline > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill, 2 * look.Outline);
            canvas.DrawText(blob, x, y + (look.Outline > 0 ? 0.5f : 1), paint);
        }
        (paint.Color, paint.Style) = (look.Color, SKPaintStyle.Fill);
        canvas.DrawText(blob, x, y, paint);
    }

    public void Dispose()
    {
        blob?.Dispose();
        paint.Dispose();
    }
}
