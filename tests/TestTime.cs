using System.Diagnostics;

namespace Quorvel.Tests;

/// <summary>
/// The time in the tests' worlds. It runs as any time does, but always starts at the same noon, so that what is due at some hour of the day happens
/// in every run or in none. For half an hour from then on, no capital opens.
/// </summary>
public static class TestTime
{
    private static readonly long noon = new DateTimeOffset(2027, 3, 3, 12, 5, 0, TimeSpan.Zero).ToUnixTimeMilliseconds(), start = Stopwatch.GetTimestamp();

    public static long Now => noon + (long)Stopwatch.GetElapsedTime(start).TotalMilliseconds;
}
