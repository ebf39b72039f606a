using System.Runtime.InteropServices;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// Memory for pictures that are kept for a while. On Linux, large pictures get their memory directly from the system. In the C library's
/// heap, each picture that is dropped would leave a gap that isn't given back to the system. Other systems don't have this problem.
/// </summary>
public static unsafe class PictureMemory
{
    /// <summary>A picture with at least this many bytes is large. Smaller ones fit into old gaps.</summary>
    private const int Large = 1 << 16;

    /// <summary>
    /// How many bytes of free memory are kept for the next pictures. Getting new memory from the system takes longer than painting a panel.
    /// </summary>
    private const long MostSpare = 12 << 20;

    /// <summary>
    /// Flags for mmap. They ask for private, empty memory to read and write, which the system provides all at once. Page by page, that would
    /// take three times as long.
    /// </summary>
    private const int ReadAndWrite = 3, OwnAndReady = 0x8022;

    private static readonly List<(nint At, int Bytes)> spare = [];
    private static long spareBytes;

    /// <summary>An empty picture.</summary>
    public static SKBitmap Make(SKImageInfo info)
    {
        if (info.BytesSize >= Large && OperatingSystem.IsLinux() && Take(info.BytesSize) is { At: not -1 } room)
        {
            var picture = new SKBitmap();
            picture.InstallPixels(info, room.At, info.RowBytes, static (at, bytes) => Return(at, (int)bytes), room.Bytes);
            return picture;
        }
        var usual = new SKBitmap(info);
        usual.Erase(SKColors.Transparent);
        return usual;
    }

    /// <summary>Returns the spare memory to the system.</summary>
    internal static void GiveBack() => Shrink(0);

    private static (nint At, int Bytes) Take(int bytes)
    {
        (nint At, int Bytes) found = default;
        lock (spare)
        {
            var at = spare.FindLastIndex(room => room.Bytes >= bytes && room.Bytes <= bytes * 5L / 4);
            if (at >= 0)
            {
                found = spare[at];
                spare.RemoveAt(at);
                spareBytes -= found.Bytes;
            }
        }
        if (found.At == 0) return (mmap(0, bytes, ReadAndWrite, OwnAndReady, -1, 0), bytes);
        new Span<byte>((void*)found.At, bytes).Clear();
        return found;
    }

    private static void Return(nint at, int bytes)
    {
        lock (spare)
        {
            spare.Add((at, bytes));
            spareBytes += bytes;
        }
        Shrink(MostSpare);
    }

    private static void Shrink(long most)
    {
        lock (spare)
            while (spareBytes > most)
            {
                munmap(spare[0].At, spare[0].Bytes);
                spareBytes -= spare[0].Bytes;
                spare.RemoveAt(0);
            }
    }

    [DllImport("libc")]
    private static extern nint mmap(nint wanted, nint bytes, int access, int kind, int file, nint offset);

    [DllImport("libc")]
    private static extern int munmap(nint at, nint bytes);
}
