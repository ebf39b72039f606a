/*
 * Records where the object has been and draws lines between those places. Each displayed frame
 * drops the points that have outlived Lifetime, then adds the present place if the object has
 * moved far enough. The points form a ring in order of time, in which first is the index of the
 * oldest and count says how many are valid. They are kept in scene coordinates and converted only
 * in Draw, so the ribbon stays behind when the object moves.
 */
using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>A ribbon along the path that its object has taken in the last seconds. It gets thinner and fainter toward its end.</summary>
public sealed class Trail : Graphic
{
    private const int Most = 128;

    private readonly (Vector2 Place, double Time)[] points = new (Vector2, double)[Most];
    private readonly SKPaint paint = new() { IsAntialias = true, IsStroke = true, StrokeCap = SKStrokeCap.Round };
    private int first;
    private int count;

    public Trail() => BlocksPointer = false;

    /// <summary>How many seconds it takes a point of the path to fade.</summary>
    public float Lifetime { get; set; } = 1;

    public float Width { get; set; } = 6;

    public void Clear() => count = 0;

    public override void OnEnabled() => Clear();

    public override void OnDisplayFrame(float seconds)
    {
        var now = Stage.Clock.Seconds;
        while (count > 0 && now - points[first].Time > Lifetime)
        {
            first = (first + 1) % Most;
            count--;
            Redraw();
        }
        var place = new Vector2(Object.Position.X, Object.Position.Y);
        // A resting object adds no points, so its ribbon runs out as the old ones expire.
        if (count > 0 && Vector2.DistanceSquared(points[(first + count - 1) % Most].Place, place) < 1) return;
        // In a full ring the new point takes the slot of the oldest, so first must move on before
        // the write.
        if (count == Most)
        {
            first = (first + 1) % Most;
            count--;
        }
        points[(first + count++) % Most] = (place, now);
        Redraw();
    }

    public override void Draw(SKCanvas canvas, Vector2 size)
    {
        if (count < 2 || !Matrix4x4.Invert(Object.World, out var toLocal)) return;
        var now = Stage.Clock.Seconds;
        var from = ToCanvas(points[first].Place);
        for (var i = 1; i < count; i++)
        {
            var (place, time) = points[(first + i) % Most];
            var to = ToCanvas(place);
            // With a Lifetime of 1, a point 0.25 seconds old has 0.75 left, so a Width of 6
            // shrinks to 4.5.
            var left = Math.Clamp(1 - (float)((now - time) / Lifetime), 0, 1);
            paint.StrokeWidth = Width * left;
            paint.ColorF = Color.WithAlpha(Color.Alpha * left);
            canvas.DrawLine(from.X, from.Y, to.X, to.Y, paint);
            from = to;
        }

        Vector2 ToCanvas(Vector2 place)
        {
            var local = Vector3.Transform(new Vector3(place, Object.Position.Z), toLocal);
            // Local y points up from the pivot, but canvas y points down from the top: with a
            // middle pivot and a height of 100, a local y of 10 becomes 40.
            return new Vector2(local.X + Object.Pivot.X * size.X, (1 - Object.Pivot.Y) * size.Y - local.Y);
        }
    }
}
