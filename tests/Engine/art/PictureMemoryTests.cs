/*
 * Checks that PictureMemory.Make hands out zeroed memory and takes none from an image that is
 * still in use. A red image stays alive while bitmaps of the same size are made, painted blue and
 * disposed of.
 */
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Tests;

public class PictureMemoryTests
{
    private static readonly SKImageInfo Size = new(300, 300);

    [Fact]
    public void New_pictures_are_empty_and_dont_overwrite_pictures_that_are_still_shown()
    {
        using var shown = Red();
        for (var time = 0; time < 3; time++)
        {
            using var picture = PictureMemory.Make(Size);
            Assert.False(picture.GetPixelSpan().ContainsAnyExcept((byte)0));
            // Leaves bytes other than 0 behind, so the next round notices memory that is reused
            // without being cleared.
            picture.Erase(SKColors.Blue);
        }
        using var pixels = shown.PeekPixels();
        Assert.Equal(SKColors.Red, pixels.GetPixelColor(150, 150));
    }

    /// <summary>Makes a red image. It remains valid after its bitmap has been disposed of.</summary>
    private static SKImage Red()
    {
        using var picture = PictureMemory.Make(Size);
        picture.Erase(SKColors.Red);
        // FromBitmap shares the pixels of an immutable bitmap and would copy those of any other.
        picture.SetImmutable();
        return SKImage.FromBitmap(picture);
    }
}
