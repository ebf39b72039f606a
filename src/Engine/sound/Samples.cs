namespace Quorvel.Engine;

/// <summary>
/// A sound in the form in which the mixer plays it: <see cref="Mixer.Rate"/> frames a second, each with one sample or with a left and a right one.
/// </summary>
public class Samples(short[] data, int channels)
{
    public short[] Data { get; } = data;

    public int Channels { get; } = channels;

    public int Frames => Data.Length / Channels;

    /// <summary>How much the pitch may differ each time the sound is played, as a share of the pitch.</summary>
    public float Varies { get; private init; }

    /// <summary>In seconds.</summary>
    internal virtual double Length => (double)Frames / Mixer.Rate;

    /// <summary>True for a short sound, such as an effect. It belongs to one moment, so it isn't continued after a pause.</summary>
    internal bool IsBrief => Length < 10;

    /// <summary>Returns the samples for a voice that starts to play this sound. Computed music gives each voice samples of its own.</summary>
    internal virtual Samples Begin() => this;

    /// <summary>Computes the next samples, in place of those that have been played. Returns false at the end of the sound.</summary>
    /// <param name="heard">False when nobody hears the next samples, so they needn't be computed.</param>
    internal virtual bool GoOn(bool heard) => false;

    /// <summary>Rounds samples to 16 bits. Those that are too loud are clipped.</summary>
    public static Samples From(ReadOnlySpan<float> data, int channels, float varies = 0)
    {
        var rounded = new short[data.Length];
        for (var i = 0; i < data.Length; i++) rounded[i] = Round(data[i]);
        return new Samples(rounded, channels) { Varies = varies };
    }

    protected static short Round(float sample) => (short)Math.Clamp(MathF.Round(sample * short.MaxValue), short.MinValue, short.MaxValue);
}
