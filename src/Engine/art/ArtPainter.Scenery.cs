/*
 * Paints trees, rocks, flags, smoke and the plot below a building with plain two-dimensional
 * shapes. A node's "at" is a place in space relative to the origin, projected by Screen, or in
 * flat sprites a point on the canvas; from there, shapes are measured upward in screen units. Tree
 * and Rock share Standing, which finds place, color and shadow and then calls the painter it was
 * given. Light comes from the right, so gradients run from a bright right to a dark left.
 * PaintScenery passes kinds it doesn't know on to PaintGround and returns its answer.
 */
using System.Numerics;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Plants, flags, smoke and things that lie on the ground, both in flat sprites and between three-dimensional solids.</summary>
sealed partial class ArtPainter
{
    private bool PaintScenery(ArtNode node)
    {
        switch (node.Kind)
        {
            case "Tree": Standing(node, Tree); return true;
            case "Rock": Standing(node, Rock); return true;
            case "Flag": Flag(node); return true;
            case "Smoke": Smoke(node); return true;
            default: return PaintGround(node);
        }
    }

    private void Standing(ArtNode node, Action<string, float, SKPoint, Random, SKColor?> paint)
    {
        var at = node.Numbers("at", 0, 0, 0);
        var kind = node.Text("kind", "");
        var size = node.Number("size", 1);
        // Null lets the painter choose the color that suits the kind.
        SKColor? color = node.Has("color") ? node.Color(book.Palette, "color", "") : null;
        var foot = inSpace ? origin + new Vector3(at[0], at[1], at[2]) : default;
        var p = inSpace ? Screen(foot) : new SKPoint(at[0], at[1]);
        if (Casting)
        {
            using var black = new SKPaint { IsAntialias = true, Color = SKColors.Black };
            // Of the standing things a tree casts a shadow, an oval that reaches 17 to the left of
            // the foot and 5 to the right at size 1.
            if (node.Kind == "Tree") canvas.DrawOval(p.X - 6 * size, p.Y + 1.5f * size, 11 * size, 4.2f * size, black);
            return;
        }
        // The seed comes from the place, so a tree keeps its shape from one drawing to the next
        // while its neighbors differ. Strewn moves the canvas and not "at", so its copies of one
        // child share a shape and differ in size.
        paint(kind, size, p, new Random((int)(at[0] * 7 + at[1] * 13)), color);
        if (kind is not ("" or "pine" or "oak" or "palm" or "bush" or "cypress" or "grey" or "ore")) throw node.Fault($"kind: \"{kind}\" is unknown");
    }

    /// <summary>
    /// The caller disposes the paint.
    /// </summary>
    private static SKPaint Brush(SKColor color) => new() { IsAntialias = true, Color = color };

    private void Tree(string kind, float s, SKPoint p, Random random, SKColor? color)
    {
        using var trunk = Brush(new(96, 66, 42));
        switch (kind)
        {
            case "" or "oak":
                // The trunk reaches a little below the foot, so it seems to stand in the ground.
                // It is painted first, and the crown hides its upper end.
                canvas.DrawRect(p.X - 1.5f * s, p.Y - 9 * s, 3 * s, 9.5f * s, trunk);
                Leaves(color ?? new(86, 140, 66), p, s, random, 14, (10, 8.5f), 18);
                break;
            case "bush": Leaves(color ?? new(92, 146, 70), p, s, random, 8, (6, 3.4f), 3.4f); break;
            case "cypress":
                canvas.DrawRect(p.X - s, p.Y - 5 * s, 2 * s, 5.5f * s, trunk);
                using (var path = new SKPathBuilder())
                {
                    path.MoveTo(p.X, p.Y - 34 * s);
                    path.CubicTo(p.X + 7 * s, p.Y - 20 * s, p.X + 6 * s, p.Y - 2 * s, p.X, p.Y - 2 * s);
                    // Mirrors the curve before it, back to the tip.
                    path.CubicTo(p.X - 6 * s, p.Y - 2 * s, p.X - 7 * s, p.Y - 20 * s, p.X, p.Y - 34 * s);
                    using var paint = Shaded(color ?? new(62, 112, 66), p.X + 6 * s, p.X - 6 * s);
                    canvas.DrawPath(path, paint);
                }
                break;
            case "pine":
                canvas.DrawRect(p.X - 1.4f * s, p.Y - 6 * s, 2.8f * s, 6.5f * s, trunk);
                // Four tiers from the bottom up, each covering the tip of the one below. At size 1
                // the lowest is 11.5 to each side and starts 4 above the foot; the highest is 4.3
                // to each side, starts at 23.2 and ends at 36.2.
                for (var i = 0; i < 4; i++)
                {
                    var (w, y) = ((11.5f - i * 2.4f) * s, p.Y - (4 + i * 6.4f) * s);
                    using var path = new SKPathBuilder();
                    path.MoveTo(p.X - w, y);
                    path.QuadTo(p.X - w * .35f, y - 5 * s, p.X, y - 13 * s);
                    path.QuadTo(p.X + w * .35f, y - 5 * s, p.X + w, y);
                    path.QuadTo(p.X + w * .4f, y + 2.6f * s, p.X, y + 1.6f * s);
                    path.QuadTo(p.X - w * .4f, y + 2.6f * s, p.X - w, y);
                    // Higher tiers take in more of the lighter green, up to .3 at the top.
                    using var paint = Shaded(Palette.Mix(color ?? new(44, 104, 66), new(126, 178, 92), i * .1f), p.X + w, p.X - w);
                    canvas.DrawPath(path, paint);
                }
                break;
            case "palm":
                using (var stem = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = 2.2f * s, StrokeCap = SKStrokeCap.Round, Color = new(140, 104, 66) })
                using (var path = new SKPathBuilder())
                {
                    path.MoveTo(p);
                    path.QuadTo(p.X + s, p.Y - 12 * s, p.X + 4 * s, p.Y - 22 * s);
                    canvas.DrawPath(path, stem);
                }
                for (var i = 0; i < 7; i++)
                {
                    // Seven leaves from about -13 to 193 degrees, so the outer two start slightly
                    // below the horizontal.
                    var (sin, cos) = MathF.SinCos(MathF.PI * (i * .19f - .07f));
                    // This has to match the end of the stem's curve above, or the leaves come
                    // loose from it.
                    var top = new SKPoint(p.X + 4 * s, p.Y - 22 * s);
                    // Lowering the tips by 5 makes the leaves droop.
                    var tip = new SKPoint(top.X + cos * 12 * s, top.Y - sin * 6 * s + 5 * s);
                    using var leaf = new SKPathBuilder();
                    leaf.MoveTo(top);
                    leaf.QuadTo(top.X + cos * 7 * s, top.Y - sin * 9 * s - 3 * s, tip.X, tip.Y);
                    leaf.QuadTo(top.X + cos * 5 * s, top.Y - sin * 5 * s + s, top.X, top.Y);
                    // Leaves are numbered from right to left and go from 1.23 down to .75 in
                    // brightness, away from the sun.
                    using var paint = Brush(Lit(color ?? new(84, 146, 70), .75f + .08f * (6 - i)));
                    canvas.DrawPath(leaf, paint);
                }
                break;
        }
    }

    /// <summary>
    /// The right edge comes first, since that is where the light is. The shader can be disposed
    /// here because the returned paint keeps its own reference.
    /// </summary>
    private static SKPaint Shaded(SKColor color, float right, float left)
    {
        using var shader = SKShader.CreateLinearGradient(new(right, 0), new(left, 0), [Lit(color, 1.22f), color, Lit(color, .66f)], [0, .45f, 1], SKShaderTileMode.Clamp);
        return new() { IsAntialias = true, Shader = shader };
    }

    /// <summary>The leaves of a tree or bush: overlapping tufts, dark at the lower left and light toward the sun.</summary>
    private void Leaves(SKColor color, SKPoint p, float s, Random random, int tufts, (float X, float Y) spread, float height)
    {
        var middle = new SKPoint(p.X, p.Y - height * s);
        // The array is needed because the places are gone through twice. Without it, the second
        // pass would draw new random radii, and the tufts wouldn't match their dark backs.
        var places = Enumerable.Range(0, tufts).Select(i =>
        {
            // Turning by 2.4 radians each time, with a distance that grows as the square root,
            // spreads the tufts evenly over the oval without rows. With 14 tufts the distance goes
            // from .19 to .98.
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            var far = MathF.Sqrt((i + .5f) / tufts);
            return (X: cos * far * spread.X * .62f, Y: sin * far * spread.Y * .62f, R: (.42f + random.NextSingle() * .16f) * spread.Y);
        }).ToArray();
        using var paint = Brush(Lit(color, .6f));
        // First all tufts in dark, slightly larger and shifted to the lower left. What the second
        // pass leaves uncovered forms the shaded rim.
        foreach (var t in places) canvas.DrawCircle(middle.X + (t.X - .8f) * s, middle.Y + (t.Y + .9f) * s, (t.R + .8f) * s, paint);
        // Starts at the lower left and ends at the upper right, so the sunny tufts lie on top.
        foreach (var t in places.OrderBy(t => t.X * .6f - t.Y))
        {
            // Half in the middle of the crown, more to the right and upward, less to the left and
            // downward.
            var sunny = Math.Clamp(.5f + t.X / spread.X * .45f - t.Y / spread.Y * .6f, 0, 1);
            var (x, y, r) = (middle.X + t.X * s, middle.Y + t.Y * s, t.R * s);
            using (var shader = SKShader.CreateRadialGradient(new(x + r * .4f, y - r * .5f), r * 1.5f,
                [Lit(color, .95f + sunny * .42f), Lit(color, .84f + sunny * .3f), Lit(color, .62f + sunny * .2f)], [0, .45f, 1], SKShaderTileMode.Clamp))
                paint.Shader = shader;
            canvas.DrawCircle(x, y, r, paint);
        }
    }

    private void Rock(string kind, float s, SKPoint p, Random random, SKColor? color)
    {
        var stone = color ?? (kind == "ore" ? new SKColor(176, 120, 84) : new SKColor(150, 148, 140));
        // Draws one face from pairs of x and y, relative to the foot and scaled by s. The first
        // pair is the start, so the numbers have to come in twos.
        void Facet(float light, params ReadOnlySpan<float> xy)
        {
            using var path = new SKPathBuilder();
            path.MoveTo(p.X + xy[0] * s, p.Y + xy[1] * s);
            for (var i = 2; i < xy.Length; i += 2) path.LineTo(p.X + xy[i] * s, p.Y + xy[i + 1] * s);
            path.Close();
            using var paint = Brush(Lit(stone, light));
            canvas.DrawPath(path, paint);
        }
        using (var shade = new SKPaint { IsAntialias = true, Color = new(20, 34, 24, 70), MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, s) }) canvas.DrawOval(p.X - 2 * s, p.Y + .5f * s, 8 * s, 2.8f * s, shade);
        // The dark left, the middling right and the bright top face. They share corners such as
        // (-1, -3.5), so a moved corner has to be changed in each face that uses it, or a gap
        // opens.
        Facet(.62f, -7, 0, -5, -5, -1, -3.5f, 0, 2, -4, 2);
        Facet(.95f, 0, 2, -1, -3.5f, 4, -4.5f, 7, -.5f, 4, 2);
        Facet(1.2f, -5, -5, -1.5f, -8, 3, -7, 4, -4.5f, -1, -3.5f);
    }

    /// <summary>A pole of height h with a waving cloth. "to" is the side to which the cloth waves.</summary>
    private void Flag(ArtNode node)
    {
        var at = node.Numbers("at", 0, 0, 0);
        var h = node.Number("h", 16);
        var size = node.Numbers("size", 12, 7);
        var color = node.Color(book.Palette, "color", "banner");
        // Any word but "left" makes the cloth wave to the right.
        var side = node.Text("to", "left") == "left" ? -1 : 1;
        var p = inSpace ? Screen(origin + new Vector3(at[0], at[1], at[2])) : new SKPoint(at[0], at[1]);
        // Flags cast no shadow. The attributes are read before this, so they don't count as unread
        // in the shadow pass either.
        if (Casting) return;
        using var pole = Brush(new(84, 66, 50));
        canvas.DrawRect(p.X - .6f, p.Y - h, 1.2f, h, pole);
        pole.Color = new(246, 220, 154);
        canvas.DrawCircle(p.X, p.Y - h, 1.2f, pole);
        using var cloth = new SKPathBuilder();
        // The width carries the sign of the side, so the same curves and the same gradient serve
        // both directions, from the pole to the free edge.
        var (x, y, w, d) = (p.X + side * .5f, p.Y - h + 1, size[0] * side, size[1]);
        cloth.MoveTo(x, y);
        cloth.CubicTo(x + w * .35f, y - d * .28f, x + w * .6f, y + d * .35f, x + w, y + d * .06f);
        cloth.LineTo(x + w, y + d * .95f);
        // Comes back along the lower edge with a similar wave, so the cloth keeps roughly its
        // height.
        cloth.CubicTo(x + w * .6f, y + d * 1.3f, x + w * .35f, y + d * .7f, x, y + d);
        cloth.Close();
        using var shader = SKShader.CreateLinearGradient(new(x, y), new(x + w, y), [Lit(color, 1.08f), Lit(color, 1.2f), Lit(color, .7f), Lit(color, 1.05f)], [0, .25f, .6f, 1], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { IsAntialias = true, Shader = shader };
        canvas.DrawPath(cloth, paint);
    }

    private void Smoke(ArtNode node)
    {
        var at = node.Numbers("at", 0, 0, 0);
        var size = node.Number("size", 1);
        var color = node.Color(book.Palette, "color", "white");
        var p = inSpace ? Screen(origin + new Vector3(at[0], at[1], at[2])) : new SKPoint(at[0], at[1]);
        if (Casting) return;
        // From the farthest puff to the nearest, so that the small, dense ones end up on top. At
        // size 1 the radius falls from 8.45 to 2.2 while the opacity rises from 35 to 165.
        for (var i = 5; i >= 0; i--)
        {
            var r = (2.2f + i * 1.25f) * size;
            // The drift to the left grows with the square of i and the rise evenly, so the trail
            // bends: the last puff is 18.75 to the left and 22.5 up.
            var (x, y) = (p.X - (i * i * .55f + i) * size, p.Y - (1.5f + i * 4.2f) * size);
            using var shader = SKShader.CreateRadialGradient(new(x + r * .3f, y - r * .3f), r * 1.2f, [color.WithAlpha((byte)(165 - i * 26)), color.WithAlpha(0)], SKShaderTileMode.Clamp);
            using var paint = new SKPaint { IsAntialias = true, Shader = shader };
            canvas.DrawCircle(x, y, r * 1.2f, paint);
        }
    }

    /// <summary>The ground that a building stands on: a soft-edged diamond of earth, grass or paving.</summary>
    private void Plot(ArtNode node)
    {
        var size = node.Numbers("size", 50, 50);
        var color = node.Color(book.Palette, "color", "earth");
        var soft = node.Number("soft", 2.5f);
        var (x, y) = (size[0] / 2, size[1] / 2);
        // With a fixed seed, plots of the same size get the same outline.
        var random = new Random(5);
        using var path = new SKPathBuilder();
        var corners = new Vector2[] { new(-x, -y), new(x, -y), new(x, y), new(-x, y) };
        var points = new List<SKPoint>();
        for (var i = 0; i < 4; i++)
            for (var t = 0; t < 5; t++)
            {
                // Five points on each edge. The corner itself is pulled in to .88 of its distance
                // from the middle, which rounds it; the others vary by up to 3.5 percent and make
                // the edge uneven.
                var q = Vector2.Lerp(corners[i], corners[(i + 1) % 4], t / 5f) * (t == 0 ? .88f : 1 + (random.NextSingle() - .5f) * .07f);
                points.Add(Screen(origin + new Vector3(q, 0)));
            }
        // The curve runs through the middles between neighboring points and uses the points as
        // control points, so it has no corners. The extra round, i = 20 of 20 points, bends around
        // the first point and ends where the path began.
        for (var i = 0; i <= points.Count; i++)
        {
            var (a, b) = (points[i % points.Count], points[(i + 1) % points.Count]);
            var mid = new SKPoint((a.X + b.X) / 2, (a.Y + b.Y) / 2);
            if (i == 0) path.MoveTo(mid);
            else path.QuadTo(a, mid);
        }
        path.Close();
        using var paint = new SKPaint { IsAntialias = true, Color = color, MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, soft) };
        canvas.DrawPath(path, paint);
    }
}
