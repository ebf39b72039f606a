/*
 * Draws a sprite with part of it eaten away, by comparing one shared noise image with a threshold
 * that rises with the amount. Draw turns the noise into two opacity masks through Filter: one
 * tints the pixels just above the threshold, the other erases those below it. MakeNoise builds the
 * image on first use by summing grids that Between interpolates, then ranking the pixels.
 */
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>Burns a sprite away in spots with a glowing edge. <see cref="Amount"/> is the percentage of the sprite that is gone.</summary>
internal sealed class Dissolve : IDisposable
{
    public const string Property = "_SliceAmount";

    private const int Side = 256;
    private const float Softness = 0.03f;
    private const float GlowWidth = 0.12f;

    private static readonly Lazy<SKImage> Noise = new(MakeNoise);
    private static readonly SKColor Glow = new(0xFF, 0xC2, 0x4A);

    private readonly SKPaint cut = new() { BlendMode = SKBlendMode.DstIn };
    private readonly SKPaint glow = new() { BlendMode = SKBlendMode.SrcATop, Color = Glow };

    public float Amount { get; set; }

    public void Draw(SKCanvas canvas, Sprite sprite, SKRect target, SKColor tint)
    {
        // The spots are scaled with the picture, so that it looks the same at every size.
        var scale = Math.Max(target.Width, target.Height) / Side;
        using var spots = SKShader.CreateImage(Noise.Value, SKShaderTileMode.Repeat, SKShaderTileMode.Repeat, new SKSamplingOptions(SKFilterMode.Linear), SKMatrix.CreateScale(scale, scale));
        // Runs from -0.03 at 0, where even the darkest noise is fully kept, to 1 at 100, where
        // nothing is. At 50 it is 0.485: noise below that is gone, and noise above 0.515 is
        // untouched.
        var edge = Amount / 100 * (1 + Softness) - Softness;
        // Fades the glow in over the first 10 percent. Otherwise the darkest spots would already
        // glow at 0.
        var strength = Math.Min(1, Amount / 10);
        using var kept = Filter(noise => (noise - edge) / Softness);
        using var burning = Filter(noise => strength * (1 - (noise - edge) / GlowWidth));
        (cut.Shader, cut.ColorFilter, glow.Shader, glow.ColorFilter) = (spots, kept, spots, burning);
        // The spots are drawn only where the picture is.
        var bleed = sprite.Bleed * Math.Max(target.Width / sprite.Width, target.Height / sprite.Height);
        canvas.Save();
        canvas.ClipRect(SKRect.Inflate(target, bleed, bleed));
        // The separate layer confines the erasing to the sprite. Without it, DstIn would also
        // erase what is already on the canvas.
        canvas.SaveLayer();
        sprite.Draw(canvas, target, tint);
        canvas.DrawPaint(glow);
        canvas.DrawPaint(cut);
        canvas.Restore();
        canvas.Restore();
        (cut.Shader, cut.ColorFilter, glow.Shader, glow.ColorFilter) = (null, null, null, null);
    }

    /// <summary>
    /// Leaves the noise alone, because all instances share it.
    /// </summary>
    public void Dispose()
    {
        cut.Dispose();
        glow.Dispose();
    }

    private static SKColorFilter Filter(Func<float, float> opacity)
    {
        Span<byte> table = stackalloc byte[256];
        Span<byte> same = stackalloc byte[256];
        for (var i = 0; i < 256; i++)
        {
            table[i] = (byte)(Math.Clamp(opacity(i / 255f), 0, 1) * 255);
            same[i] = (byte)i;
        }
        // Only the alpha table changes anything, as the noise is an alpha-only image.
        return SKColorFilter.CreateTable(table, same, same, same);
    }

    /// <summary>
    /// Soft spots, in an image that can be repeated without a seam. Each level of brightness covers the same area, so the picture disappears at an
    /// even pace.
    /// </summary>
    private static SKImage MakeNoise()
    {
        var random = new Random(5);
        var heights = new float[Side * Side];
        for (var (cells, weight) = (32, 1f); cells <= 128; cells *= 2, weight /= 2)
        {
            var grid = new float[cells * cells];
            foreach (ref var corner in grid.AsSpan()) corner = random.NextSingle() * weight;
            // With 32 cells, pixel 260 (column 4, row 1) lies at 0.5, 0.125 in the grid.
            for (var i = 0; i < heights.Length; i++) heights[i] += Between(grid, cells, i % Side * cells / (float)Side, i / Side * cells / (float)Side);
        }
        var order = new int[heights.Length];
        for (var i = 0; i < order.Length; i++) order[i] = i;
        Array.Sort(heights, order);
        var pixels = new byte[order.Length];
        // Each of the 256 values goes to exactly 256 of the 65536 pixels.
        for (var rank = 0; rank < order.Length; rank++) pixels[order[rank]] = (byte)(rank * 256 / order.Length);
        return SKImage.FromPixelCopy(new SKImageInfo(Side, Side, SKColorType.Alpha8, SKAlphaType.Premul), pixels);
    }

    private static float Between(float[] grid, int cells, float x, float y)
    {
        // The last cell wraps to the first corner, which makes the image seamless.
        int left = (int)x, top = (int)y, right = (left + 1) % cells, bottom = (top + 1) % cells;
        float across = Smooth(x - left), down = Smooth(y - top);
        return float.Lerp(
            float.Lerp(grid[top * cells + left], grid[top * cells + right], across),
            float.Lerp(grid[bottom * cells + left], grid[bottom * cells + right], across), down);

        static float Smooth(float t) => t * t * (3 - 2 * t);
    }
}
