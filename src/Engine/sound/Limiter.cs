namespace Quorvel.Engine;

/// <summary>
/// Keeps the sum of many sounds to what a sound device can play. It looks a moment ahead and turns everything down evenly in time,
/// so that nothing is distorted or cut off.
/// </summary>
internal sealed class Limiter
{
    /// <summary>Samples of both ears in 2 ms, which is how much later the sound comes out.</summary>
    public const int Part = Mixer.Rate / 500 * 2;

    private const float Highest = 0.97f;

    /// <summary>How much louder it becomes again with each part: it is back at full loudness within a third of a second.</summary>
    private const float Rise = 0.006f;

    private float[] waiting = new float[Part];
    private float allowed = 1;
    private float level = 1;

    /// <summary>Takes the next part and returns the one before it.</summary>
    public float[] Pass(float[] coming)
    {
        var loudest = 0f;
        foreach (var sample in coming) loudest = Math.Max(loudest, Math.Abs(sample));
        var ahead = loudest > Highest ? Highest / loudest : 1;
        // Each level is allowed by the parts on both sides of it, and the loudness moves straight from one to the next, so it is never too high.
        var next = Math.Min(Math.Min(allowed, ahead), level + Rise);
        var part = waiting;
        if (level < 1 || next < 1)
            for (var i = 0; i < Part; i++) part[i] *= level + (next - level) * (i >> 1) * (2f / Part);
        (waiting, allowed, level) = (coming, ahead, next);
        return part;
    }
}
