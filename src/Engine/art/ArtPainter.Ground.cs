/*
 * Paints the land layer by layer in the order in which the nodes arrive, and that order matters.
 * Water, Road and Keep add their areas to "taken", and Strewn looks at what has been collected by
 * then, so it has to follow them. Meadow fills its whole area and so belongs beneath the rest.
 * Random numbers come from seeds and are drawn before a shape is tested against the clip or the
 * taken area, so what is skipped doesn't move what remains.
 */
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>The land below a city: meadow, water, roads, and what is strewn over it.</summary>
sealed partial class ArtPainter
{
    /// <summary>
    /// The box used to skip copies outside the clip: 45 to the left and right of the foot, 90 above
    /// it and 18 below. A child that reaches farther, at up to 1.25 times its size, could vanish
    /// while part of it should show.
    /// </summary>
    private const float LargestStrewn = 90;

    /// <summary>The area on which nothing is strewn: the roads and water drawn so far, and the ovals that "Keep" nodes keep free.</summary>
    private readonly SKPathBuilder taken = new();

    private bool PaintGround(ArtNode node)
    {
        switch (node.Kind)
        {
            case "Meadow": Meadow(node); return true;
            case "Water": Water(node); return true;
            case "Road": Road(node); return true;
            case "Keep":
                // Center x and y, then the two radii: "100 50 30 20" keeps the oval from (70, 30)
                // to (130, 70) free.
                var keep = node.Exactly(4, "at");
                taken.AddOval(new(keep[0] - keep[2], keep[1] - keep[3], keep[0] + keep[2], keep[1] + keep[3]));
                return true;
            case "Strewn": Strewn(node); return true;
            default: return false;
        }
    }

    private void Meadow(ArtNode node)
    {
        // Left, top, width and height.
        var a = node.Exactly(4, "at");
        var colors = ArtNode.Split(node.Text("colors", "")).Select(c => book.Palette.TryParse(c, out var color) ? color : throw node.Fault($"unknown color \"{c}\"")).ToArray();
        // Patches take the colors from the third on in turn. With just two colors, the remainder
        // below would divide by zero.
        if (colors.Length < 3) throw node.Fault("colors: needs at least three: far, near, and one for the patches");
        var area = SKRect.Create(a[0], a[1], a[2], a[3]);
        using var paint = new SKPaint { IsAntialias = true };
        using (var shader = SKShader.CreateLinearGradient(new(area.Right, area.Top), new(area.Left + area.Width * .4f, area.Bottom), [colors[0], colors[1]], SKShaderTileMode.Clamp)) paint.Shader = shader;
        canvas.DrawRect(area, paint);
        var random = new Random((int)node.Number("seed", 4));
        for (var i = 0; i < node.Number("patches", 64); i++)
        {
            var color = colors[2 + i % (colors.Length - 2)];
            // Left to right: x, y and a radius between 50 and 180. All three are drawn before the
            // test below, so a patch stays put whichever part of the picture is painted.
            var (x, y, r) = (area.Left + random.NextSingle() * area.Width, area.Top + random.NextSingle() * area.Height, 50 + random.NextSingle() * 130);
            if (canvas.QuickReject(new SKRect(x - r, y - r / 2, x + r, y + r / 2))) continue;
            // The gradient is centered on the origin because the canvas is moved to the patch
            // first. It fades to nothing at the rim, so patches have no visible edge.
            using var soft = SKShader.CreateRadialGradient(default, r, [color.WithAlpha(84), color.WithAlpha(50), color.WithAlpha(0)], [0, .5f, 1], SKShaderTileMode.Clamp);
            paint.Shader = soft;
            canvas.Save();
            canvas.Translate(x, y);
            // Flattens circle and gradient together. The painted half height is .42 r, which fits
            // in the r / 2 of the test above.
            canvas.Scale(1, .42f);
            canvas.DrawCircle(0, 0, r, paint);
            canvas.Restore();
        }
        paint.Shader = null;
        // The blades continue the same random sequence, so another number of patches also moves
        // the tufts.
        Blades(area, random, colors, node.Number("blades", 4200));
    }

    /// <summary>Tufts of grass, too small to be noticed one by one.</summary>
    private void Blades(SKRect area, Random random, SKColor[] colors, float count)
    {
        using var paint = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = .75f, StrokeCap = SKStrokeCap.Round };
        // Three blades of two points each, foot and tip. The array is refilled for each tuft, and
        // Lines mode joins the points in pairs, so a tuft takes one draw call.
        var tuft = new SKPoint[6];
        for (var i = 0; i < count; i++)
        {
            var (x, y) = (area.Left + random.NextSingle() * area.Width, area.Top + random.NextSingle() * area.Height);
            paint.Color = random.Next(2) == 0 ? Lit(colors[1], .7f).WithAlpha(80) : Lit(colors[0], 1.25f).WithAlpha(90);
            for (var b = 0; b < 3; b++)
            {
                tuft[2 * b] = new(x + (b - 1) * .9f, y);
                // The tips are spread about twice as wide as the feet, so the blades fan out. They
                // are 2.2 to 3.8 high.
                tuft[2 * b + 1] = new(x + (b - 1) * 1.9f, y - 2.2f - random.NextSingle() * 1.6f);
            }
            // Tested after the last random number of the tuft, so that skipped tufts don't shift
            // later ones.
            if (!canvas.QuickReject(new SKRect(x - 4, y - 5, x + 4, y + 1))) canvas.DrawPoints(SKPointMode.Lines, tuft, paint);
        }
    }

    /// <summary>
    /// Reads the center line of a river or road as SVG path data. The caller disposes the path.
    /// </summary>
    private SKPath Course(ArtNode node) => SKPath.ParseSvgPathData(node.Text("d") ?? "") ?? throw node.Fault("d isn't a valid path");

    /// <summary>
    /// Paints one layer of a river or road. The callers go from wide to narrow, so each layer
    /// leaves a rim of the one before it.
    /// </summary>
    private void Along(SKPath path, SKColor color, float width, float blur = 0)
    {
        using var paint = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = width, Color = color, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };
        if (blur > 0) paint.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur);
        canvas.DrawPath(path, paint);
    }

    /// <summary>
    /// Marks a strip around the path as taken. The path is a mere center line, so its stroke is
    /// first turned into an outline that has an area and can be tested for points.
    /// </summary>
    private void Take(SKPath path, float width)
    {
        using var paint = new SKPaint { IsStroke = true, StrokeWidth = width, StrokeCap = SKStrokeCap.Round };
        using var outline = new SKPathBuilder();
        if (!paint.GetFillPath(path, outline)) return;
        using var filled = outline.Detach();
        taken.AddPath(filled);
    }

    /// <summary>A river with banks, shallows, deep water and glints.</summary>
    private void Water(ArtNode node)
    {
        using var path = Course(node);
        var width = node.Number("width", 60);
        var color = node.Color(book.Palette, "color", "water");
        // Reserves 13 beyond the water on both sides, which covers the banks: a river 60 wide
        // takes 86.
        Take(path, width + 26);
        Along(path, new(44, 66, 34, 90), width + 20, 5);
        Along(path, new(222, 204, 150), width + 10, 1.2f);
        Along(path, new(186, 166, 116), width + 4, .8f);
        Along(path, Palette.Mix(color, SKColors.White, .28f), width);
        // Leaves 4.5 of the lighter shallows on both sides, softened by the blur.
        Along(path, color, width - 9, 4);
        Along(path, Lit(color, .8f), width * .5f, 8);
        using var measure = new SKPathMeasure(path);
        var random = new Random(9);
        using var glint = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = 1.1f, StrokeCap = SKStrokeCap.Round, Color = SKColors.White.WithAlpha(105) };
        for (var at = 8f; at < measure.Length; at += 9)
        {
            if (!measure.GetPositionAndTangent(at, out var p, out var t)) continue;
            // Keeps the middle of a glint at least 9 from the edge: up to 21 to either side of the
            // center on a river 60 wide.
            var side = (random.NextSingle() - .5f) * (width - 18);
            var half = 2 + random.NextSingle() * 5;
            // (-t.Y, t.X) is the tangent turned by a right angle, so "side" is measured across the
            // river.
            var (x, y) = (p.X - t.Y * side, p.Y + t.X * side);
            using var wave = new SKPathBuilder();
            wave.MoveTo(x - half, y);
            wave.QuadTo(x, y - 1.6f, x + half, y);
            canvas.DrawPath(wave, glint);
        }
    }

    /// <summary>A dirt road with dark edges, a light middle and pebbles.</summary>
    private void Road(ArtNode node)
    {
        using var path = Course(node);
        var width = node.Number("width", 24);
        var color = node.Color(book.Palette, "color", "road");
        Take(path, width + 12);
        Along(path, Lit(color, .5f).WithAlpha(70), width + 7, 2.4f);
        Along(path, Lit(color, .8f), width + 1, .7f);
        Along(path, color, width - 3, 1.2f);
        Along(path, Lit(color, 1.14f).WithAlpha(150), width * .42f, 3.2f);
        using var measure = new SKPathMeasure(path);
        var random = new Random(11);
        using var pebble = new SKPaint { IsAntialias = true };
        // A measure covers one contour at a time, and a road can have several, such as branches.
        // The distance starts anew on each.
        do
        {
            for (var at = 3f; at < measure.Length; at += 3.4f)
            {
                if (!measure.GetPositionAndTangent(at, out var p, out var t)) continue;
                var side = (random.NextSingle() - .5f) * (width - 2);
                pebble.Color = Lit(color, random.Next(2) == 0 ? .74f : 1.3f).WithAlpha(150);
                canvas.DrawOval(p.X - t.Y * side, p.Y + t.X * side, .8f + random.NextSingle(), .5f + random.NextSingle() * .5f, pebble);
            }
        } while (measure.NextContour());
    }

    /// <summary>
    /// Scatters copies of the node's children over an area, but not on roads, water and other taken places. "times" is the number of groups, and
    /// "group" the number of copies in each. Copies farther back are painted first.
    /// </summary>
    private void Strewn(ArtNode node)
    {
        var a = node.Exactly(4, "at");
        // Has no default, so a node without it is a fault.
        var times = node.Number("times");
        var near = node.Number("group", 1);
        var spread = node.Number("spread", 26);
        var random = new Random((int)node.Number("seed", 1));
        var kinds = node.Children.ToArray();
        if (kinds.Length == 0) throw node.Fault("needs children to scatter");
        // A snapshot leaves the builder in use, so later roads can still be added; they don't
        // affect this node.
        using var kept = taken.Snapshot();
        var places = new List<(float X, float Y, int Kind, float Size)>();
        for (var i = 0; i < times; i++)
        {
            // The group's middle lies inside the area, but its copies can end up outside.
            var (cx, cy) = (a[0] + random.NextSingle() * a[2], a[1] + random.NextSingle() * a[3]);
            for (var j = 0; j < near; j++)
            {
                // Copies lie up to "spread" to the sides but half as far up and down, which suits
                // ground seen at a slant.
                var (x, y) = (cx + (random.NextSingle() - .5f) * spread * 2, cy + (random.NextSingle() - .5f) * spread);
                var (kind, size) = (random.Next(kinds.Length), .8f + random.NextSingle() * .45f);
                // Tests the foot alone, so a crown may hang over a road. Kind and size are already
                // drawn, so a new road removes the copies on it and leaves the others where they
                // were.
                if (!kept.Contains(x, y)) places.Add((x, y, kind, size));
            }
        }
        foreach (var place in places.OrderBy(p => p.Y))
        {
            if (canvas.QuickReject(SKRect.Create(place.X - LargestStrewn / 2, place.Y - LargestStrewn, LargestStrewn, LargestStrewn * 1.2f))) continue;
            canvas.Save();
            canvas.Translate(place.X, place.Y);
            canvas.Scale(place.Size);
            // Trees get their shadow here because Tree paints none, while Rock brings its own. It
            // is drawn after the scaling and so grows with the copy.
            using (var shade = new SKPaint { IsAntialias = true, Color = new(20, 40, 26, 76), MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 1.4f) })
                if (kinds[place.Kind].Kind == "Tree") canvas.DrawOval(-6, 1.4f, 12, 4.2f, shade);
            PaintSafely(kinds[place.Kind]);
            canvas.Restore();
        }
    }
}
