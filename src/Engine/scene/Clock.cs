namespace Quorvel.Engine;

/// <summary>
/// The stage's time, moved by the window's loop or by a test's hand. Game frames come 30 times a second and fixed steps
/// every 0.02 seconds, whatever the display does.
/// </summary>
public sealed class Clock
{
    public const double FrameLength = 1.0 / 30;
    public const double FixedLength = 0.02;

    /// <summary>One advance never counts for more, so a stalled program doesn't leap.</summary>
    public const double LongestAdvance = 0.15;

    /// <summary>Seconds since the start, never slowed.</summary>
    public double Seconds { get; internal set; }

    /// <summary>Speed of effects; clocks, countdowns and the link don't heed it.</summary>
    public float Scale { get; set; } = 1;

    /// <summary>Seconds that this frame counts for effects.</summary>
    public float Step => (float)FrameLength * Scale;

    /// <summary>Seconds that this frame counts for everything that must keep true time.</summary>
    public float TrueStep => (float)FrameLength;

    public float FixedStep => (float)FixedLength;

    public long Frames { get; internal set; }

    /// <summary>What moves so slowly that nobody sees more does so in these frames. All of it moves at once, and the window may rest between.</summary>
    public bool IsCalmFrame => Frames % CalmPause == 0;

    /// <summary>Frames from one of them to the next: two, or four while the player does nothing.</summary>
    public int CalmPause { get; internal set; } = 2;
}
