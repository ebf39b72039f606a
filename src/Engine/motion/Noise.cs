/*
 * Computes gradient noise by blending the slopes of the four grid corners around a point, each
 * picked through a shuffled table that is filled once and then only read.
 */
namespace Quorvel.Engine;

/// <summary>Smooth noise in two dimensions.</summary>
public static class Noise
{
    private static readonly byte[] Shuffled = Shuffle();

    /// <summary>Gradient noise between 0 and 1. The same point always has the same value, and points with whole coordinates have 0.5.</summary>
    public static float Perlin(float x, float y)
    {
        var (left, bottom) = (MathF.Floor(x), MathF.Floor(y));
        var (dx, dy) = (x - left, y - bottom);
        var (ix, iy) = ((int)left, (int)bottom);
        var low = float.Lerp(Slope(ix, iy, dx, dy), Slope(ix + 1, iy, dx - 1, dy), Ease(dx));
        var high = float.Lerp(Slope(ix, iy + 1, dx, dy - 1), Slope(ix + 1, iy + 1, dx - 1, dy - 1), Ease(dx));
        // Four diagonal slopes that point to the middle of a cell blend to 1 there, which gives
        // 1.2072, so the clamp is needed.
        return Math.Clamp(float.Lerp(low, high, Ease(dy)) * 0.7072f + 0.5f, 0, 1);
    }

    private static float Ease(float t) => t * t * t * (t * (t * 6 - 15) + 10);

    /// <summary>
    /// Masking with 255 keeps negative coordinates inside the table, as -1 becomes 255, and repeats
    /// the pattern after 256 cells.
    /// </summary>
    private static float Slope(int x, int y, float dx, float dy) =>
        (Shuffled[(Shuffled[x & 255] + y) & 255] & 7) switch
        {
            0 => dx + dy,
            1 => dx - dy,
            2 => -dx + dy,
            3 => -dx - dy,
            4 => dx * 1.4142135f,
            5 => -dx * 1.4142135f,
            6 => dy * 1.4142135f,
            _ => -dy * 1.4142135f,
        };

    private static byte[] Shuffle()
    {
        var values = new byte[256];
        for (var i = 0; i < 256; i++) values[i] = (byte)i;
        // The fixed seed makes the same table at each start.
        new Random(20).Shuffle(values);
        return values;
    }
}
