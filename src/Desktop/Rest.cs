using System.Diagnostics;
using Quorvel.Engine;

namespace Quorvel.Desktop;

/// <summary>When the player leaves the game alone for some seconds, it gives back the memory that loading, screens and maps have left free.</summary>
internal sealed class Rest(Loop loop, Speaker speaker)
{
    private static readonly TimeSpan Calm = TimeSpan.FromSeconds(4), Pause = TimeSpan.FromMinutes(2);

    private long? last;

    /// <summary>To be called between the loop's turns.</summary>
    public void TakeIfDue()
    {
        if (loop.Calm < Calm || (last is { } before && Stopwatch.GetElapsedTime(before) < Pause)) return;
        speaker.PlayAlone(Collector.GiveBack);
        last = Stopwatch.GetTimestamp();
    }
}
