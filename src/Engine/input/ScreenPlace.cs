using System.Numerics;

namespace Quorvel.Engine;

/// <summary>Converts places in an object's box to screen points and back.</summary>
public sealed partial class SceneObject
{
    /// <summary>The screen point of a place in the box: 0, 0 is the lower left corner, and 1, 1 the upper right one.</summary>
    public Vector2 ScreenPoint(float x = 0.5f, float y = 0.5f) =>
        Vector2.Transform(new Vector2((x - Pivot.X) * Width, (y - Pivot.Y) * Height), ToScreen());

    /// <summary>
    /// The place in the box that is at a screen point, in the coordinates of <see cref="Graphic.Draw"/>: 0, 0 is the upper left corner, and y
    /// grows downward.
    /// </summary>
    public Vector2 FromScreen(Vector2 screenPoint)
    {
        if (!Matrix3x2.Invert(ToScreen(), out var inverse)) return new Vector2(-1);
        var local = Vector2.Transform(screenPoint, inverse);
        return new Vector2(local.X + Pivot.X * Width, (1 - Pivot.Y) * Height - local.Y);
    }

    /// <summary>True when the screen point lies in the box, even if other objects cover it.</summary>
    public bool Covers(Vector2 screenPoint)
    {
        var place = FromScreen(screenPoint);
        return place.X >= 0 && place.Y >= 0 && place.X < Width && place.Y < Height;
    }

    private Matrix3x2 ToScreen()
    {
        ref readonly var place = ref World;
        var flat = new Matrix3x2(place.M11, place.M12, place.M21, place.M22, place.M41, place.M42);
        return GetInParents<Layer>() is { } layer ? flat * layer.WorldToScreen() : flat;
    }
}
