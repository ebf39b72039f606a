using System.Diagnostics;
using Quorvel.Engine;

namespace Quorvel.Desktop;

/// <summary>When the player leaves the game alone for some seconds, it gives back the memory that loading, screens and maps have left free.</summary>
internal sealed class Rest(Stage stage, Loop loop, Speaker speaker)
{
    private static readonly TimeSpan Calm = TimeSpan.FromSeconds(4), Pause = TimeSpan.FromMinutes(2);

    /// <summary>Bytes that are worth a pause. Opening many screens leaves this much behind, and while nothing moves, nobody notices that the program stands still.</summary>
    private const long Much = 16 << 20;

    private long? last;
    private long made;

    /// <summary>Call this between the loop's turns.</summary>
    public void TakeIfDue()
    {
        if (loop.Calm < Calm || (last is { } before && Stopwatch.GetElapsedTime(before) < Pause && !(stage.Rests && GC.GetTotalAllocatedBytes() - made > Much))) return;
        speaker.PlayAlone(Collector.GiveBack);
        (last, made) = (Stopwatch.GetTimestamp(), GC.GetTotalAllocatedBytes());
    }
}
