using System.Numerics;

namespace Quorvel.Engine;

/// <summary>The ground that an object occupies. When two boxes overlap, the behaviors of both objects are notified, but nothing is pushed away.</summary>
public sealed class OverlapBox : Behaviour
{
    private Vector2 offset;
    private Vector2 size;

    /// <summary>The distance of the middle of the box from the middle of the object.</summary>
    public Vector2 Offset
    {
        get => offset;
        set
        {
            offset = value;
            Object?.Stage.Change();
        }
    }

    /// <summary>Width and height. Zero stands for the size of the object.</summary>
    public Vector2 Size
    {
        get => size;
        set
        {
            size = value;
            Object?.Stage.Change();
        }
    }

    /// <summary>Half the width and height of the smallest upright box that contains this one, in the world's units.</summary>
    public Vector2 Extents => Measure().Extents;

    /// <summary>How many other boxes this one overlapped in the last fixed step.</summary>
    public int Overlaps { get; internal set; }

    public bool Overlapping => Overlaps > 0;

    /// <summary>The box as it was when it was last compared with the others.</summary>
    internal (Vector2 Middle, Vector2 Extents) Last { get; set; }

    internal bool Moved { get; set; }

    public override void OnEnabled() => Stage.Overlaps.Add(this);

    public override void OnDisabled() => Stage.Overlaps.Remove(this);

    internal (Vector2 Middle, Vector2 Extents) Measure()
    {
        ref readonly var world = ref Object.World;
        var (width, height) = size == Vector2.Zero ? (Object.Width, Object.Height) : (size.X, size.Y);
        var middle = new Vector3((0.5f - Object.Pivot.X) * Object.Width + offset.X, (0.5f - Object.Pivot.Y) * Object.Height + offset.Y, 0);
        middle = Vector3.Transform(middle, world);
        return (new Vector2(middle.X, middle.Y), new Vector2(
            (Math.Abs(world.M11) * width + Math.Abs(world.M21) * height) / 2,
            (Math.Abs(world.M12) * width + Math.Abs(world.M22) * height) / 2));
    }

    /// <summary>True when this box overlaps an upright box with the given middle and extents.</summary>
    public bool Reaches(Vector2 middle, Vector2 extents) => Meet((middle, extents), Measure());

    internal bool Meets(OverlapBox other) => Meet(Last, other.Last);

    /// <summary>True when two boxes overlap. Boxes that only touch don't.</summary>
    internal static bool Meet((Vector2 Middle, Vector2 Extents) a, (Vector2 Middle, Vector2 Extents) b)
    {
        const float Touch = 0.01f;
        var apart = Vector2.Abs(a.Middle - b.Middle);
        var reach = a.Extents + b.Extents;
        return apart.X < reach.X - Touch && apart.Y < reach.Y - Touch;
    }
}
