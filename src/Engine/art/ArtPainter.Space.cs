using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// Draws solids in an isometric view: x runs to the lower right, y to the lower left, z up. The sun is at the upper right, so right sides
/// are lit, left sides are in the shade, and shadows fall to the left.
/// </summary>
sealed partial class ArtPainter
{
    private static readonly Vector3 Sun = Vector3.Normalize(new(.62f, -.3f, .75f));
    /// <summary>How far a point's shadow moves across the ground for each unit of the point's height.</summary>
    private static readonly Vector2 ShadowFall = new(-.17f, .4f);

    /// <summary>What is inside the recipe's "space" is painted in three passes: the ground, then all shadows on it, then the solids.</summary>
    private enum Pass
    {
        Ground,
        Shadows,
        Solids,
    }

    private Pass pass = Pass.Solids;
    private bool Casting => pass == Pass.Shadows;
    private bool inSpace;

    /// <summary>The point from which "at" is measured: the middle of the ground or, for a solid's children, the middle of its top.</summary>
    private Vector3 origin;
    /// <summary>The size of the parent solid's top. A child has the same size unless its recipe sets a different one.</summary>
    private Vector2 deck;
    /// <summary>The visible sides of the parent solid, on which doors, windows and signs are painted.</summary>
    private List<Surface> sides = [];
    /// <summary>The look of the box below a roof. The walls that belong to the roof have the same look, unless the roof's recipe sets a different one.</summary>
    private Look below;
    /// <summary>The side on which a child is being painted, or null.</summary>
    private Surface? wall;

    private static SKPoint Screen(Vector3 p) => new(p.X - p.Y, (p.X + p.Y) / 2 - p.Z);

    private static Vector3 Ground(Vector3 p) => new(p.X + ShadowFall.X * p.Z, p.Y + ShadowFall.Y * p.Z, 0);

    /// <summary>
    /// Paints a "space". Its solids are painted in the order of the recipe, so the ones at the back have to come first. All shadows lie below all solids.
    /// </summary>
    private void PaintSpace(ArtNode node)
    {
        var at = node.Exactly(2, "at");
        var scale = node.Number("scale", 1);
        var dark = node.Number("shadow", 40);
        var soft = node.Number("soft", 1.6f);
        canvas.Translate(at[0], at[1]);
        canvas.Scale(scale);
        var before = (inSpace, origin, deck, sides);
        (inSpace, origin, deck, sides) = (true, default, default, []);
        pass = Pass.Ground;
        PaintChildren(node);
        if (dark > 0)
        {
            pass = Pass.Shadows;
            using var blur = SKImageFilter.CreateBlur(soft, soft);
            using var layer = new SKPaint { ImageFilter = blur, Color = SKColors.Black.WithAlpha((byte)(dark * 2.55f)) };
            canvas.SaveLayer(layer);
            PaintChildren(node);
            canvas.Restore();
        }
        pass = Pass.Solids;
        PaintChildren(node);
        (inSpace, origin, deck, sides) = before;
    }

    /// <summary>Paints with "at" as the new origin, enlarged or reduced by "scale".</summary>
    private void Placed(ArtNode node, Action paint)
    {
        var at = node.Numbers("at", 0, 0, 0);
        var scale = node.Number("scale", 1);
        if (!inSpace)
        {
            canvas.Save();
            canvas.Translate(at[0], at[1]);
            canvas.RotateDegrees(node.Number("turn", 0));
            canvas.Scale(node.Text("flip") == "yes" ? -scale : scale, scale);
            paint();
            canvas.Restore();
            return;
        }
        var before = origin;
        var place = origin + new Vector3(at[0], at[1], at[2]);
        canvas.Save();
        var foot = Screen(place with { Z = 0 });
        canvas.Translate(foot.X, foot.Y);
        canvas.Scale(scale);
        origin = new(0, 0, place.Z / scale);
        paint();
        canvas.Restore();
        origin = before;
    }

    private void Moved(float x, float y, float z, Action paint)
    {
        if (inSpace)
        {
            origin += new Vector3(x, y, z);
            paint();
            origin -= new Vector3(x, y, z);
            return;
        }
        canvas.Save();
        canvas.Translate(x, y);
        paint();
        canvas.Restore();
    }

    /// <summary>Paints flat shapes on sides of the solid. 0, 0 is the upper left corner of a side, and lengths are in the solid's units.</summary>
    private void OnSides(ArtNode node, string names)
    {
        foreach (var name in ArtNode.Split(names))
        {
            var side = SideNamed(node, name);
            if (side is null) continue;
            (wall, inSpace, brightness) = (side, false, side.Brightness);
            canvas.Save();
            canvas.Concat(side.ToScreen);
            canvas.ClipRect(new(0, 0, side.Width, side.Height), antialias: true);
            PaintOne(node);
            canvas.Restore();
            (wall, inSpace, brightness) = (null, true, 1);
        }
    }

    private Surface? SideNamed(ArtNode node, string name) => name switch
    {
        "right" => sides.MaxBy(s => s.Normal.X - s.Normal.Y),
        "left" => sides.MaxBy(s => s.Normal.Y - s.Normal.X),
        "top" => sides.MaxBy(s => s.Normal.Z),
        "front" => sides.MaxBy(s => s.Normal.X + s.Normal.Y),
        _ => throw node.Fault($"on: \"{name}\" is none of right, left, front, top"),
    };

    /// <summary>A flat visible side of a solid. ToScreen converts positions that are measured from the side's upper left corner.</summary>
    private sealed record Surface(Vector3 Normal, float Brightness, SKMatrix ToScreen, float Width, float Height);

    /// <summary>Draws one flat side and returns it. Returns null if the side faces away, or if only its shadow is drawn.</summary>
    private Surface? Side(Look look, Vector3 middle, params ReadOnlySpan<Vector3> corners)
    {
        if (Casting)
        {
            using var shadow = Polygon(corners, onGround: true);
            using var black = new SKPaint { IsAntialias = true, Color = SKColors.Black };
            canvas.DrawPath(shadow, black);
            return null;
        }

        var normal = Vector3.Normalize(Vector3.Cross(corners[1] - corners[0], corners[^1] - corners[0]));
        if (Vector3.Dot(normal, corners[0] - middle) < 0) normal = -normal;
        if (normal.X + normal.Y + normal.Z < .01f) return null;

        var across = Vector3.Cross(Vector3.UnitZ, normal);
        across = across.LengthSquared() < 1e-6f ? Vector3.UnitX : Vector3.Normalize(across);
        if (across.X - across.Y < 0) across = -across;
        var down = Vector3.Normalize(Vector3.Cross(normal, across));
        if (MathF.Abs(normal.Z) > .999f ? down.Y < 0 : down.Z > 0) down = -down;

        float left = float.MaxValue, top = float.MaxValue, right = float.MinValue, bottom = float.MinValue;
        foreach (var corner in corners)
        {
            var (u, v) = (Vector3.Dot(corner, across), Vector3.Dot(corner, down));
            (left, right, top, bottom) = (MathF.Min(left, u), MathF.Max(right, u), MathF.Min(top, v), MathF.Max(bottom, v));
        }
        var start = Screen(across * left + down * top + normal * Vector3.Dot(corners[0], normal));
        var (x, y) = (Screen(across), Screen(down));
        var surface = new Surface(normal, Brightness(normal), new(x.X, y.X, start.X, x.Y, y.Y, start.Y, 0, 0, 1), right - left, bottom - top);

        using var path = Polygon(corners, onGround: false);
        PaintSurface(look, surface, path);
        return surface;
    }

    private static float Brightness(Vector3 normal) => .66f + .55f * MathF.Max(0, Vector3.Dot(normal, Sun)) + .03f * normal.Z;

    private static SKPath Polygon(ReadOnlySpan<Vector3> corners, bool onGround)
    {
        var points = new SKPoint[corners.Length];
        for (var i = 0; i < points.Length; i++) points[i] = Screen(onGround ? Ground(corners[i]) : corners[i]);
        using var path = new SKPathBuilder();
        path.AddPoly(points);
        return path.Detach();
    }
}
