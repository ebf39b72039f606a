using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>The road between two places, drawn while somebody marches on it: a line over land, dots over the sea.</summary>
public sealed class MarchRoad : Graphic
{
    /// <summary>The gap between each end of the road and the place there.</summary>
    internal const float End = 46;

    /// <summary>
    /// The distance between the points at which the road is checked for land or sea. Over the sea, each of these points gets a dot.
    /// </summary>
    private const float Step = 28;

    private const float Width = 6;

    private static readonly SKColor foam = SKColors.White.WithAlpha(170);

    /// <summary>Only the thin rims are drawn with smooth edges. Smoothing the whole road would take much longer, and look the same.</summary>
    private static readonly SKPaint
        ground = new() { Color = new SKColor(0xF3, 0xDE, 0xB0), Style = SKPaintStyle.Stroke, StrokeWidth = Width, StrokeJoin = SKStrokeJoin.Bevel },
        rim = new() { IsAntialias = true, Color = new SKColor(0x7A, 0x5C, 0x38), Style = SKPaintStyle.Stroke };

    private SKPath land, rims;
    private SKPoint[] sea;
    private Matrix4x4 laid;

    private RTSMarchContainer band => field ??= Get<RTSMarchContainer>();

    public MarchRoad() => BlocksPointer = false;

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        if (Object.Children.Count == 0) return;
        if (laid != Object.World && !Lay(size)) return;
        canvas.DrawPath(land, ground);
        if (!Beads.AreFar(canvas.TotalMatrix, Stage.View.Scale)) canvas.DrawPath(rims, rim);
        var beads = new Beads(canvas, foam, 2.2f, Stage.View.Scale);
        for (var at = 0; at < sea.Length; at += beads.Every) beads.Draw(sea[at].X, sea[at].Y);
    }

    public override void OnDestroyed()
    {
        land?.Dispose();
        rims?.Dispose();
        land = rims = null;
    }

    /// <summary>
    /// Calculates the road's lines and dots. In a window, this returns false until the map's coasts are known. Without a window, as in tests, it
    /// waits for them.
    /// </summary>
    private bool Lay(Vector2 size)
    {
        if (!Shores.AreKnown)
        {
            if (Stage.Sprites.Improved is not null) return false;
            Shores.Wait();
        }
        OnDestroyed();
        laid = Object.World;
        var (dots, run) = (new List<SKPoint>(), new List<SKPoint>());
        using var middle = new SKPathBuilder();
        using var sides = new SKPathBuilder();
        var half = size.X / 2 - End;
        var steps = Math.Max(1, (int)MathF.Round(2 * half / Step));
        for (var at = 0; at <= steps; at++)
        {
            var x = half * (2f * at / steps - 1);
            var y = band.RoadAt(x);
            var place = Vector3.Transform(new Vector3(x, y, 0), laid);
            var isLand = Shores.IsLand(new Vector2(place.X, place.Y));
            (isLand ? run : dots).Add(new SKPoint(x + size.X / 2, size.Y / 2 - y));
            if (isLand && at < steps) continue;
            AddLine(middle, run, 0);
            AddLine(sides, run, Width / 2);
            AddLine(sides, run, -Width / 2);
            run.Clear();
        }
        (land, rims, sea) = (middle.Detach(), sides.Detach(), [.. dots]);
        return true;
    }

    /// <summary>Adds a line along some points. The road bends so little that every third point is enough.</summary>
    private static void AddLine(SKPathBuilder path, List<SKPoint> run, float aside)
    {
        if (run.Count < 2) return;
        path.MoveTo(run[0].X, run[0].Y + aside);
        for (var at = 3; at < run.Count - 1; at += 3) path.LineTo(run[at].X, run[at].Y + aside);
        path.LineTo(run[^1].X, run[^1].Y + aside);
    }
}
