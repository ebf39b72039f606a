using System.Runtime.Intrinsics;

namespace Quorvel.Engine;

/// <summary>
/// How loud something is from its first moment on. Struck things ring out by their decay; held ones fall to a share
/// of their loudness, keep it as long as the note is held, and are then released. Times are those of a fall by 60 dB.
/// </summary>
internal readonly struct Envelope(ArtNode node)
{
    /// <summary>e to the power of minus this is 60 dB below 1.</summary>
    private const float Silent = 6.9078f;

    private readonly float attack = Math.Max(0.0001f, node.Number("attack", 0.002f));
    private readonly float decay = Math.Max(0.001f, node.Number("decay", 0.5f));
    private readonly float held = node.Number("held", 0);
    private readonly float release = Math.Max(0.005f, node.Number("release", 0.1f));

    public double Length(double hold) => attack + (held > 0 ? hold + release : decay);

    /// <param name="seconds">Since the note began.</param>
    /// <param name="hold">How long the note is held.</param>
    /// <param name="faster">Overtones ring out sooner: how much, for each of eight.</param>
    public Vector256<float> At(float seconds, float hold, Vector256<float> faster)
    {
        var whole = seconds < attack ? (1 - MathF.Cos(MathF.PI * seconds / attack)) / 2 : 1;
        if (held > 0 && seconds > hold) whole *= MathF.Exp(-Silent * (seconds - hold) / release);
        var fallen = Vector256.Exp(faster * (-Silent * Math.Max(0, seconds - attack) / decay));
        return (Vector256.Create(held) + fallen * (1 - held)) * whole;
    }
}
