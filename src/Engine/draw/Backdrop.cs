using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// A picture of everything behind the foreground. Windows that open, move and close in front of it are drawn over a copy, so that the city
/// doesn't have to be redrawn each time.
/// </summary>
internal sealed class Backdrop : IDisposable
{
    private readonly SKBitmap pixels;

    public Backdrop(SKSizeI size)
    {
        pixels = PictureMemory.Make(new SKImageInfo(size.Width, size.Height, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));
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
