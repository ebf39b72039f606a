/*
 * Cuts drawing and pointer hits to one box, with round corners if a radius is set. BeforeChildren
 * saves the canvas and clips it, and AfterChildren undoes both, so the calls must come in pairs.
 */
using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Clips the children to the box. The parts that are cut off can't be pressed.</summary>
public sealed class Mask : Behaviour, IFrame
{
    private readonly SKRoundRect shape = new();
    private float radius;

    /// <summary>The radius of the round corners.</summary>
    public float Radius
    {
        get => radius;
        set
        {
            if (radius == value) return;
            radius = value;
            Object?.Redraw();
        }
    }

    public void BeforeChildren(SKCanvas canvas, Vector2 size)
    {
        canvas.Save();
        var box = SKRect.Create(size.X, size.Y);
        if (radius <= 0)
        {
            canvas.ClipRect(box);
            return;
        }
        shape.SetRect(box, radius, radius);
        canvas.ClipRoundRect(shape, antialias: true);
    }

    public void AfterChildren(SKCanvas canvas, Vector2 size) => canvas.Restore();

    public bool LetsThrough(Vector2 point, Vector2 size)
    {
        if (point.X < 0 || point.Y < 0 || point.X >= size.X || point.Y >= size.Y) return false;
        // Capped at half the shorter side, so that the clamp's lower bound can't exceed its upper
        // one.
        var round = Math.Min(radius, Math.Min(size.X, size.Y) / 2);
        // Only points in the corners can end up farther than the radius from this inner box. With
        // radius 10 in a 100 by 100 box, (1, 1) clamps to (10, 10), and 162 > 100 refuses it.
        var inner = Vector2.Clamp(point, new Vector2(round), size - new Vector2(round));
        return Vector2.DistanceSquared(point, inner) <= round * round;
    }
}
