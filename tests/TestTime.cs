using System.Diagnostics;

namespace Quorvel.Tests;

/// <summary>
/// The time in the tests' worlds. It runs at normal speed, but starts at the same moment in each run, five past noon. So what is due at some hour of the
/// day happens in every run or in none. No capital opens to attackers in the half hour after that moment, so no banner about it covers a screen.
/// </summary>
public static class TestTime
{
    private static readonly long start = Stopwatch.GetTimestamp();

    /// <summary>The first moment of each run. If a test begins with this as the server's time, it doesn't matter how long the run has already taken.</summary>
    public static long Noon { get; } = new DateTimeOffset(2027, 3, 3, 12, 5, 0, TimeSpan.Zero).ToUnixTimeMilliseconds();

    public static long Now => Noon + (long)Stopwatch.GetElapsedTime(start).TotalMilliseconds;
}
