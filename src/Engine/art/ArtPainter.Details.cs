/*
 * Paints windows, doors, half columns and timber flat onto one side of a solid. PaintDetail picks
 * the method by the node's kind and hands it the current wall, which has to be set before a detail
 * is reached. Coordinates are those of the side itself: x runs from 0 to its width, and y from 0
 * at the upper edge down to its height. Windows and Door both get their shape from Opening, paint
 * a frame, and then cover its inner part with the pane or the leaf. Nothing is painted here while
 * shadows are cast.
 */
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>What is painted on the sides of solids: windows, doors, pillars and beams.</summary>
sealed partial class ArtPainter
{
    /// <summary>
    /// Panes are passed through Lit with the side's brightness, but the two lamp colors are used as
    /// they are, so a lit window glows equally on bright and dark sides.
    /// </summary>
    private static readonly SKColor LampLight = new(255, 222, 138), LampGlow = new(255, 176, 74), Pane = new(58, 82, 110), PaneSky = new(142, 186, 212);

    /// <summary>
    /// The result tells whether the node is a detail, not whether something was painted.
    /// </summary>
    private bool PaintDetail(ArtNode node)
    {
        if (node.Kind is not ("Windows" or "Door" or "Pillars" or "Beams")) return false;
        // Details lie flat on a wall and add nothing to its shadow. This test comes before the one
        // for the wall, so a missing wall is no fault in the shadow pass.
        if (Casting) return true;
        if (wall is null) throw node.Fault("needs the attribute \"on\", which names the side to paint on");
        switch (node.Kind)
        {
            case "Windows": Windows(node, wall); break;
            case "Door": Door(node, wall); break;
            case "Pillars": Pillars(node, wall); break;
            case "Beams": Beams(node, wall); break;
        }
        return true;
    }

    /// <summary>A grid of windows, spread evenly over the side within its margins (left, top, right, bottom).</summary>
    private void Windows(ArtNode node, Surface side)
    {
        // Columns first, then rows. Missing numbers come from the defaults, so grid="3" is one row
        // of three.
        var grid = node.Numbers("grid", 1, 1);
        var size = node.Numbers("size", 4, 6.5f);
        var margin = node.Numbers("margin", 2, 3, 2, 3);
        var kind = node.Text("kind", "plain");
        // A percentage: 40 lights about two windows in five, 0 none and 100 all, because
        // NextSingle stays below 1.
        var lights = node.Number("lights", 40) / 100;
        var frame = Ink(node, "frame", "cream");
        // The seed comes from the measures, so the same windows are lit each time the sprite is
        // drawn. The normal makes sides of equal width differ when they face different ways. The
        // number of rows isn't part of it, so another row leaves the lights in the rows above
        // unchanged.
        var random = new Random((int)(size[0] * 13 + grid[0] * 7 + side.Width * 3 + side.Normal.X * 5));
        var (w, h) = (side.Width - margin[0] - margin[2], side.Height - margin[1] - margin[3]);
        for (var row = 0; row < grid[1]; row++)
            for (var column = 0; column < grid[0]; column++)
            {
                // Each window is centered in its cell. On a side 20 wide with margins of 2 and two
                // columns, w is 16 and the centers are at 6 and 14.
                var x = margin[0] + w * (column + .5f) / grid[0];
                var y = margin[1] + h * (row + .5f) / grid[1];
                Window(SKRect.Create(x - size[0] / 2, y - size[1] / 2, size[0], size[1]), kind, random.NextSingle() < lights, frame, node);
            }
    }

    private void Window(SKRect r, string kind, bool light, SKColor frame, ArtNode node)
    {
        using var path = Opening(r, kind, node);
        // The frame is the opening filled and stroked. The pane then covers the inside again, so
        // just the outer half of the stroke, .55, stays visible.
        using var paint = new SKPaint { IsAntialias = true, Color = frame, Style = SKPaintStyle.StrokeAndFill, StrokeWidth = 1.1f, StrokeJoin = SKStrokeJoin.Miter };
        if (kind != "slit") canvas.DrawPath(path, paint);
        paint.Style = SKPaintStyle.Fill;
        SKColor[] colors = light ? [LampLight, LampGlow] : [Lit(PaneSky, brightness), Lit(Pane, brightness), Lit(Pane, brightness * .8f)];
        // The paint holds its own reference to the shader, so the wrapper can be disposed right
        // after it is assigned.
        using (var shader = SKShader.CreateLinearGradient(new(r.Right, r.Top), new(r.Left, r.Bottom), colors, SKShaderTileMode.Clamp)) paint.Shader = shader;
        if (kind == "slit") paint.Shader = null;
        canvas.DrawPath(path, paint);
        // A shader takes precedence over the color, so it has to go before the plain shapes below
        // are drawn.
        paint.Shader = null;
        // The thickness of the wall shades the top and the left of the opening.
        paint.Color = SKColors.Black.WithAlpha(light ? (byte)50 : (byte)110);
        // The clip keeps the shade inside arched and round openings. It ends before the sill,
        // which lies below the opening and reaches .9 beyond it on both sides.
        canvas.Save();
        canvas.ClipPath(path, antialias: true);
        // The shade is 1 high, or less on windows lower than about 6.7.
        canvas.DrawRect(r.Left, r.Top, r.Width, MathF.Min(1, r.Height * .15f), paint);
        canvas.DrawRect(r.Left, r.Top, .7f, r.Height, paint);
        canvas.Restore();
        if (kind == "slit") return;
        paint.Color = frame;
        // Bars need room: the default window of 4 by 6.5 gets both, one that is 3 wide gets just
        // the crossbar. A shop window has no crossbar at any height.
        if (r.Width > 3.4f) canvas.DrawRect(r.MidX - .25f, r.Top, .5f, r.Height, paint);
        if (r.Height > 5 && kind != "shop") canvas.DrawRect(r.Left, r.MidY - .25f, r.Width, .5f, paint);
        // The sill catches the light.
        paint.Color = Palette.Mix(frame, SKColors.White, .35f);
        if (kind != "round") canvas.DrawRect(r.Left - .9f, r.Bottom + .3f, r.Width + 1.8f, .9f, paint);
    }

    /// <summary>
    /// Builds the outline of a window or door, which the caller has to dispose. Both callers ask
    /// for it before they draw, so an unknown kind is reported with nothing painted yet. The node
    /// serves for that message alone.
    /// </summary>
    private static SKPath Opening(SKRect r, string kind, ArtNode node)
    {
        using var path = new SKPathBuilder();
        switch (kind)
        {
            case "plain" or "slit" or "shop": path.AddRect(r); break;
            case "round": path.AddOval(r); break;
            case "arch":
                // The arch is a half circle over the full width. An opening of 7 by 11 has
                // straight sides 7.5 high and an arc of radius 3.5 above them.
                var arc = r.Width / 2;
                path.MoveTo(r.Left, r.Bottom);
                path.LineTo(r.Left, r.Top + arc);
                path.ArcTo(new(r.Left, r.Top, r.Right, r.Top + 2 * arc), 180, 180, false);
                path.LineTo(r.Right, r.Bottom);
                path.Close();
                break;
            case "pointed":
                path.MoveTo(r.Left, r.Bottom);
                path.LineTo(r.Left, r.Top + r.Width * .7f);
                // Two mirrored curves meet in the middle of the upper edge. Their control points
                // lie near the sides, which makes the flanks bulge and leaves a point at the top.
                path.QuadTo(r.Left + r.Width * .1f, r.Top + r.Width * .2f, r.MidX, r.Top);
                path.QuadTo(r.Right - r.Width * .1f, r.Top + r.Width * .2f, r.Right, r.Top + r.Width * .7f);
                path.LineTo(r.Right, r.Bottom);
                path.Close();
                break;
            default:
                // Door replaces glass, gate and open with plain before it calls, so these three
                // words end up here just for windows.
                throw node.Fault($"kind: \"{kind}\" is none of plain, arch, pointed, round, slit, shop (for doors also glass, gate, open)");
        }
        return path.Detach();
    }

    /// <summary>A door. "at" is how far it is to the right of the side's middle, and "up" how far it is above the side's lower edge.</summary>
    private void Door(ArtNode node, Surface side)
    {
        var size = node.Numbers("size", 7, 11);
        var x = side.Width / 2 + node.Number("at", 0);
        var kind = node.Text("kind", "arch");
        var color = Ink(node, "color", "door");
        var frame = Ink(node, "frame", "stone+25");
        var up = node.Number("up", 0);
        // y grows downward, so the door is measured up from the side's height. With a height of
        // 30, a door 11 high and up = 2, it runs from 17 to 28.
        var r = SKRect.Create(x - size[0] / 2, side.Height - size[1] - up, size[0], size[1]);
        var open = kind is "glass" or "gate" or "open";
        using var path = Opening(r, open ? "plain" : kind, node);
        using var paint = new SKPaint { IsAntialias = true, Color = frame, Style = SKPaintStyle.StrokeAndFill, StrokeWidth = 1.8f };
        canvas.DrawPath(path, paint);
        paint.Style = SKPaintStyle.Fill;
        // An open door shows a fixed dark inside, whatever the brightness of the wall.
        SKColor[] colors = kind switch
        {
            "glass" => [Lit(PaneSky, brightness * 1.1f), LampLight],
            "open" => [new(28, 20, 18), new(60, 42, 28)],
            _ => [Lit(color, .8f), Lit(color, 1.12f)],
        };
        using (var shader = SKShader.CreateLinearGradient(new(r.Left, r.Top), new(r.Right, r.Bottom), colors, SKShaderTileMode.Clamp)) paint.Shader = shader;
        canvas.DrawPath(path, paint);
        paint.Shader = null;
        canvas.Save();
        canvas.ClipPath(path, antialias: true);
        paint.Color = SKColors.Black.WithAlpha(100);
        canvas.DrawRect(r.Left, r.Top, r.Width, 1.2f, paint);
        canvas.DrawRect(r.Left, r.Top, .8f, r.Height, paint);
        paint.Color = SKColors.Black.WithAlpha(70);
        // A gate gets a slat every 2 units, other closed doors a seam in the middle. The clip
        // trims both to the shape of the opening.
        if (kind == "gate") for (var y = r.Top; y < r.Bottom; y += 2) canvas.DrawRect(r.Left, y, r.Width, .6f, paint);
        else if (kind != "open") canvas.DrawRect(r.MidX - .3f, r.Top, .6f, r.Height, paint);
        canvas.Restore();
        if (kind is "gate" or "open") return;
        paint.Color = new(240, 205, 120);
        // The handle sits right of the seam and a little below the middle: 1.12 and 1.32 away on a
        // door of 7 by 11.
        canvas.DrawCircle(r.MidX + r.Width * .16f, r.MidY + r.Height * .12f, .6f, paint);
    }

    /// <summary>Half columns along a side, each with a capital and a base.</summary>
    private void Pillars(ArtNode node, Surface side)
    {
        var times = (int)node.Number("times", 4);
        var width = node.Number("width", 3);
        var margin = node.Numbers("margin", 1, 1, 1, 0);
        var color = node.Color(book.Palette, "color", "marble");
        var h = side.Height - margin[1] - margin[3];
        using var paint = new SKPaint { IsAntialias = true };
        for (var i = 0; i < times; i++)
        {
            // The first and last pillars touch the margins, and the rest share the space between.
            // On a side 30 wide with the defaults, the centers are 2.5, 10.8, 19.2 and 27.5. Max
            // keeps a single pillar from dividing by zero; it stands at the left margin.
            var x = margin[0] + width / 2 + (side.Width - margin[0] - margin[2] - width) * i / MathF.Max(1, times - 1);
            paint.Color = SKColors.Black.WithAlpha(70);
            // The shadow is as wide as the shaft but 1.4 farther left. The shaft is painted over
            // it, so a strip of 1.4 remains.
            canvas.DrawRect(x - width / 2 - 1.4f, margin[1], width, h, paint);
            using (var shader = SKShader.CreateLinearGradient(new(x - width / 2, 0), new(x + width / 2, 0),
                [Lit(color, brightness * .7f), Lit(color, brightness * 1.02f), Lit(color, brightness * 1.2f), Lit(color, brightness)], SKShaderTileMode.Clamp))
                paint.Shader = shader;
            canvas.DrawRect(x - width / 2, margin[1], width, h, paint);
            // Capital and base stick out by a fifth of the width on both sides. There the shader's
            // clamp continues its end colors.
            canvas.DrawRect(x - width * .7f, margin[1], width * 1.4f, 1.6f, paint);
            canvas.DrawRect(x - width * .7f, margin[1] + h - 1.6f, width * 1.4f, 1.6f, paint);
            // The next pillar starts with its shadow, which needs the plain color again.
            paint.Shader = null;
        }
    }

    /// <summary>Dark timber on a light wall: posts, rails and braces.</summary>
    private void Beams(ArtNode node, Surface side)
    {
        var bays = (int)node.Number("bays", 3);
        using var paint = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = node.Number("width", 1.5f), Color = Ink(node, "color", "timber") };
        var (w, h) = (side.Width, side.Height);
        canvas.DrawLine(0, .8f, w, .8f, paint);
        canvas.DrawLine(0, h * .52f, w, h * .52f, paint);
        canvas.DrawLine(0, h - .7f, w, h - .7f, paint);
        // There is one post more than bays. The clamp moves the outermost posts inward, so that
        // their thickness stays on the side.
        for (var i = 0; i <= bays; i++) canvas.DrawLine(Math.Clamp(w * i / bays, .7f, w - .7f), 0, Math.Clamp(w * i / bays, .7f, w - .7f), h, paint);
        // The braces fill the lower part of the outer bays, from the middle rail at the edge to
        // the foot of the next post. With w = 30 and three bays, the left one ends at x = 10.
        canvas.DrawLine(0, h * .52f, w / bays, h, paint);
        canvas.DrawLine(w, h * .52f, w - w / bays, h, paint);
    }
}
