namespace Quorvel.Tests;

public static class Garbage
{
    /// <summary>
    /// The bytes that the work allocates each time. Collections and compilations for other tests disturb the count now and then,
    /// so the least of a few runs holds; the first of them warms up.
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
