using System.Runtime.Intrinsics;

namespace Quorvel.Engine;

/// <summary>
/// How the loudness of a tone changes over time. It rises for "attack" seconds. After that, a tone that can't be held, like a bell's, fades away.
/// A tone that can be held fades to a share of its loudness ("held"), stays there until the note is released, and then fades away, too.
/// "decay" and "release" are the seconds that it takes to fade by 60 dB, before and after the note is released.
/// </summary>
internal readonly struct Envelope(ArtNode node)
{
    /// <summary>e to the power of -6.9078 is a fall by 60 dB.</summary>
    private const float Silent = 6.9078f;

    private readonly float attack = Math.Max(0.0001f, node.Number("attack", 0.002f));
    private readonly float decay = Math.Max(0.001f, node.Number("decay", 0.5f));
    private readonly float held = node.Number("held", 0);
    private readonly float release = Math.Max(0.005f, node.Number("release", 0.1f));

    public double Length(double hold) => attack + (held > 0 ? hold + release : decay);

    /// <param name="seconds">The time since the note began.</param>
    /// <param name="hold">The seconds for which the note is held.</param>
    /// <param name="faster">How many times faster each of the eight partials fades than the first one.</param>
    public Vector256<float> At(float seconds, float hold, Vector256<float> faster)
    {
        var whole = seconds < attack ? (1 - MathF.Cos(MathF.PI * seconds / attack)) / 2 : 1;
        if (held > 0 && seconds > hold) whole *= MathF.Exp(-Silent * (seconds - hold) / release);
        var fallen = Vector256.Exp(faster * (-Silent * Math.Max(0, seconds - attack) / decay));
        return (Vector256.Create(held) + fallen * (1 - held)) * whole;
    }
}
