using System.Numerics;

namespace Quorvel.Engine;

/// <summary>Where an object's box lies on the screen.</summary>
public sealed partial class SceneObject
{
    /// <summary>Screen point of a place in its box: 0, 0 is the lower left corner, 1, 1 the upper right.</summary>
    public Vector2 ScreenPoint(float x = 0.5f, float y = 0.5f) =>
        Vector2.Transform(new Vector2((x - Pivot.X) * Width, (y - Pivot.Y) * Height), ToScreen());

    /// <summary>The place in its box below a screen point, counted as in <see cref="Graphic.Draw"/>: from the upper left corner, y down.</summary>
    public Vector2 FromScreen(Vector2 screenPoint)
    {
        if (!Matrix3x2.Invert(ToScreen(), out var inverse)) return new Vector2(-1);
        var local = Vector2.Transform(screenPoint, inverse);
        return new Vector2(local.X + Pivot.X * Width, (1 - Pivot.Y) * Height - local.Y);
    }

    /// <summary>True when the screen point lies in its box, whatever lies above it.</summary>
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
