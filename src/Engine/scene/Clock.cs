namespace Quorvel.Engine;

/// <summary>
/// The stage's time, which is advanced by the window's loop or by a test. Game frames come 30 times a second and fixed steps every 0.02
/// seconds, no matter how often the monitor refreshes.
/// </summary>
public sealed class Clock
{
    public const double FrameLength = 1.0 / 30;
    public const double FixedLength = 0.02;

    /// <summary>
    /// The most seconds that the stage can advance at once, so that the game doesn't jump ahead after the program was halted for a while.
    /// </summary>
    public const double LongestAdvance = 0.15;

    /// <summary>How many seconds the stage has been running, no matter what <see cref="Scale"/> is.</summary>
    public double Seconds { get; internal set; }

    /// <summary>The speed of effects. Clocks, countdowns and the link to the server ignore it.</summary>
    public float Scale { get; set; } = 1;

    /// <summary>How many seconds a frame lasts for effects.</summary>
    public float Step => (float)FrameLength * Scale;

    /// <summary>How many seconds a frame lasts for everything that must keep the real time.</summary>
    public float TrueStep => (float)FrameLength;

    public float FixedStep => (float)FixedLength;

    public long Frames { get; internal set; }

    /// <summary>
    /// True in the frames in which slow objects move. Nobody would notice if they moved more often. Since all of them
    /// move in the same frames, the window may rest in between.
    /// </summary>
    public bool IsCalmFrame => Frames % CalmPause == 0;

    /// <summary>How many frames there are from one calm frame to the next: two, or four while the player seems to be away.</summary>
    public int CalmPause { get; internal set; } = 2;
}
