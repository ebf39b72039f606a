namespace Quorvel.Tests;

public static class Garbage
{
    /// <summary>
    /// How many bytes the work allocates. Garbage collections and compilations for other tests disturb the count now and then, so the lowest of a few
    /// runs is returned. The first run warms up.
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
