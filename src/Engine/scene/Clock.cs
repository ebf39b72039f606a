namespace Quorvel.Engine;

/// <summary>
/// The stage's time, moved by the window's loop or by a test's hand. Game frames come 30 times a second and fixed steps
/// every 0.02 seconds, whatever the display does.
/// </summary>
public sealed class Clock
{
    public const double FrameLength = 1.0 / 30;
    public const double FixedLength = 0.02;

    /// <summary>The most seconds that one advance counts for, so that the game doesn't leap after the program was held up.</summary>
    public const double LongestAdvance = 0.15;

    /// <summary>Seconds since the start, never slowed.</summary>
    public double Seconds { get; internal set; }

    /// <summary>Speed of effects; clocks, countdowns and the link ignore it.</summary>
    public float Scale { get; set; } = 1;

    /// <summary>Seconds that this frame counts for effects.</summary>
    public float Step => (float)FrameLength * Scale;

    /// <summary>Seconds that this frame counts for everything that must keep true time.</summary>
    public float TrueStep => (float)FrameLength;

    public float FixedStep => (float)FixedLength;

    public long Frames { get; internal set; }

    /// <summary>True for frames in which slow things move: nobody would see more steps. All of them move at once, and the window may rest in between.</summary>
    public bool IsCalmFrame => Frames % CalmPause == 0;

    /// <summary>Frames from one calm frame to the next: two, or four while the player does nothing.</summary>
    public int CalmPause { get; internal set; } = 2;
}
