using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// A picture of everything behind the foreground. When a window opens, moves or closes, what is behind it is copied from this picture, so that
/// the city doesn't have to be drawn again.
/// </summary>
internal sealed class Backdrop : IDisposable
{
    private readonly SKBitmap pixels;

    public Backdrop(SKSizeI size)
    {
        pixels = new SKBitmap(new SKImageInfo(size.Width, size.Height, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));
        Canvas = new SKCanvas(pixels);
        // The image shares the pixels of the bitmap, so it also shows what is drawn later.
        using var shared = pixels.PeekPixels();
        Image = SKImage.FromPixels(shared);
    }

    public SKSizeI Size => pixels.Info.Size;

    public SKCanvas Canvas { get; }

    public SKImage Image { get; }

    public void Dispose()
    {
        Image.Dispose();
        Canvas.Dispose();
        pixels.Dispose();
    }
}
