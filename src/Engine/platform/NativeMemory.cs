using System.Runtime.InteropServices;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>The memory outside of the program's own heap, in which all pictures lie. Linux keeps much of it when it is free; other systems don't.</summary>
public static class NativeMemory
{
    /// <summary>The number of an option: how many heaps threads may have.</summary>
    private const int MostHeaps = -8;

    /// <summary>To be called at the start. Else each thread that paints has a heap of its own, and its free room serves no other.</summary>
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
