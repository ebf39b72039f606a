namespace Quorvel.Engine;

/// <summary>
/// Keeps the sum of many sounds within the range that a sound device can play. It looks a moment ahead and lowers the loudness gradually
/// before it gets too high, so that nothing is distorted or cut off.
/// </summary>
internal sealed class Limiter
{
    /// <summary>The number of samples in a part, which is 2 ms of stereo sound. The limiter delays everything by one part.</summary>
    public const int Part = Mixer.Rate / 500 * 2;

    private const float Highest = 0.97f;

    /// <summary>The most by which the level rises in each part, so that full loudness comes back within a third of a second.</summary>
    private const float Rise = 0.006f;

    private float[] waiting = new float[Part];
    private float allowed = 1;
    private float level = 1;

    /// <summary>Receives the next part of the sound and returns the previous one.</summary>
    public float[] Pass(float[] coming)
    {
        var loudest = 0f;
        foreach (var sample in coming) loudest = Math.Max(loudest, Math.Abs(sample));
        var ahead = loudest > Highest ? Highest / loudest : 1;
        // Within each part, the level glides from its old value to the next. Both are low enough for the part's loudest sample, so nothing is too loud.
        var next = Math.Min(Math.Min(allowed, ahead), level + Rise);
        var part = waiting;
        if (level < 1 || next < 1)
            for (var i = 0; i < Part; i++) part[i] *= level + (next - level) * (i >> 1) * (2f / Part);
        (waiting, allowed, level) = (coming, ahead, next);
        return part;
    }
}
