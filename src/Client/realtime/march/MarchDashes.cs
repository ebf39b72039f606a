using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>Dashes in an army's colour, on the part of the road that it has behind it.</summary>
public sealed class MarchDashes : Graphic
{
    /// <summary>From one dash to the next, and how much of that is filled.</summary>
    private const float Period = 30, Filled = 0.68f;

    /// <summary>Sets them off from land and sea.</summary>
    private static readonly SKPaint rim = new() { IsAntialias = true, StrokeWidth = 10, Color = new SKColor(0xFF, 0xFB, 0xEE, 0xC0) };

    private readonly SKPaint paint = new() { IsAntialias = true, StrokeWidth = 6 };

    /// <summary>Beginnings and ends in turns; those that aren't seen have no length.</summary>
    private SKPoint[] ends = [];

    private RTSMarchContainer band => field ??= Object.GetInParents<RTSMarchContainer>();

    public MarchDashes() => BlocksPointer = false;

    /// <summary>Where the army is, seen from the middle of the road.</summary>
    public float Head { get; set; }

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        var count = Math.Max(1, (int)MathF.Round(size.X / Period));
        if (ends.Length != 2 * count) ends = new SKPoint[2 * count];
        var (left, period) = (Object.LocalPosition.X - size.X / 2, size.X / count);
        for (var at = 0; at < count; at++)
        {
            ends[2 * at] = PointAt(left + at * period, left, size);
            ends[2 * at + 1] = PointAt(left + (at + Filled) * period, left, size);
        }
        paint.Color = Stage.Theme.CodeColors.Image(Color);
        canvas.DrawPoints(SKPointMode.Lines, ends, rim);
        canvas.DrawPoints(SKPointMode.Lines, ends, paint);
    }

    public override void OnDestroyed() => paint.Dispose();

    private SKPoint PointAt(float x, float left, Vector2 size)
    {
        x = Math.Min(Math.Max(x, MarchRoad.End - size.X / 2), Head);
        return new SKPoint(x - left, size.Y / 2 - (band?.RoadAt(x) ?? 0));
    }
}
