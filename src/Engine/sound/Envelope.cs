namespace Quorvel.Engine;

/// <summary>
/// How loud something is from its first moment on. Struck things ring out by their decay; held ones fall to a share
/// of their loudness, keep it as long as the note is held, and are then released. Times are those of a fall by 60 dB.
/// </summary>
internal readonly struct Envelope(ArtNode node)
{
    private readonly double attack = node.Number("attack", 0.002f);
    private readonly double decay = Math.Max(0.001, node.Number("decay", 0.5f));
    private readonly double held = node.Number("held", 0);
    private readonly double release = Math.Max(0.005, node.Number("release", 0.1f));

    public double Length(double hold, double faster = 1) => attack + (held > 0 ? hold + release : decay / faster);

    /// <param name="seconds">Since the note began.</param>
    /// <param name="hold">How long the note is held.</param>
    /// <param name="faster">Overtones ring out sooner.</param>
    public double At(double seconds, double hold, double faster = 1)
    {
        var rise = seconds < attack ? (1 - Math.Cos(Math.PI * seconds / attack)) / 2 : 1;
        var level = held + (1 - held) * Fallen(Math.Max(0, seconds - attack), decay / faster);
        return rise * level * (held > 0 && seconds > hold ? Fallen(seconds - hold, release) : 1);
    }

    private static double Fallen(double seconds, double decay) => Math.Pow(10, -3 * seconds / decay);
}
