/*
 * Draws the world map for the battle, either whole or one rectangle at a time. Paint layers the
 * sea, the shallows, the land, then the mountains and trees, and last a frame. All layers use map
 * coordinates, gradients and grain included, so parts painted separately join without seams. One
 * SKPaint passes through the steps, and each relies on the style, shader and filter that the step
 * before left in it. The coasts, the grain and the sorted list of signs are built on first use and
 * then shared between calls, while the paths and the paint belong to a single call.
 */
using System.Numerics;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>
/// Paints the battle map like a game board: a map of the world with mountains, woods and compass roses.
/// Coordinates are in the map's units from its upper left corner, with y pointing down. Any thread may paint any part.
/// </summary>
internal static class BoardLand
{
    /// <summary>
    /// Width is twice Height, so a degree is 4096 / 360 = 2048 / 180, or about 11.38 units, in both
    /// directions. Place and Tint depend on both values.
    /// </summary>
    public const float Width = 4096, Height = 2048;

    /// <summary>How far a mountain, a tree or the soft edge of a coast may extend beyond its coordinates.</summary>
    private const float Reach = 60;

    private static readonly SKColor Sea = new(0x2F, 0x78, 0xA2), Tropics = new(0x3F, 0x94, 0xBA), Ice = new(0x5C, 0x9C, 0xBC), Shallow = new(0xB9, 0xE6, 0xF0);
    private static readonly SKColor Cliff = new(0x3E, 0x50, 0x2C), Coast = new(0x55, 0x72, 0x38), Lines = new(0xF4, 0xEE, 0xD0);

    /// <summary>
    /// Projects to the range 0 to 1 on both axes: latitude 45 and longitude 90 give (0.75, 0.25).
    /// Place must put the same point at the same spot, or signs and regions would drift away from
    /// the coasts.
    /// </summary>
    private static readonly Lazy<Coasts> World = new(() => Coasts.On(static (latitude, longitude) => new Vector2(longitude / 360 + 0.5f, 0.5f - latitude / 180)));

    /// <summary>
    /// Deserts, steppes, jungles and ice. Latitude and Longitude are the center of each. North and East are half its height and half its width,
    /// in degrees.
    /// </summary>
    private static readonly (float Latitude, float Longitude, float North, float East, uint Color)[] Regions =
    [
        (22, 8, 14, 30, 0xE9CF92), (23, 28, 11, 14, 0xE9CF92), (23, 46, 11, 13, 0xE8CB8C), (32, 58, 8, 12, 0xDCC68C), (42, 64, 8, 14, 0xD8CC8E), (42, 103, 7, 18, 0xE2CB8E), (38, 84, 6, 12, 0xE6CD90),
        (-25, 131, 12, 17, 0xE2B877), (-22, 19, 9, 7, 0xDDBF82), (33, -111, 8, 9, 0xE0C48A), (-24, -69, 10, 4, 0xDDBE84), (-42, -69, 9, 5, 0xCFC78C),
        (-4, -62, 12, 17, 0x86B265), (2, 21, 9, 15, 0x8AB466), (0, 112, 9, 9, 0x84B064), (15, 101, 9, 9, 0x9ABD6E), (-5, 142, 6, 8, 0x84B064), (22, 80, 10, 9, 0xB7C67A), (11, -85, 8, 8, 0x90B86A),
        (60, 95, 10, 48, 0x9DBB80), (58, -105, 9, 36, 0x9DBB80), (62, 25, 8, 18, 0x9DBB80), (48, -118, 8, 8, 0x9ABB78),
        (73, -40, 16, 26, 0xF5F5EE), (80, -75, 9, 30, 0xEFF2EC), (76, 90, 8, 60, 0xE6EAE0), (71, -110, 7, 40, 0xE2E7DC), (-84, 0, 24, 360, 0xF6F7F2), (65, -18, 4, 7, 0xD5DCC6),
    ];

    /// <summary>Ranges of mountains: how high they look, and the latitude and longitude of each bend.</summary>
    private static readonly (float High, float[] Course)[] Ranges =
    [
        (1, [46, 6, 47, 10, 47, 15]), (0.7f, [43, -1, 42.5f, 2]), (0.8f, [48, 20, 46, 25, 45, 23]), (0.9f, [43, 41, 42, 47]), (0.8f, [60, 6, 64, 13, 68, 19]), (0.8f, [52, 58, 60, 59.5f, 67, 64]),
        (0.8f, [31, -7, 33, -2, 35, 4]), (0.8f, [38, 35, 39, 43, 34, 49, 30, 53]), (1.3f, [36, 71, 34, 76, 30, 81, 28, 87, 28, 94]), (1.1f, [42, 74, 43, 82, 48, 88, 51, 97]), (0.9f, [37, 76, 36, 84, 35, 92, 31, 99]),
        (0.8f, [56, 112, 58, 122, 62, 134, 66, 142]), (0.8f, [9, 38, 12, 39]), (0.8f, [-2, 30, -8, 33]), (0.8f, [-31, 28, -28, 30]),
        (1.1f, [62, -150, 60, -138, 54, -124, 48, -115, 42, -110, 36, -106]), (0.8f, [45, -121, 38, -119]), (0.7f, [36, -82, 41, -77, 45, -71]), (0.8f, [27, -106, 21, -103, 17, -97]),
        (1.1f, [7, -74, 0, -78, -8, -78, -15, -72, -21, -67.5f, -30, -70, -40, -71.5f, -49, -73]), (0.7f, [-20, -43, -15, -42]), (0.7f, [-20, 147, -30, 151.5f, -36, 148.5f]), (0.8f, [-43.5f, 170.5f, -41.5f, 173]), (0.7f, [-4, 137, -6, 145]), (0.7f, [35.5f, 137, 38, 140]),
    ];

    /// <summary>Woods. Latitude and Longitude are the center of each. North and East are half its height and half its width, in degrees.</summary>
    private static readonly (float Latitude, float Longitude, float North, float East, int Trees, bool Firs)[] Woods =
    [
        (60, 75, 5, 14, 46, true), (60, 112, 6, 20, 60, true), (62, 27, 3.5f, 5, 16, true), (56, 40, 3, 9, 18, true), (53, -85, 4, 12, 26, true), (57, -112, 4, 11, 30, true), (50, 134, 4, 5, 14, true), (50, 11, 2, 4, 7, true),
        (-5, -62, 8, 11, 80, false), (0, 21, 5, 9, 46, false), (1, 114, 3, 3, 12, false), (16, 103, 4, 3, 12, false), (-6, 142, 2, 4, 8, false), (24, 113, 3, 5, 12, false), (34, -86, 3, 5, 14, false), (20, 80, 4, 4, 10, false), (14, -87, 2, 3, 6, false),
    ];

    /// <summary>
    /// Lazy runs PlaceSigns once, even if several threads ask at the same time. Nothing changes the
    /// list afterwards, so they can all read it.
    /// </summary>
    private static readonly Lazy<List<Sign>> Signs = new(PlaceSigns);

    /// <summary>A symbol on the map: a mountain, a fir or a leafy tree.</summary>
    private readonly record struct Sign(char Kind, float X, float Y, float Size);

    /// <summary>Light and dark spots that make the map look like paper.</summary>
    private static readonly Lazy<SKImage> Grain = new(() =>
    {
        // The noise is told its tile size, 512 by 512, so that its opposite edges match when
        // Roughen repeats the image.
        using var noise = SKShader.CreatePerlinNoiseFractalNoise(1 / 90f, 1 / 70f, 4, 3, new SKSizeI(512, 512));
        // Takes the noise's red channel for all three colors, which gives grey, and makes the
        // result opaque. Contrast grows around the middle: 0.5 stays 1.6 * 0.5 - 0.3 = 0.5, while
        // 0.25 becomes 0.1.
        using var grey = SKColorFilter.CreateColorMatrix([1.6f, 0, 0, 0, -0.3f, 1.6f, 0, 0, 0, -0.3f, 1.6f, 0, 0, 0, -0.3f, 0, 0, 0, 0, 1]);
        using var paint = new SKPaint { Shader = noise, ColorFilter = grey };
        using var surface = SKSurface.Create(new SKImageInfo(512, 512));
        surface.Canvas.DrawPaint(paint);
        return surface.Snapshot();
    });

    public static void Paint(SKCanvas canvas, SKRect part)
    {
        // Widens the part so that a mountain or soft coast centered just outside still paints the
        // piece that reaches in. Without this, signs would be cut off where two parts meet. SKRect
        // is a struct, so the caller's copy stays as it was.
        part.Inflate(Reach, Reach);
        var (land, shore) = LandIn(part);
        using (land)
        using (shore)
        using (var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round, StrokeCap = SKStrokeCap.Round })
        {
            PaintSea(canvas, paint, shore);
            PaintGround(canvas, paint, land, shore);
            // The list is sorted from top to bottom, so drawing in its order gives the right
            // overlaps. Draw needs the Fill style and the empty shader and mask filter that
            // PaintGround leaves behind.
            foreach (var sign in Signs.Value)
                if (part.Contains(sign.X, sign.Y)) Draw(canvas, paint, sign);
            (paint.Style, paint.StrokeWidth, paint.Color) = (SKPaintStyle.Stroke, 12, new SKColor(0x8E, 0x65, 0x26));
            // The line is centered on the map's edge, so 6 of its 12 units lie inside. The lighter
            // line then covers the outer 2.5 of those.
            canvas.DrawRect(0, 0, Width, Height, paint);
            (paint.StrokeWidth, paint.Color) = (5, new SKColor(0xFB, 0xE7, 0xB0));
            canvas.DrawRect(0, 0, Width, Height, paint);
        }
    }

    /// <summary>
    /// The caller owns both paths and must dispose them.
    /// </summary>
    private static (SKPath Land, SKPath Shore) LandIn(SKRect part)
    {
        // World uses the same unit for the full range of both axes, but the map is half as high as
        // it is wide. So y is doubled for the query, and the paths are flattened by half
        // afterwards.
        var (land, shore) = World.Value.In(new SKRect(part.Left, part.Top * 2, part.Right, part.Bottom * 2), Width);
        var flat = SKMatrix.CreateScale(1, 0.5f);
        land.Transform(flat);
        shore.Transform(flat);
        return (land, shore);
    }

    private static void PaintSea(SKCanvas canvas, SKPaint paint, SKPath shore)
    {
        // The gradient spans the whole map, not the part being painted. The stop at 0.22, for
        // example, is latitude 90 - 0.22 * 180, about 50 north. The paint holds its own reference
        // to the native shader, so the wrapper can be disposed before drawing.
        using (var deep = SKShader.CreateLinearGradient(new SKPoint(0, 0), new SKPoint(0, Height), [Ice, Sea, Tropics, Sea, Ice], [0, 0.22f, 0.5f, 0.78f, 1], SKShaderTileMode.Clamp)) paint.Shader = deep;
        canvas.DrawPaint(paint);
        Roughen(canvas, paint, 60);
        paint.Shader = null;
        paint.Style = SKPaintStyle.Stroke;
        DrawCompass(canvas, paint, new SKPoint(1672, 1420), 74);
        DrawCompass(canvas, paint, new SKPoint(430, 1190), 54);
        // Three strokes from wide and faint to narrow and strong add up to water that gets lighter
        // towards the shore. The half that falls on land is covered later by PaintGround. The
        // widest reaches 23 units plus its blur, which Reach has to allow for.
        foreach (var (width, soft, strength) in ((float, float, byte)[])[(46, 13, 60), (20, 6, 84), (7, 2, 120)])
        {
            using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, soft);
            (paint.MaskFilter, paint.StrokeWidth, paint.Color) = (blur, width, Shallow.WithAlpha(strength));
            canvas.DrawPath(shore, paint);
        }
        paint.MaskFilter = null;
    }

    private static void PaintGround(SKCanvas canvas, SKPaint paint, SKPath land, SKPath shore)
    {
        paint.Style = SKPaintStyle.Fill;
        paint.Color = Cliff;
        canvas.Save();
        // A dark copy of the land, slightly lower, remains visible below southern coasts once the
        // ground is painted over it, and looks like a cliff.
        canvas.Translate(0, 2.4f);
        canvas.DrawPath(land, paint);
        canvas.Restore();
        canvas.Save();
        // Until Restore, everything stays on the land, so the ground, the regions and the grain
        // can be painted without regard to coasts.
        canvas.ClipPath(land, antialias: true);
        // Each color belongs to the position with the same index in the gradient below, so both
        // lists need the same length. The sixth, at 0.5, is the equator.
        SKColor[] belts = [new(0xEE, 0xF0, 0xE6), new(0xC9, 0xD2, 0xB0), new(0xB4, 0xCB, 0x86), new(0xC6, 0xD0, 0x86), new(0xC9, 0xCE, 0x82), new(0xA9, 0xC4, 0x74), new(0xC9, 0xCE, 0x82), new(0xC0, 0xCC, 0x84), new(0xF4, 0xF5, 0xEE)];
        using (var ground = SKShader.CreateLinearGradient(new SKPoint(0, 0), new SKPoint(0, Height), belts, [0.08f, 0.14f, 0.2f, 0.27f, 0.36f, 0.5f, 0.62f, 0.74f, 0.86f], SKShaderTileMode.Clamp)) paint.Shader = ground;
        canvas.DrawPaint(paint);
        // The table's colors have no alpha, so it is added here. Where regions overlap, the later
        // entry lies on top.
        foreach (var region in Regions) Tint(canvas, paint, region.Latitude, region.Longitude, region.North, region.East, new SKColor(region.Color | 0xFF000000));
        Roughen(canvas, paint, 120);
        paint.Shader = null;
        paint.Style = SKPaintStyle.Stroke;
        // The clip hides the outer half of this blurred stroke, so the coast darkens only inwards.
        // The thin line after Restore is drawn on both sides of the shore.
        using (var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 5))
        {
            (paint.MaskFilter, paint.StrokeWidth, paint.Color) = (blur, 12, Coast.WithAlpha(90));
            canvas.DrawPath(shore, paint);
        }
        paint.MaskFilter = null;
        canvas.Restore();
        (paint.StrokeWidth, paint.Color) = (1.6f, Coast);
        canvas.DrawPath(shore, paint);
        paint.Style = SKPaintStyle.Fill;
    }

    /// <summary>
    /// Paints a soft ellipse by stretching a circle of radius 1. The first region, at latitude 22
    /// and longitude 8, is centered at about (2139, 774) and reaches 341 units sideways and 159 up
    /// and down.
    /// </summary>
    private static void Tint(SKCanvas canvas, SKPaint paint, float latitude, float longitude, float north, float east, SKColor color)
    {
        var (middle, across, down) = (Place(latitude, longitude), east * Width / 360, north * Height / 180);
        // The outer color is the same one with alpha 0, so the region fades into the ground
        // without a dark or grey rim.
        using var soft = SKShader.CreateRadialGradient(default, 1, [color, color.WithAlpha(190), color.WithAlpha(0)], [0, 0.55f, 1], SKShaderTileMode.Clamp);
        paint.Shader = soft;
        canvas.Save();
        canvas.Translate(middle.X, middle.Y);
        canvas.Scale(across, down);
        canvas.DrawCircle(0, 0, 1, paint);
        canvas.Restore();
    }

    /// <summary>
    /// Soft light leaves colors nearly unchanged where the grain is medium grey, and brightens or
    /// darkens them elsewhere. The strength is the alpha of the grain. Shader, blend mode and color
    /// are reset at the end, because the next step uses the same paint.
    /// </summary>
    private static void Roughen(SKCanvas canvas, SKPaint paint, byte strength)
    {
        using var grain = Grain.Value.ToShader(SKShaderTileMode.Repeat, SKShaderTileMode.Repeat, new SKSamplingOptions(SKFilterMode.Linear));
        (paint.Shader, paint.BlendMode, paint.Color) = (grain, SKBlendMode.SoftLight, SKColors.White.WithAlpha(strength));
        canvas.DrawPaint(paint);
        (paint.Shader, paint.BlendMode, paint.Color) = (null, SKBlendMode.SrcOver, SKColors.White);
    }

    /// <summary>A compass rose, whose lines run over the whole sea.</summary>
    private static void DrawCompass(SKCanvas canvas, SKPaint paint, SKPoint middle, float radius)
    {
        canvas.Save();
        canvas.Translate(middle.X, middle.Y);
        (paint.Style, paint.StrokeWidth, paint.Color) = (SKPaintStyle.Stroke, 1.4f, Lines.WithAlpha(44));
        // Sixteen lines, 22.5 degrees apart. Their length of 4096 takes them past the farthest
        // corner from either compass, and the land painted later hides them where it lies.
        for (var wind = 0; wind < 16; wind++)
        {
            var (sin, cos) = MathF.SinCos(MathF.PI * wind / 8);
            canvas.DrawLine(sin * radius * 0.9f, cos * radius * 0.9f, sin * Width, cos * Width, paint);
        }
        paint.Color = Lines.WithAlpha(150);
        canvas.DrawCircle(0, 0, radius * 0.62f, paint);
        canvas.DrawCircle(0, 0, radius * 0.56f, paint);
        paint.Style = SKPaintStyle.Fill;
        for (var point = 0; point < 8; point++)
        {
            // The four main points are drawn last, above the others.
            var at = point < 4 ? point * 2 + 1 : (point - 4) * 2;
            // The diagonal points are shorter, 44.4 instead of 74 for the larger compass, but
            // equally wide, because the width depends on the radius.
            var length = radius * (point < 4 ? 0.6f : 1);
            canvas.Save();
            canvas.RotateDegrees(at * 45);
            // Each point consists of a light left half and a dark right half, which makes it look
            // folded.
            foreach (var side in (int[])[-1, 1])
            {
                using var half = new SKPathBuilder();
                half.AddPoly([new SKPoint(0, -length), new SKPoint(side * radius * 0.13f, -radius * 0.16f), default], true);
                using var outline = half.Detach();
                paint.Color = side < 0 ? new SKColor(0xF6, 0xEB, 0xC6, 225) : new SKColor(0x24, 0x50, 0x6E, 225);
                canvas.DrawPath(outline, paint);
            }
            canvas.Restore();
        }
        canvas.Restore();
        // PaintSea draws the shallows with this paint next and needs strokes.
        paint.Style = SKPaintStyle.Stroke;
    }

    private static SKPoint Place(float latitude, float longitude) => new((longitude + 180) * Width / 360, (90 - latitude) * Height / 180);

    private static List<Sign> PlaceSigns()
    {
        // The fixed seed gives the same sequence of numbers on each run. Adding, removing or
        // reordering entries or random calls moves the signs that come after them.
        var (signs, random) = (new List<Sign>(), new Random(7));
        using var mask = DrawMask();
        foreach (var (high, course) in Ranges)
            for (var at = 2; at < course.Length; at += 2)
            {
                var (from, to) = (Place(course[at - 2], course[at - 1]), Place(course[at], course[at + 1]));
                // Mountains stand about 8 * high units apart, and even a short stretch gets one.
                // From (46, 6) to (47, 10) is about 46.9 units, so at height 1 there are 5.
                var steps = Math.Max(1, (int)(SKPoint.Distance(from, to) / (8 * high)));
                for (var step = 0; step < steps; step++)
                    Add('m', from.X + (to.X - from.X) * step / steps + (random.NextSingle() - 0.5f) * 26, from.Y + (to.Y - from.Y) * step / steps + (random.NextSingle() - 0.5f) * 26, high * (11 + 8 * random.NextSingle()));
            }
        // Tries twice as many places as the table's number of trees, since Add drops those that
        // aren't on land. The number is thus a measure of density, not an exact count.
        foreach (var (latitude, longitude, north, east, trees, firs) in Woods)
            for (var tree = 0; tree < trees * 2; tree++)
            {
                var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
                // The square root spreads trees evenly over the ellipse: a quarter of them fall
                // within half the radius, which is a quarter of the area. Without it they would
                // crowd in the middle.
                var far = MathF.Sqrt(random.NextSingle());
                var place = Place(latitude + sin * far * north, longitude + cos * far * east);
                Add(firs ? 'f' : 't', place.X, place.Y, 7 + 3 * random.NextSingle());
            }
        // Mountains and trees that are lower on the map cover those behind them.
        signs.Sort((a, b) => a.Y.CompareTo(b.Y));
        return signs;

        void Add(char kind, float x, float y, float size)
        {
            // Tests the foot of the sign. The limits on x keep the mask's column between 0 and
            // 1023.
            if (x > 0 && x < Width && mask.GetPixel((int)x / 4, (int)y / 4).Alpha > 128) signs.Add(new Sign(kind, x, y, size));
        }
    }

    /// <summary>A mask that shows where there is land, at a quarter of the map's size.</summary>
    private static SKBitmap DrawMask()
    {
        var mask = new SKBitmap((int)Width / 4, (int)Height / 4);
        mask.Erase(SKColors.Transparent);
        using var canvas = new SKCanvas(mask);
        // Lets the land be drawn in map units, so that a mask pixel covers 4 by 4 units, as Add
        // expects.
        canvas.Scale(0.25f);
        using var paint = new SKPaint();
        var (land, shore) = LandIn(SKRect.Create(Width, Height));
        canvas.DrawPath(land, paint);
        land.Dispose();
        shore.Dispose();
        return mask;
    }

    /// <summary>
    /// The sign's position is its foot, and the shapes rise from there by multiples of its size.
    /// The largest mountain has a size below 1.3 * 19 = 24.7 and rises about 31 units, well within
    /// Reach.
    /// </summary>
    private static void Draw(SKCanvas canvas, SKPaint paint, Sign sign)
    {
        var (x, y, s) = (sign.X, sign.Y, sign.Size);
        switch (sign.Kind)
        {
            case 'm':
                Fill(new SKColor(0x4E, 0x5A, 0x36, 60), x - s * 1.1f, y + 2, x - s * 0.2f, y - s * 0.4f, x + s * 0.9f, y + 2);
                // The sun is in the upper right.
                Fill(new SKColor(0x93, 0x8C, 0x74), x - s * 0.85f, y, x - s * 0.05f, y - s * 1.25f, x + s * 0.1f, y);
                Fill(new SKColor(0xD9, 0xCF, 0xB2), x + s * 0.1f, y, x - s * 0.05f, y - s * 1.25f, x + s * 0.8f, y);
                // Snow depends on size, which is high * 11 to high * 19. Ranges of 0.7 stay below
                // 13.3 and get none, while those of 1.3 start at 14.3 and get it on each peak.
                if (s > 14) Fill(new SKColor(0xFB, 0xFA, 0xF4), x - s * 0.3f, y - s * 0.86f, x - s * 0.05f, y - s * 1.25f, x + s * 0.24f, y - s * 0.82f, x + s * 0.04f, y - s * 0.7f, x - s * 0.12f, y - s * 0.84f);
                break;
            case 'f':
                Fill(new SKColor(0x4E, 0x7A, 0x50), x - s * 0.42f, y, x, y - s * 1.2f, x + s * 0.42f, y);
                // Covers the right half of the fir with a lighter green, on the side of the sun.
                Fill(new SKColor(0x78, 0xA3, 0x6C), x, y, x, y - s * 1.2f, x + s * 0.42f, y);
                break;
            default:
                paint.Color = new SKColor(0x55, 0x84, 0x42);
                canvas.DrawCircle(x, y - s * 0.4f, s * 0.5f, paint);
                paint.Color = new SKColor(0x82, 0xB0, 0x5C);
                canvas.DrawCircle(x + s * 0.1f, y - s * 0.5f, s * 0.34f, paint);
                break;
        }

        // Takes x and y in turn, so the number of values must be even. It closes the outline
        // itself and leaves its color in the shared paint.
        void Fill(SKColor color, params ReadOnlySpan<float> points)
        {
            using var shape = new SKPathBuilder();
            shape.MoveTo(points[0], points[1]);
            for (var at = 2; at < points.Length; at += 2) shape.LineTo(points[at], points[at + 1]);
            shape.Close();
            using var path = shape.Detach();
            paint.Color = color;
            canvas.DrawPath(path, paint);
        }
    }
}
