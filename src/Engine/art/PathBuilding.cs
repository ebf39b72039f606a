using SkiaSharp;

namespace Quorvel.Engine;

static class PathBuilding
{
    /// <summary>Draws an outline and empties its builder.</summary>
    public static void DrawPath(this SKCanvas canvas, SKPathBuilder outline, SKPaint paint)
    {
        using var path = outline.Detach();
        canvas.DrawPath(path, paint);
    }
}
