using System.Runtime.InteropServices;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// The memory that the garbage collector doesn't manage. It holds all pictures. When pictures are freed, Linux gets a part of their memory
/// back only on request. Other systems get all of it back by themselves.
/// </summary>
public static class NativeMemory
{
    /// <summary>The number of the option that limits how many heaps the threads may have.</summary>
    private const int MostHeaps = -8;

    /// <summary>
    /// Call this when the program starts. Otherwise each thread that draws has its own heap, and no other thread can use the free memory in it.
    /// </summary>
    public static void Share() => Try(static () => mallopt(MostHeaps, 2));

    public static void GiveBack()
    {
        SKGraphics.PurgeAllCaches();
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
            // Some Linux systems have a different C library, without these functions.
        }
    }

    [DllImport("libc")]
    private static extern int mallopt(int option, int value);

    [DllImport("libc")]
    private static extern int malloc_trim(nint kept);
}
