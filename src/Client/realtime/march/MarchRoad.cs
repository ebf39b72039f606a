using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>The road of a band, as long as somebody marches on it: drawn over land, dotted over sea.</summary>
public sealed class MarchRoad : Graphic
{
    /// <summary>It ends before the places that it joins.</summary>
    internal const float End = 46;

    /// <summary>Between two looks at the land, and between two dots.</summary>
    private const float Step = 15;

    private static readonly SKPaint
        rim = new() { IsAntialias = true, Color = new SKColor(0x7A, 0x5C, 0x38) },
        ground = new() { IsAntialias = true, Color = new SKColor(0xF3, 0xDF, 0xB4) },
        foam = new() { IsAntialias = true, Color = SKColors.White.WithAlpha(215), StrokeWidth = 5.5f, StrokeCap = SKStrokeCap.Round };

    private SKPath edges, middle;
    private SKPoint[] dots;
    private Matrix4x4 laid;

    private RTSMarchContainer band => field ??= Get<RTSMarchContainer>();

    public MarchRoad() => BlocksPointer = false;

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        if (Object.Children.Count == 0) return;
        if (laid != Object.World && !Lay(size)) return;
        canvas.DrawPath(edges, rim);
        canvas.DrawPath(middle, ground);
        canvas.DrawPoints(SKPointMode.Points, dots, foam);
    }

    public override void OnDestroyed() => Forget();

    private void Forget()
    {
        edges?.Dispose();
        middle?.Dispose();
        edges = middle = null;
    }

    /// <summary>False until the land is known. Where nothing waits for better pictures, as in tests, that is at once.</summary>
    private bool Lay(Vector2 size)
    {
        if (!Shores.AreKnown)
        {
            if (Stage.Sprites.Improved is not null) return false;
            Shores.Wait();
        }
        Forget();
        laid = Object.World;
        var sea = new List<SKPoint>();
        using var line = new SKPathBuilder();
        var (half, wasLand) = (size.X / 2 - End, false);
        var steps = Math.Max(1, (int)MathF.Round(2 * half / Step));
        for (var at = 0; at <= steps; at++)
        {
            var x = half * (2f * at / steps - 1);
            var y = band.RoadAt(x);
            var place = Vector3.Transform(new Vector3(x, y, 0), laid);
            var point = new SKPoint(x + size.X / 2, size.Y / 2 - y);
            var isLand = Shores.IsLand(new Vector2(place.X, place.Y));
            if (!isLand) sea.Add(point);
            else if (wasLand) line.LineTo(point);
            else line.MoveTo(point);
            wasLand = isLand;
        }
        dots = [.. sea];
        using var path = line.Detach();
        (edges, middle) = (Widened(path, 9), Widened(path, 6));
        return true;
    }

    /// <summary>Its outline is worked out once: filling that costs less in each frame than drawing a wide line.</summary>
    private static SKPath Widened(SKPath line, float width)
    {
        using var pen = new SKPaint { Style = SKPaintStyle.Stroke, StrokeWidth = width, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };
        return pen.GetFillPath(line) ?? new SKPath();
    }
}
