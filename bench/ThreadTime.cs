using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Quorvel.Bench;

/// <summary>
/// How long the processor has worked for this thread, in milliseconds. This time hardly depends on what else the machine does. On systems other
/// than Linux, it includes the time that the thread spends waiting.
/// </summary>
static class ThreadTime
{
    private const int OfThisThread = 3;

    public static double Now
    {
        get
        {
            if (!OperatingSystem.IsLinux()) return Stopwatch.GetElapsedTime(0).TotalMilliseconds;
            GetTime(OfThisThread, out var time);
            return time.Seconds * 1e3 + time.Nanoseconds / 1e6;
        }
    }

    [DllImport("libc", EntryPoint = "clock_gettime")]
    private static extern int GetTime(int clock, out Time time);

    private struct Time
    {
        public nint Seconds, Nanoseconds;
    }
}
