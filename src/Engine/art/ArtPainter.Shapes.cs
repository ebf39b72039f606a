/*
 * Turns flat shape nodes into paths and paints them in layers. PaintShape lets Outline build the
 * path from the node's attributes, then hands it to PaintPath, which draws the soft shadow, the
 * fill and the stroke, in that order. SVG paths, glyphs and text go through Placed to be scaled
 * and turned, while the other kinds use their coordinates directly. Fill, stroke and shadow colors
 * pass through Lit, so a shape on a shaded wall darkens with it.
 */
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Flat shapes: each is a path that may have a soft shadow, a fill and a stroke.</summary>
sealed partial class ArtPainter
{
    /// <summary>Letters are outlined at this size and then scaled, because outlines that are made at a small size are inexact.</summary>
    private const float LetterSize = 100, CapitalHeight = 0.71f;

    /// <summary>The brightness of the surface that shapes are drawn on: 1 on flat sprites, less on a wall in the shade.</summary>
    private float brightness = 1;

    private SKColor Ink(ArtNode node, string name, string otherwise) => Lit(node.Color(book.Palette, name, otherwise), brightness);

    /// <summary>Colors in the shade get cooler and lit ones warmer, which looks more natural than only making them darker or brighter.</summary>
    private static SKColor Lit(SKColor color, float brightness) => brightness <= 1
        ? Palette.Mix(new SKColor(18, 20, 48, color.Alpha), color, .08f + .92f * brightness)
        : Palette.Mix(color, new SKColor(255, 246, 214, color.Alpha), (brightness - 1) * 1.4f);

    /// <summary>
    /// False means only that the kind is no flat shape; bad attributes throw instead.
    /// </summary>
    private bool PaintShape(ArtNode node)
    {
        if (inSpace)
        {
            // Only the position is projected, so the shape itself isn't slanted. An origin of 10,
            // 4, 3 lands 10 - 4 = 6 across and 14 / 2 - 3 = 4 down.
            var foot = Screen(origin);
            canvas.Translate(foot.X, foot.Y);
        }
        using var path = Outline(node);
        if (path is null) return false;
        // An open line has no fill by default, because a fill would cover the area between its
        // points.
        PaintPath(node, path, node.Kind is "Line" ? "clear" : "white");
        return true;
    }

    private SKPath? Outline(ArtNode node)
    {
        using var path = new SKPathBuilder();
        float[] a;
        switch (node.Kind)
        {
            case "Rect":
                a = node.Exactly(4, "at");
                var r = node.Numbers("r", 0);
                if (r.Length == 1) r = [r[0], r[0], r[0], r[0]];
                if (r.Length != 4) throw node.Fault($"r: needs one or four numbers, not {r.Length}");
                using (var round = new SKRoundRect())
                {
                    round.SetRectRadii(SKRect.Create(a[0], a[1], a[2], a[3]), [.. r.Select(x => new SKPoint(x, x))]);
                    path.AddRoundRect(round);
                }
                break;
            case "Circle":
                a = node.Exactly(3, "at");
                path.AddCircle(a[0], a[1], a[2]);
                break;
            case "Oval":
                a = node.Exactly(4, "at");
                path.AddOval(new(a[0] - a[2], a[1] - a[3], a[0] + a[2], a[1] + a[3]));
                break;
            case "Poly" or "Line":
                a = node.Numbers("p");
                if (a.Length < 4 || a.Length % 2 != 0) throw node.Fault("p: needs at least two pairs of numbers");
                path.AddPoly([.. Enumerable.Range(0, a.Length / 2).Select(i => new SKPoint(a[2 * i], a[2 * i + 1]))], node.Kind == "Poly");
                break;
            case "Star":
                a = node.Exactly(4, "at");
                var points = (int)node.Number("points", 5);
                // Corners alternate between the radii a[2] (even i) and a[3], starting straight up
                // and going clockwise. Five points make ten corners, 36 degrees apart.
                path.AddPoly([.. Enumerable.Range(0, points * 2).Select(i =>
                {
                    var (s, c) = MathF.SinCos(MathF.PI * i / points);
                    return new SKPoint(a[0] + s * a[2 + i % 2], a[1] - c * a[2 + i % 2]);
                })], true);
                break;
            case "Path":
                return Placed(SKPath.ParseSvgPathData(node.Text("d") ?? "") ?? throw node.Fault("d isn't a valid path"), node, 1, 0);
            case "Glyph":
                var kind = node.Text("kind", "");
                // Placed changes the path it is given, so it gets a copy and the glyph stays as it
                // was. Size 48 means scale 2, and turns are around 12, 12.
                return Placed(new SKPath(Glyphs.Find(kind) ?? throw node.Fault($"no glyph \"{kind}\"")), node, node.Number("size", 24) / 24, 12);
            case "Text":
                return Placed(Letters(node.Content), node, node.Number("size", 11) / LetterSize, 0);
            default:
                return null;
        }
        return path.Detach();
    }

    /// <summary>A line of text in the typeface of headings, centered on 0, 0.</summary>
    private static SKPath Letters(string text)
    {
        using var line = new SKPathBuilder();
        var width = 0f;
        foreach (var letter in text)
        {
            // The font is chosen letter by letter, so widths are added up the same way, without
            // kerning between neighbors.
            using var font = new SKFont(Fonts.For(FontRole.Heading, letter, Fonts.Region) ?? Fonts.Of(FontRole.Heading), LetterSize);
            using var outline = font.GetTextPath(letter.ToString());
            // Outlines rise from the baseline toward negative y. Moving them down by 100 * .71 / 2
            // = 35.5 puts the middle of a capital at y = 0.
            outline.Offset(width, LetterSize * CapitalHeight / 2);
            line.AddPath(outline);
            width += font.MeasureText(letter.ToString());
        }
        var path = line.Detach();
        path.Offset(-width / 2, 0);
        return path;
    }

    /// <summary>Scales and turns an outline around the point (middle, middle), and moves that point to "at".</summary>
    private static SKPath Placed(SKPath path, ArtNode node, float scale, float middle)
    {
        var at = node.Numbers("at", 0, 0);
        scale *= node.Number("scale", 1);
        // The steps apply in the order written. Mirroring after the turn would reverse its
        // direction, and moving any earlier would scale and turn the position as well.
        var matrix = SKMatrix.CreateTranslation(-middle, -middle)
            .PostConcat(SKMatrix.CreateScale(node.Text("flip") == "yes" ? -scale : scale, scale))
            .PostConcat(SKMatrix.CreateRotationDegrees(node.Number("turn", 0)))
            .PostConcat(SKMatrix.CreateTranslation(at[0], at[1]));
        path.Transform(matrix);
        return path;
    }

    private void PaintPath(ArtNode node, SKPath path, string fillOtherwise)
    {
        var fill = node.Text("fill", node.Has("stroke") ? "clear" : fillOtherwise);
        var fade = node.Text("fade", "down");
        var stroke = node.Text("stroke");
        var line = node.Number("line", 1);
        var blur = node.Number("blur", 0);
        var shadow = node.Numbers("shadow", 0, 0, 0);
        var shade = Ink(node, "shade", "black@45");
        var inside = node.Text("inside") == "yes";
        // Flat shapes cast nothing on the ground, so the shadow pass ends here. The attribute
        // "shadow" is separate and belongs to the shape itself.
        if (Casting) return;

        // The numbers are blur, x and y. Without blur there is no shadow, whatever the offset. 4,
        // 1, 2 gives a sigma of 2, moved 1 right and 2 down.
        if (shadow[0] > 0)
        {
            using var soft = new SKPaint { IsAntialias = true, Color = shade, MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, shadow[0] / 2) };
            canvas.Save();
            canvas.Translate(shadow[1], shadow[2]);
            canvas.DrawPath(path, soft);
            canvas.Restore();
        }
        using var paint = new SKPaint { IsAntialias = true };
        // The filter stays on the paint, so it softens the stroke too.
        if (blur > 0) paint.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur);
        var bounds = path.Bounds;
        Fill(paint, node, "fill", fill, fade, bounds);
        canvas.DrawPath(path, paint);
        if (stroke is null) return;
        Fill(paint, node, "stroke", stroke, fade, bounds);
        paint.IsStroke = true;
        paint.StrokeWidth = inside ? line * 2 : line;
        paint.StrokeCap = SKStrokeCap.Round;
        paint.StrokeJoin = SKStrokeJoin.Round;
        canvas.Save();
        if (inside) canvas.ClipPath(path, antialias: true);
        canvas.DrawPath(path, paint);
        canvas.Restore();
    }

    /// <summary>Sets the color of a fill or a stroke: "a" is a single color, "a>b>c" a gradient in the direction that "fade" names.</summary>
    private void Fill(SKPaint paint, ArtNode node, string name, string text, string fade, SKRect b)
    {
        var colors = text.Split('>').Select(part => book.Palette.TryParse(part, out var color)
            ? Lit(color, brightness)
            : throw node.Fault($"{name}: unknown color \"{part}\"")).ToArray();
        if (colors.Length == 1)
        {
            // PaintPath uses one paint for fill and stroke, and a gradient left from the fill
            // would override this color.
            paint.Shader = null;
            paint.Color = colors[0];
            return;
        }
        // A paint's alpha also applies to its shader, so an opaque color keeps a half-clear fill
        // from thinning the stroke's gradient.
        paint.Color = SKColors.Black;
        using var shader = fade switch
        {
            "down" => SKShader.CreateLinearGradient(new(b.MidX, b.Top), new(b.MidX, b.Bottom), colors, SKShaderTileMode.Clamp),
            "right" => SKShader.CreateLinearGradient(new(b.Left, b.MidY), new(b.Right, b.MidY), colors, SKShaderTileMode.Clamp),
            "slant" => SKShader.CreateLinearGradient(new(b.Right, b.Top), new(b.Left, b.Bottom), colors, SKShaderTileMode.Clamp),
            "round" => SKShader.CreateRadialGradient(new(b.MidX, b.MidY), MathF.Max(b.Width, b.Height) / 2, colors, SKShaderTileMode.Clamp),
            "sun" => SKShader.CreateRadialGradient(new(b.MidX + b.Width * .22f, b.MidY - b.Height * .28f), MathF.Max(b.Width, b.Height) * .8f, colors, SKShaderTileMode.Clamp),
            _ => throw node.Fault($"fade: \"{fade}\" is none of down, right, slant, round, sun"),
        };
        paint.Shader = shader;
    }
}
