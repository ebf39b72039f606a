using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>A few rectangles, in pixels, that mark parts of a picture. Rectangles that are close together are joined.</summary>
internal sealed class Places
{
    private const int Most = 10;

    /// <summary>Drawing this many more pixels costs as much as drawing one more part.</summary>
    private const long Worth = 4000;

    private readonly SKRectI[] all = new SKRectI[Most + 1];
    private int count;

    public ReadOnlySpan<SKRectI> All => all.AsSpan(0, count);

    public void Clear() => count = 0;

    public void Add(SKRectI place)
    {
        if (place.IsEmpty) return;
        for (var at = 0; at < count; at++)
        {
            if (Waste(all[at], place) > Worth) continue;
            Join(at, place);
            return;
        }
        all[count++] = place;
        if (count > Most) JoinTwo();
    }

    private void Join(int at, SKRectI place)
    {
        var joined = SKRectI.Union(all[at], place);
        if (joined == all[at]) return;
        all[at] = all[--count];
        // The joined part may now be close to others.
        Add(joined);
    }

    private void JoinTwo()
    {
        var (first, second, least) = (0, 1, long.MaxValue);
        for (var i = 0; i < count; i++)
            for (var k = i + 1; k < count; k++)
                if (Waste(all[i], all[k]) is var waste && waste < least) (first, second, least) = (i, k, waste);
        var place = all[second];
        all[second] = all[--count];
        Join(first, place);
    }

    /// <summary>How many pixels would be drawn unnecessarily if the two parts were joined.</summary>
    private static long Waste(SKRectI one, SKRectI other) => Pixels(SKRectI.Union(one, other)) - Pixels(one) - Pixels(other);

    private static long Pixels(SKRectI place) => (long)place.Width * place.Height;
}
