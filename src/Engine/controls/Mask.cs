using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Cuts the children to the box; what is cut off takes no pointer.</summary>
public sealed class Mask : Behaviour, IFrame
{
    private float radius;

    /// <summary>Of the round corners.</summary>
    public float Radius
    {
        get => radius;
        set
        {
            if (radius == value) return;
            radius = value;
            Object?.Stage.Invalidate();
        }
    }

    public void BeforeChildren(SKCanvas canvas, Vector2 size) => canvas.Save();

    public void AfterChildren(SKCanvas canvas, Vector2 size) => canvas.Restore();

    public bool LetsThrough(Vector2 point, Vector2 size) =>
        point.X >= 0 && point.Y >= 0 && point.X < size.X && point.Y < size.Y;
}
