using System.Runtime.InteropServices;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>The memory outside of the program's own heap, where all pictures are. Linux doesn't take all of it back when it is free; other systems do.</summary>
public static class NativeMemory
{
    /// <summary>The number of an option: how many heaps threads may have.</summary>
    private const int MostHeaps = -8;

    /// <summary>Call this at the start. Otherwise each thread that paints has a heap of its own, whose free room no other thread can use.</summary>
    public static void Share() => Try(static () => mallopt(MostHeaps, 2));

    public static void GiveBack()
    {
        SKGraphics.PurgeAllCaches();
        PictureMemory.GiveBack();
        Try(static () => malloc_trim(0));
    }

    private static void Try(Func<int> call)
    {
        if (!OperatingSystem.IsLinux()) return;
        try
        {
            call();
        }
        catch (EntryPointNotFoundException)
        {
            // Some Linux systems have another heap.
        }
    }

    [DllImport("libc")]
    private static extern int mallopt(int option, int value);

    [DllImport("libc")]
    private static extern int malloc_trim(nint kept);
}
