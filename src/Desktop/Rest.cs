using System.Diagnostics;
using Quorvel.Engine;

namespace Quorvel.Desktop;

/// <summary>
/// Returns free memory to the system when the player has done nothing for a few seconds. A lot of memory becomes free after the game has
/// loaded, and after it has shown screens and maps.
/// </summary>
internal sealed class Rest(Stage stage, Loop loop, Speaker speaker)
{
    private static readonly TimeSpan Calm = TimeSpan.FromSeconds(4), Pause = TimeSpan.FromMinutes(2);

    /// <summary>
    /// After this many newly allocated bytes, memory is given back again even before the usual pause is over. Opening many screens allocates
    /// that much. Giving memory back halts the program briefly, which nobody notices while nothing moves.
    /// </summary>
    private const long Much = 16 << 20;

    private long? last;
    private long made;

    /// <summary>Call this between two turns of the loop.</summary>
    public void TakeIfDue()
    {
        if (loop.Calm < Calm || (last is { } before && Stopwatch.GetElapsedTime(before) < Pause && !(stage.Rests && GC.GetTotalAllocatedBytes() - made > Much))) return;
        speaker.PlayAlone(Collector.GiveBack);
        (last, made) = (Stopwatch.GetTimestamp(), GC.GetTotalAllocatedBytes());
    }
}
