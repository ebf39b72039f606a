using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// Everything that lies behind the foreground, as a picture of its own. What opens, moves and closes in front of it is drawn over a copy: the city needn't be
/// drawn anew for that.
/// </summary>
internal sealed class Backdrop : IDisposable
{
    private readonly SKBitmap pixels;

    public Backdrop(SKSizeI size)
    {
        pixels = PictureMemory.Make(new SKImageInfo(size.Width, size.Height, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));
        Canvas = new SKCanvas(pixels);
        // This shares the pixels, and so shows what is drawn later.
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
