namespace Quorvel.Tests;

public static class Garbage
{
    /// <summary>
    /// Returns how many bytes the work allocates. Garbage collections and compilations sometimes raise the count, so the work runs up to six times, and
    /// the lowest count is returned.
    /// </summary>
    public static long Of(Action work)
    {
        var least = long.MaxValue;
        for (var run = 0; run < 6 && least > 0; run++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            work();
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        return least;
    }
}
