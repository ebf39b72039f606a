using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// A copy of a picture in another color. Without a graphics card, making such a copy is ten times as fast as coloring the picture while drawing it.
/// </summary>
internal sealed class TintedPicture : IDisposable
{
    private readonly SKImage original;
    private readonly SKPixmap source;
    private readonly SKBitmap pixels;
    private readonly SKImage image;
    private SKColor tint = SKColors.White;

    public TintedPicture(SKImage original)
    {
        this.original = original;
        source = original.PeekPixels();
        pixels = new SKBitmap(source.Info);
        source.GetPixelSpan<byte>().CopyTo(pixels.GetPixelSpan());
        // An image shares the memory of its bitmap only if the bitmap is marked as immutable. Multiply still writes to that memory.
        pixels.SetImmutable();
        image = SKImage.FromBitmap(pixels);
    }

    /// <summary>The picture in the given color. The result is valid only until this is called with another color.</summary>
    public SKImage In(SKColor wanted)
    {
        if (tint != wanted) Multiply(tint = wanted);
        return image;
    }

    public void Dispose()
    {
        image.Dispose();
        pixels.Dispose();
        source.Dispose();
    }

    private void Multiply(SKColor by)
    {
        var blueFirst = source.ColorType == SKColorType.Bgra8888;
        // The factor for each color channel, in 256ths. A full channel (255) gets the factor 256, which leaves the pixels as they are.
        ReadOnlySpan<ushort> parts = [(ushort)((blueFirst ? by.Blue : by.Red) + 1), (ushort)(by.Green + 1), (ushort)((blueFirst ? by.Red : by.Blue) + 1), 256];
        Span<ushort> repeated = stackalloc ushort[Vector<ushort>.Count];
        for (var i = 0; i < repeated.Length; i++) repeated[i] = parts[i & 3];
        var factors = new Vector<ushort>(repeated);

        ReadOnlySpan<byte> from = source.GetPixelSpan<byte>();
        Span<byte> to = pixels.GetPixelSpan();
        var wide = MemoryMarshal.Cast<byte, Vector<byte>>(from);
        var result = MemoryMarshal.Cast<byte, Vector<byte>>(to);
        for (var i = 0; i < wide.Length; i++)
        {
            Vector.Widen(wide[i], out var low, out var high);
            result[i] = Vector.Narrow(low * factors >> 8, high * factors >> 8);
        }
        for (var i = wide.Length * Vector<byte>.Count; i < from.Length; i++) to[i] = (byte)(from[i] * parts[i & 3] >> 8);
        GC.KeepAlive(original);
    }
}
