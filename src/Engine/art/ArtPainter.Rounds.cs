/*
 * Paints towers, cones and domes, whose circles appear on the screen as ovals half as high as
 * wide. Round and Dome project the foot and the top, build an outline, shade it from light on the
 * right to dark on the left, and return the point on top with the size of the room there. While
 * shadows are cast, they draw just a black hull around the ovals as they fall on the ground. Hull
 * serves both the shadows and the bodies of round solids.
 */
using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Round solids: towers, cones, domes.</summary>
sealed partial class ArtPainter
{
    /// <summary>A cylinder. If "end" gives its top a different radius, it is a cone or a funnel.</summary>
    private (Vector3, Vector2) Round(ArtNode node, Vector3 foot)
    {
        // From here on r is the half width of the oval on the screen; its half height is r / 2.
        var r = (node.Number("r", deck.X / 2) + node.Number("over", 0)) * Root2;
        // Without "end" the top is as wide as the foot. end="0" counts as given and makes a cone.
        var end = node.Has("end") ? node.Number("end") * Root2 : r;
        var h = node.Number("h");
        var look = LookOf(node, "stone");
        var (bottom, top) = (Screen(foot), Screen(foot + new Vector3(0, 0, h)));
        if (Casting)
        {
            var away = Screen(Ground(foot + new Vector3(0, 0, h)));
            // The shadow is the area between the foot and the top after both are brought down to
            // the ground.
            CastHull(Screen(Ground(foot)), r, away, end);
            // The second factor Root2 turns the screen radius into a full width in space: a radius
            // of 10 leaves a top of 20 by 20.
            return (foot + new Vector3(0, 0, h), new(end * Root2));
        }

        using var body = Hull(bottom, r, top, end);
        using var paint = new SKPaint { IsAntialias = true, Shader = RoundShade(look.Color, bottom, r, top, end) };
        canvas.DrawPath(body, paint);
        if (look.Material != "plain") Rings(look, bottom, r, top, end);
        using var edge = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = .5f, Color = Lit(look.Color, .4f).WithAlpha(110) };
        canvas.DrawPath(body, edge);
        // A cone ends in a tip and has no lid. Otherwise the lid comes after body and rings, since
        // the hull includes the whole upper oval. Its color is "top", or else that of the body.
        if (end > .01f)
        {
            using var lid = new SKPaint { IsAntialias = true, Color = Lit(node.Color(book.Palette, "top", node.Text("color", "stone")), 1.03f) };
            canvas.DrawOval(top.X, top.Y, end, end / 2, lid);
            canvas.DrawOval(top.X, top.Y, end, end / 2, edge);
        }
        return (foot + new Vector3(0, 0, h), new(end * Root2));
    }

    /// <summary>A dome of height h. "ribs" is the number of seams that are drawn on it.</summary>
    private (Vector3, Vector2) Dome(ArtNode node, Vector3 foot)
    {
        var r = (node.Number("r", deck.X / 2) + node.Number("over", 0)) * Root2;
        // r already contains Root2, so by default the dome rises on the screen as high as its half
        // width and looks like a half circle.
        var h = node.Number("h", r);
        var ribs = (int)node.Number("ribs", 0);
        var look = LookOf(node, "copper");
        var middle = Screen(foot);
        var top = foot + new Vector3(0, 0, h);
        if (Casting)
        {
            // A dome narrows toward its top, so its shadow is approximated with a smaller oval at
            // .7 of the height.
            CastHull(Screen(Ground(foot)), r, Screen(Ground(foot + new Vector3(0, 0, h * .7f))), r * .6f);
            // The size is zero, as a dome has no flat top.
            return (top, default);
        }
        using var outline = new SKPathBuilder();
        // From the left over the top to the right. The next arc returns along the front half of
        // the foot's oval and closes the shape.
        outline.AddArc(new(middle.X - r, middle.Y - h, middle.X + r, middle.Y + h), 180, 180);
        outline.ArcTo(new(middle.X - r, middle.Y - r / 2, middle.X + r, middle.Y + r / 2), 0, 180, false);
        outline.Close();
        using var body = outline.Detach();
        using var paint = new SKPaint { IsAntialias = true };
        using (var shader = SKShader.CreateRadialGradient(new(middle.X + r * .38f, middle.Y - h * .62f), MathF.Max(r, h) * 1.5f,
            [Lit(look.Color, 1.45f), Lit(look.Color, 1.08f), Lit(look.Color, .74f), Lit(look.Color, .5f)], [0, .28f, .68f, 1], SKShaderTileMode.Clamp))
            paint.Shader = shader;
        canvas.DrawPath(body, paint);
        using var line = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = .6f, Color = Lit(look.Color, .45f).WithAlpha(120) };
        canvas.Save();
        canvas.ClipPath(body, antialias: true);
        for (var i = 0; i < ribs; i++)
        {
            // Spreads the ribs over the visible front half: four ribs stand at 22.5, 67.5, 112.5
            // and 157.5 degrees. With no ribs the loop doesn't run, so nothing is divided by zero.
            var (s, c) = MathF.SinCos(MathF.PI * (i + .5f) / ribs);
            using var rib = new SKPathBuilder();
            rib.MoveTo(middle.X, middle.Y - h);
            // Each rib falls from the top to its point on the front edge of the foot.
            rib.CubicTo(middle.X + c * r * .62f, middle.Y - h, middle.X + c * r, middle.Y - h * .42f, middle.X + c * r, middle.Y + s * r / 2);
            canvas.DrawPath(rib, line);
        }
        canvas.Restore();
        canvas.DrawPath(body, line);
        return (top, default);
    }

    private SKShader RoundShade(SKColor color, SKPoint bottom, float r, SKPoint top, float end)
    {
        SKColor[] shades = [Lit(color, .92f), Lit(color, 1.16f), Lit(color, .94f), Lit(color, .66f), Lit(color, .56f)];
        float[] places = [0, .22f, .5f, .82f, 1];
        if (end > .01f)
        {
            // A funnel is widest at the top, so the bands span the larger of the two radii.
            var wide = MathF.Max(r, end);
            return SKShader.CreateLinearGradient(new(bottom.X + wide, 0), new(bottom.X - wide, 0), shades, places, SKShaderTileMode.Clamp);
        }
        // On a cone, the bands of light and shade meet at the tip.
        var right = MathF.Atan2(bottom.Y - top.Y, r) * 180 / MathF.PI;
        // Angles run clockwise from the right, as y grows downward. A cone 20 high with r = 20 has
        // its edges at 45 and 135 degrees seen from the tip, and the bands fill the space between.
        return SKShader.CreateSweepGradient(top, shades, places, SKShaderTileMode.Clamp, right, 180 - right);
    }

    /// <summary>Rows of stones or tiles that run around a round solid.</summary>
    private void Rings(Look look, SKPoint bottom, float r, SKPoint top, float end)
    {
        using var dark = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = .5f, Color = Lit(look.Color, .38f).WithAlpha(80) };
        var h = bottom.Y - top.Y;
        // The height of a row depends on the material and grows with the grain. Stone of grain 1
        // on a height of 40 gives 8 rows; a low solid still gets one.
        var rows = Math.Max(1, (int)(h / ((look.Material is "stone" ? 5 : look.Material is "glass" ? 4.5f : 3.4f) * look.Grain)));
        for (var row = 0; row < rows; row++)
        {
            // Fractions of the height at the row's lower and upper edge, and the radii there, so
            // that rows follow the slope of a cone.
            float t0 = (float)row / rows, t1 = (row + 1f) / rows, r0 = r + (end - r) * t0, r1 = r + (end - r) * t1;
            float y0 = bottom.Y - h * t0, y1 = bottom.Y - h * t1;
            // 0 to 180 degrees is the lower half of the oval, the side that faces the viewer.
            canvas.DrawArc(new(bottom.X - r0, y0 - r0 / 2, bottom.X + r0, y0 + r0 / 2), 0, 180, false, dark);
            if (look.Material is "thatch" or "metal") continue;
            // The count depends on the foot's radius and is the same in each row, so stones get
            // narrower toward a tip. r = 20 with grain 1 gives 14.
            var joints = Math.Max(5, (int)(r * 2.2f / (look.Grain * 3)));
            for (var j = 0; j < joints; j++)
            {
                // Odd rows are shifted by half a stone, so that joints don't line up.
                var (s, c) = MathF.SinCos(MathF.PI * (j + row % 2 * .5f + .25f) / joints);
                canvas.DrawLine(bottom.X + c * r0, y0 + s * r0 / 2, bottom.X + c * r1, y1 + s * r1 / 2, dark);
            }
        }
    }

    private void CastHull(SKPoint a, float ra, SKPoint b, float rb)
    {
        using var hull = Hull(a, ra, b, rb);
        using var black = new SKPaint { IsAntialias = true, Color = SKColors.Black };
        canvas.DrawPath(hull, black);
    }

    /// <summary>The outline around two flat ovals.</summary>
    private static SKPath Hull(SKPoint a, float ra, SKPoint b, float rb)
    {
        const int steps = 48;
        var points = new List<SKPoint>(steps * 2);
        for (var i = 0; i < steps; i++)
        {
            var (s, c) = MathF.SinCos(MathF.Tau * i / steps);
            points.Add(new(a.X + c * ra, a.Y + s * ra / 2));
            // A tip would give the same point 48 times, so it is added once.
            if (rb > .01f || i == 0) points.Add(new(b.X + c * rb, b.Y + s * rb / 2));
        }
        points.Sort((p, q) => p.X != q.X ? p.X.CompareTo(q.X) : p.Y.CompareTo(q.Y));
        var outline = new List<SKPoint>();
        // Walks the points from left to right for one half of the outline, then the reversed list
        // for the other half. The sorting above is what makes this work.
        for (var pass = 0; pass < 2; pass++, points.Reverse())
        {
            // Each pass may remove points of its own half but none of the finished one.
            var start = outline.Count;
            foreach (var p in points)
            {
                while (outline.Count - start >= 2 && Turn(outline[^2], outline[^1], p) <= 0) outline.RemoveAt(outline.Count - 1);
                outline.Add(p);
            }
            // The last point of a half is the first of the next, so it is dropped here to appear
            // once.
            outline.RemoveAt(outline.Count - 1);
        }
        using var path = new SKPathBuilder();
        path.AddPoly([.. outline]);
        return path.Detach();

        // The cross product of o-p and o-q. Its sign tells to which side q turns; for (0,0),
        // (1,0), (1,1) it is 1. Zero means a straight line or a repeated point, and the middle
        // point is then removed.
        static float Turn(SKPoint o, SKPoint p, SKPoint q) => (p.X - o.X) * (q.Y - o.Y) - (p.Y - o.Y) * (q.X - o.X);
    }
}
