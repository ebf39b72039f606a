using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>
/// Land and sea at one scale as they look at noon, in square tiles. No other part of the map takes so long to paint, so the tiles are kept
/// when only the cities or the shadow of the night change. Any thread may ask for a tile.
/// </summary>
public sealed class LandPictures
{
    private const int WantedSide = 512;

    private static readonly SKColor Deep = new(0x1F, 0x55, 0x72), Shallow = new(0x86, 0xC4, 0xCC), Cliff = new(0x4A, 0x36, 0x22), Shore = new(0x6E, 0x50, 0x30);

    /// <summary>Light and dark spots, as on old paper. The picture can be repeated without a seam.</summary>
    private static readonly Lazy<SKImage> Grain = new(() =>
    {
        using var noise = SKShader.CreatePerlinNoiseFractalNoise(1 / 110f, 1 / 80f, 5, 7, new SKSizeI(512, 512));
        // Turns the noise's red channel into a gray with more contrast.
        using var grey = SKColorFilter.CreateColorMatrix([1.8f, 0, 0, 0, -0.4f, 1.8f, 0, 0, 0, -0.4f, 1.8f, 0, 0, 0, -0.4f, 0, 0, 0, 0, 1]);
        using var paint = new SKPaint { Shader = noise, ColorFilter = grey };
        using var surface = SKSurface.Create(new SKImageInfo(512, 512));
        surface.Canvas.DrawPaint(paint);
        return surface.Snapshot();
    });

    private readonly ConcurrentDictionary<int, Lazy<int[]>> tiles = new();
    private readonly float wanted;

    /// <param name="world">The wanted width of the world in pixels. The real width is slightly larger, because it has to be a whole number of tiles.</param>
    /// <param name="scale">Pixels per logical unit.</param>
    public LandPictures(float world, float scale)
    {
        (Scale, wanted) = (scale, world);
        Across = Math.Max(1, (int)MathF.Round(world / WantedSide));
        Side = Math.Max(1, (int)MathF.Ceiling(world / Across));
    }

    public float Scale { get; }

    /// <summary>The number of tiles in each row, and also the number of rows.</summary>
    public int Across { get; }

    /// <summary>Pixels along a tile's side.</summary>
    public int Side { get; }

    public int World => Across * Side;

    /// <summary>How many tiles are kept at most. These are more than any window shows at once.</summary>
    private float MostKept => 12 * Math.Max(4, Scale * Scale);

    public bool IsFor(float world) => wanted == world;

    public SKImageInfo Format => new(Side, Side, SKImageInfo.PlatformColorType, SKAlphaType.Opaque);

    /// <summary>The pixels of a tile, row by row.</summary>
    public int[] Get(int tile)
    {
        if (!Seen) return Paint(tile % Across, tile / Across);
        if (tiles.Count > MostKept && !tiles.ContainsKey(tile)) tiles.Clear();
        return tiles.GetOrAdd(tile, at => new Lazy<int[]>(() => Paint(at % Across, at / Across))).Value;
    }

    /// <summary>
    /// Whether the map is visible. While it isn't, no tiles are kept, to save memory. The drawings that were made from the tiles stay.
    /// </summary>
    public bool Seen
    {
        get;
        set
        {
            field = value;
            if (!value) tiles.Clear();
        }
    } = true;

    private int[] Paint(int column, int row)
    {
        using var picture = new SKBitmap(Format);
        using (var canvas = new SKCanvas(picture))
        {
            canvas.Translate(-column * Side, -row * Side);
            Paint(canvas, SKRect.Create(column * Side, row * Side, Side, Side));
        }
        return MemoryMarshal.Cast<byte, int>(picture.GetPixelSpan()).ToArray();
    }

    private void Paint(SKCanvas canvas, SKRect part)
    {
        // Coasts have wider shallows when the map is zoomed in.
        var near = Scale * Math.Clamp(World / Scale / 3000, 0.55f, 1.6f);
        var around = part;
        around.Inflate(40 * near, 40 * near);
        var (land, shore) = Coasts.Packaged.In(around, World);
        using (land)
        using (shore)
        using (var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round, StrokeCap = SKStrokeCap.Round })
        {
            canvas.Clear(Deep);
            paint.Style = SKPaintStyle.Stroke;
            DrawGrid(canvas, paint, part);
            // Rounds the corners of the coasts at scales at which they would be noticed.
            using var round = World > 6000 * Scale ? SKPathEffect.CreateCorner(5 * Scale) : null;
            paint.PathEffect = round;
            foreach (var (width, soft, strength) in ((float, float, byte)[])[(34, 9, 46), (15, 4, 74), (5, 1.5f, 90)])
            {
                using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, soft * near);
                (paint.MaskFilter, paint.StrokeWidth, paint.Color) = (blur, width * near, Shallow.WithAlpha(strength));
                canvas.DrawPath(shore, paint);
            }
            paint.MaskFilter = null;
            paint.Style = SKPaintStyle.Fill;
            // Paints a low cliff, so that the land seems to be a little above the sea.
            paint.Color = Cliff;
            canvas.Save();
            canvas.Translate(0, 1.6f * near);
            canvas.DrawPath(land, paint);
            canvas.Restore();
            using (var ground = Ground())
            {
                paint.Shader = ground;
                paint.Color = SKColors.White;
                canvas.DrawPath(land, paint);
                using var grain = Grain.Value.ToShader(SKShaderTileMode.Repeat, SKShaderTileMode.Repeat, new SKSamplingOptions(SKFilterMode.Linear), SKMatrix.CreateScale(Scale, Scale));
                (paint.Shader, paint.BlendMode, paint.Color) = (grain, SKBlendMode.SoftLight, SKColors.White.WithAlpha(110));
                canvas.DrawPath(land, paint);
                (paint.Shader, paint.BlendMode) = (null, SKBlendMode.SrcOver);
            }
            canvas.Save();
            canvas.ClipPath(land, antialias: true);
            paint.Style = SKPaintStyle.Stroke;
            using (var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 4 * near))
            {
                (paint.MaskFilter, paint.StrokeWidth, paint.Color) = (blur, 9 * near, Shore.WithAlpha(70));
                canvas.DrawPath(shore, paint);
                paint.MaskFilter = null;
            }
            canvas.Restore();
            (paint.StrokeWidth, paint.Color) = (0.9f * MathF.Sqrt(near * Scale), Shore.WithAlpha(210));
            canvas.DrawPath(shore, paint);
        }
    }

    /// <summary>Faint lines of latitude and longitude.</summary>
    public void DrawGrid(SKCanvas canvas, SKPaint paint, SKRect part)
    {
        (paint.Color, paint.StrokeWidth) = (SKColors.White.WithAlpha(20), Scale);
        var step = World > 4000 * Scale ? 10 : 30;
        for (var line = -180; line < 180; line += step)
        {
            var x = MathF.Floor((line + 180) / 360f * World) + 0.5f;
            canvas.DrawLine(x, part.Top, x, part.Bottom, paint);
            if (Math.Abs(line) > 80) continue;
            var y = MathF.Floor(Mercator.Place(line, 0).Y * World) + 0.5f;
            canvas.DrawLine(part.Left, y, part.Right, y, paint);
        }
    }

    /// <summary>Ice in the far north and south, sand along the tropics, pale green elsewhere.</summary>
    private SKShader Ground()
    {
        (float Latitude, SKColor Color)[] belts =
        [
            (84, new(0xF7, 0xF5, 0xEE)), (74, new(0xF1, 0xEE, 0xE2)), (66, new(0xDD, 0xD6, 0xB8)), (54, new(0xD3, 0xCC, 0x9A)), (42, new(0xDD, 0xCD, 0x98)),
            (24, new(0xEC, 0xD5, 0xA2)), (2, new(0xCF, 0xC7, 0x8F)), (-24, new(0xE8, 0xCF, 0x9A)), (-44, new(0xD3, 0xCC, 0x9A)), (-62, new(0xEC, 0xE8, 0xDA)), (-84, new(0xF7, 0xF5, 0xEE)),
        ];
        return SKShader.CreateLinearGradient(new SKPoint(0, 0), new SKPoint(0, World),
            Array.ConvertAll(belts, belt => belt.Color), Array.ConvertAll(belts, belt => Mercator.Place(belt.Latitude, 0).Y), SKShaderTileMode.Clamp);
    }
}
