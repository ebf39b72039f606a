namespace Quorvel.Engine;

/// <summary>Has garbage collected while the program waits anyway. Left to itself, the collector may stop all threads in the middle of a frame.</summary>
public static class Collector
{
    /// <summary>Bytes since the last collection. With fewer, another isn't worth it, and the collector doesn't begin by itself yet.</summary>
    private const long Much = 2 << 20;

    /// <summary>Bytes since the last frame. With more, work is going on: what it still needs would be moved about, not freed.</summary>
    private const long Busy = 100_000;

    /// <summary>Milliseconds that a collection usually needs, with some to spare.</summary>
    private const int Enough = 5;

    private static long collected, seen;

    /// <summary>Call this before each wait for the next frame, on the main thread.</summary>
    public static void BeforeWait(int milliseconds)
    {
        var made = GC.GetTotalAllocatedBytes();
        var isBusy = made - seen > Busy;
        seen = made;
        if (isBusy || milliseconds < Enough || made - collected < Much) return;
        GC.Collect(0);
        collected = made;
    }

    /// <summary>
    /// Gives free memory back to the system. All threads stand still for a tenth of a second: for moments in which the player does nothing.
    /// </summary>
    public static void GiveBack()
    {
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        collected = GC.GetTotalAllocatedBytes();
        // Pictures that nobody has freed lie outside of the collector's heap.
        GC.WaitForPendingFinalizers();
        NativeMemory.GiveBack();
    }
}
