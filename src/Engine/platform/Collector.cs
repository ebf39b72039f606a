namespace Quorvel.Engine;

/// <summary>
/// Collects garbage while the program is waiting anyway. Otherwise the runtime might do it in the middle of a frame, with all threads halted.
/// </summary>
public static class Collector
{
    /// <summary>
    /// Another collection is worth it only after this many bytes have been allocated since the last one. Before that, the runtime doesn't
    /// start one by itself, either.
    /// </summary>
    private const long Much = 2 << 20;

    /// <summary>
    /// If more bytes than this have been allocated since the last frame, the program is busy, and a collection would only move objects
    /// that are still needed.
    /// </summary>
    private const long Busy = 100_000;

    /// <summary>How many milliseconds a collection usually needs, with some to spare.</summary>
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
    /// Gives free memory back to the system. This halts all threads for a tenth of a second, so call it only while the player does nothing.
    /// </summary>
    public static void GiveBack()
    {
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        collected = GC.GetTotalAllocatedBytes();
        // Pictures that nobody has disposed of keep memory outside the garbage-collected heap until they are finalized.
        GC.WaitForPendingFinalizers();
        NativeMemory.GiveBack();
    }
}
