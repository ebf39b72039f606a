using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>
/// Draws round beads on the roads of the battle map, thousands in each frame. To be fast, it paints a small picture of a bead once and copies it, always
/// aligned with the pixels. Beads outside of the view cost next to nothing, and when the player has zoomed out, only every second bead is drawn.
/// </summary>
internal readonly ref struct Beads
{
    /// <summary>Below this zoom, the beads would touch each other.</summary>
    private const float Far = 0.5f;

    private static readonly SKPaint plain = new();
    private static readonly Dictionary<(SKColor, float), SKImage> pictures = [];
    private static float paintedScale;

    private readonly SKCanvas canvas;
    private readonly SKMatrix toPixels;
    private readonly SKRectI view;
    private readonly SKImage bead;
    private readonly float half;

    /// <param name="canvas">The canvas that a graphic draws on. Its matrix is reset, so that its units are pixels from now on.</param>
    public Beads(SKCanvas canvas, SKColor color, float radius, float scale)
    {
        (this.canvas, toPixels, bead) = (canvas, canvas.TotalMatrix, Of(color, radius, scale));
        canvas.SetMatrix(SKMatrix.Identity);
        view = canvas.DeviceClipBounds;
        half = bead.Width / 2f;
        Every = AreFar(toPixels, scale) ? 2 : 1;
    }

    /// <summary>Whether the player has zoomed out so far that every second bead is enough.</summary>
    public static bool AreFar(in SKMatrix toPixels, float scale) => MathF.Sqrt(toPixels.ScaleX * toPixels.ScaleX + toPixels.SkewY * toPixels.SkewY) < Far * scale;

    /// <summary>The step from one drawn bead to the next: 2 if every second bead is enough, otherwise 1.</summary>
    public int Every { get; }

    public void Draw(float x, float y)
    {
        var left = MathF.Round(toPixels.ScaleX * x + toPixels.SkewX * y + toPixels.TransX - half);
        var top = MathF.Round(toPixels.SkewY * x + toPixels.ScaleY * y + toPixels.TransY - half);
        if (left < view.Right && top < view.Bottom && left + bead.Width > view.Left && top + bead.Height > view.Top) canvas.DrawImage(bead, left, top, SKSamplingOptions.Default, plain);
    }

    private static SKImage Of(SKColor color, float radius, float scale)
    {
        if (paintedScale != scale)
        {
            foreach (var old in pictures.Values) old.Dispose();
            pictures.Clear();
            paintedScale = scale;
        }
        return pictures.TryGetValue((color, radius), out var known) ? known : pictures[(color, radius)] = Paint(color, radius * scale);
    }

    /// <summary>Paints a bead. Opaque beads have a rim that sets them off from land and sea.</summary>
    private static SKImage Paint(SKColor color, float radius)
    {
        var side = (int)MathF.Ceiling(2 * radius);
        using var surface = SKSurface.Create(new SKImageInfo(side, side));
        using var paint = new SKPaint { IsAntialias = true, Color = color.Green > 0xA0 ? new SKColor(0x5A, 0x38, 0x10) : SKColors.White };
        if (color.Alpha == 255) surface.Canvas.DrawCircle(side / 2f, side / 2f, radius, paint);
        paint.Color = color;
        surface.Canvas.DrawCircle(side / 2f, side / 2f, color.Alpha == 255 ? radius * 0.72f : radius, paint);
        return surface.Snapshot();
    }
}
