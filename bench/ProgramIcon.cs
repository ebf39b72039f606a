/*
 * Writes one icon file from the sprite "crest": a header, a table with one entry per size, and
 * then the PNG pictures in the table's order. The pictures are drawn first, because each entry
 * needs the length of its picture and the offset where it starts.
 */
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>Draws the program's icon for Windows, each size separately, so that it's sharp.</summary>
static class ProgramIcon
{
    private static readonly int[] sizes = [16, 20, 24, 32, 40, 48, 64, 256];

    public static int Write()
    {
        var pictures = Array.ConvertAll(sizes, Draw);
        var path = Path.Combine(SpriteSheet.Root(), "src/Desktop/Quorvel.ico");
        using var file = new BinaryWriter(File.Create(path));
        foreach (var number in (ReadOnlySpan<short>)[0, 1, (short)sizes.Length]) file.Write(number);
        // The header has 6 bytes and each entry 16, so with 8 sizes the first picture starts at
        // 134, and each later one where the one before ends.
        for (var (at, start) = (0, 6 + 16 * sizes.Length); at < sizes.Length; start += pictures[at++].Length)
        {
            // In this format, a size of 256 is written as 0.
            file.Write([(byte)sizes[at], (byte)sizes[at], 0, 0, 1, 0, 32, 0]);
            file.Write(pictures[at].Length);
            file.Write(start);
        }
        foreach (var picture in pictures) file.Write(picture);
        Console.WriteLine(path);
        return 0;
    }

    private static byte[] Draw(int size)
    {
        using var surface = SKSurface.Create(new SKImageInfo(size, size));
        SpriteSheet.Read(size / 64f).Get("crest").Draw(surface.Canvas, new SKRect(0, 0, size, size), SKColors.White);
        using var image = surface.Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }
}
