/*
 * Shades the sides of solids and draws their material on them. LookOf and WallOf turn a recipe's
 * attributes into a Look, and Material refuses names that Materials doesn't list. PaintSurface
 * fills a side's outline, lays the pattern from PaintMaterial over it and strokes the edge last.
 * PaintMaterial works in the side's own units, from 0 to Width and Height, so it depends on the
 * clip and the matrix that PaintSurface sets first.
 */
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>What the sides of solids are made of.</summary>
sealed partial class ArtPainter
{
    /// <summary>Color and material of a solid's sides.</summary>
    private readonly record struct Look(SKColor Color, string Material, float Grain);

    private Look LookOf(ArtNode node, string color, string material = "plain") =>
        new(node.Color(book.Palette, "color", color), Material(node, "of", material), node.Number("grain", 1));

    private string Material(ArtNode node, string name, string otherwise)
    {
        var made = node.Text(name, otherwise);
        // The comparison is exact, so "Brick" is refused. PaintSafely catches the fault and leaves
        // out the element.
        return Materials.Contains(made) ? made : throw node.Fault($"{name}: \"{made}\" is none of {string.Join(", ", Materials)}");
    }

    /// <summary>The look of the walls under a roof: the same as that of the box below, unless the roof's recipe sets a different one.</summary>
    private Look WallOf(ArtNode node) => new(node.Has("wall") ? node.Color(book.Palette, "wall", "") : below.Color, Material(node, "wallof", below.Material ?? "plain"), below.Grain > 0 ? below.Grain : 1);

    /// <summary>
    /// Keep this list in step with the switch in PaintMaterial: a name without a case there would
    /// pass the check but get no pattern. "plain" needs no case, because PaintSurface skips the
    /// pattern for it.
    /// </summary>
    private static readonly string[] Materials =
        ["plain", "stone", "brick", "plank", "log", "tile", "thatch", "slate", "glass", "metal", "panel", "cloth", "paving", "grass"];

    private void PaintSurface(Look look, Surface side, SKPath path)
    {
        var lit = Lit(look.Color, side.Brightness);
        var bounds = path.Bounds;
        using var paint = new SKPaint { IsAntialias = true };
        // Walls darken toward the ground, where less light from the sky reaches them.
        var upright = side.Normal.Z < .9f;
        using (var shader = SKShader.CreateLinearGradient(new(bounds.Right, bounds.Top), new(upright ? bounds.Right - bounds.Width * .2f : bounds.Left, bounds.Bottom),
            [Palette.Mix(lit, SKColors.White, .07f), Lit(lit, upright ? .86f : .95f)], SKShaderTileMode.Clamp))
            paint.Shader = shader;
        // Neighboring sides overlap slightly, so that the ground can't be seen between them.
        paint.Style = SKPaintStyle.StrokeAndFill;
        paint.StrokeWidth = .3f;
        paint.StrokeJoin = SKStrokeJoin.Round;
        canvas.DrawPath(path, paint);

        if (look.Material != "plain")
        {
            // The clip comes before the matrix, because the path is in canvas coordinates and the
            // pattern in those of the side. It also cuts off bricks and planks that run past the
            // edges. Restore undoes both before the edge is drawn.
            canvas.Save();
            canvas.ClipPath(path, antialias: true);
            canvas.Concat(side.ToScreen);
            PaintMaterial(look, lit, side);
            canvas.Restore();
        }

        using var edge = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = .55f, StrokeJoin = SKStrokeJoin.Round, Color = Lit(lit, .55f).WithAlpha(120) };
        canvas.DrawPath(path, edge);
    }

    private void PaintMaterial(Look look, SKColor lit, Surface side)
    {
        var (w, h, g) = (side.Width, side.Height, look.Grain);
        // The seed depends on the side alone, so a side gets the same pattern whenever it is
        // painted: 40 by 20 units with Normal.X 0 gives 1580. An added or removed call to random
        // changes the tints of what is drawn after it.
        var random = new Random((int)(w * 31 + h * 17 + side.Normal.X * 7));
        using var dark = new SKPaint { IsAntialias = true, Color = Lit(lit, .5f).WithAlpha(95), StrokeWidth = .5f };
        using var light = new SKPaint { IsAntialias = true, Color = Palette.Mix(lit, SKColors.White, .5f).WithAlpha(95), StrokeWidth = .5f };
        using var patch = new SKPaint { IsAntialias = true };
        switch (look.Material)
        {
            case "stone": Courses(5 * g, 9 * g, .13f); break;
            case "brick": Courses(2.6f * g, 5.5f * g, .16f); break;
            case "paving": Courses(7 * g, 9 * g, .1f); break;
            case "slate": Courses(3.4f * g, 4.4f * g, .2f); break;
            case "panel": Courses(9 * g, 14 * g, .05f); break;
            case "plank":
                for (float x = 0; x < w; x += 3.6f * g)
                {
                    Tinted(random.NextSingle() * .22f - .11f);
                    canvas.DrawRect(x, 0, 3.6f * g, h, patch);
                    canvas.DrawLine(x, 0, x, h, dark);
                }
                break;
            case "log":
                for (float y = h; y > 0; y -= 3.6f * g)
                {
                    Tinted(random.NextSingle() * .16f - .08f);
                    canvas.DrawRect(0, y - 3.6f * g, w, 3.6f * g, patch);
                    canvas.DrawLine(0, y, w, y, dark);
                    canvas.DrawLine(0, y - 2.6f * g, w, y - 2.6f * g, light);
                }
                break;
            case "tile":
                // A tile extends from y toward h, unlike a log, so the loop has to go on below 0.
                // With h = 10 and grain 1, the row at y = -0.2 fills the strip up to 3.2.
                for (float y = h; y > -4; y -= 3.4f * g)
                {
                    canvas.DrawLine(0, y, w, y, dark);
                    canvas.DrawLine(0, y + .6f, w, y + .6f, light);
                    // An odd row number moves the row by 2 * g, half a tile. With h = 10 and grain
                    // 1, y = 6.6 gives 1 and y = 3.2 gives 0.
                    var shift = (int)(y / (3.4f * g)) % 2 * 2f * g;
                    for (var x = -shift; x < w; x += 4 * g)
                    {
                        Tinted(random.NextSingle() * .24f - .12f);
                        canvas.DrawRect(x, y, 4 * g, 3.4f * g, patch);
                        canvas.DrawLine(x, y, x, y + 3.4f * g, dark);
                    }
                }
                break;
            case "thatch":
                for (var i = 0; i < w * h * .22f / g; i++)
                {
                    var (x, y) = (random.NextSingle() * w, random.NextSingle() * h);
                    canvas.DrawLine(x, y, x + random.NextSingle() - .5f, y + 4 + random.NextSingle() * 4, i % 5 < 3 ? dark : light);
                }
                for (var y = h - .5f; y > 0; y -= 8 * g) canvas.DrawLine(0, y, w, y, dark);
                break;
            case "glass":
                var sky = new SKColor(214, 240, 250);
                for (float y = 0; y < h; y += 5 * g)
                    for (float x = 0; x < w; x += 5 * g)
                    {
                        // The sky is reflected in a slanting band, and a few windows are lit.
                        var mirror = MathF.Max(0, 1 - MathF.Abs((x / w + y / h) - .72f) * 3.2f);
                        // One pane in 13 is lit on average. In the others, the sky makes up 75% of
                        // the color where x / w + y / h is .72, and nothing from .3125 away on.
                        patch.Color = random.Next(13) == 0
                            ? new SKColor(255, 226, 150, 210)
                            : Palette.Mix(Lit(lit, .8f + random.NextSingle() * .3f), Lit(sky, side.Brightness), mirror * .75f);
                        canvas.DrawRect(x + .35f, y + .45f, 5 * g - .7f, 5 * g - .9f, patch);
                    }
                break;
            case "metal":
                for (float x = 0; x < w; x += 2.4f * g)
                {
                    canvas.DrawLine(x, 0, x, h, dark);
                    canvas.DrawLine(x + .8f, 0, x + .8f, h, light);
                }
                break;
            case "cloth":
                for (float x = 0; x < w; x += 7 * g) canvas.DrawRect(x, 0, 3.5f * g, h, light);
                break;
            case "grass":
                for (var i = 0; i < w * h * .1f; i++)
                {
                    var (x, y) = (random.NextSingle() * w, random.NextSingle() * h);
                    canvas.DrawLine(x, y, x - 1, y - 1, i % 2 == 0 ? dark : light);
                }
                break;
        }

        // The tint is a thin layer of black or white, so the side's gradient stays visible through
        // it: -.11 gives black with an alpha of 28.
        void Tinted(float by) => patch.Color = by < 0 ? SKColors.Black.WithAlpha((byte)(-by * 255)) : SKColors.White.WithAlpha((byte)(by * 255));

        // Lays rows from y = h toward 0, each tinted stone by stone by at most the variety. Odd
        // rows start half a length further left, so that the joints don't line up: bricks of grain
        // 1 start at -2.75.
        void Courses(float height, float length, float variety)
        {
            var odd = false;
            for (var y = h; y > 0; y -= height, odd = !odd)
            {
                for (var x = odd ? -length / 2 : 0; x < w; x += length)
                {
                    Tinted((random.NextSingle() * 2 - 1) * variety);
                    canvas.DrawRect(x, y - height, length, height, patch);
                    canvas.DrawLine(x, y - height, x, y, dark);
                }
                canvas.DrawLine(0, y, w, y, dark);
                canvas.DrawLine(0, y - height + .5f, w, y - height + .5f, light);
            }
        }
    }
}
