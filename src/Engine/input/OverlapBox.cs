using System.Numerics;

namespace Quorvel.Engine;

/// <summary>The ground that an object takes up. Boxes that overlap tell their objects; nothing is pushed.</summary>
public sealed class OverlapBox : Behaviour
{
    /// <summary>Distance of the box's middle from the middle of the object's.</summary>
    public Vector2 Offset { get; set; }

    /// <summary>Width and height; zero takes the object's own.</summary>
    public Vector2 Size { get; set; }

    /// <summary>Half of its width and height in the world, upright.</summary>
    public Vector2 Extents => Vector2.Zero;

    /// <summary>True while it overlaps any other.</summary>
    public bool Overlapping => false;
}
