namespace Quorvel.Engine;

/// <summary>Sound as the mixer plays it: <see cref="Mixer.Rate"/> frames a second, each of one sample or of a left and a right one.</summary>
public class Samples(short[] data, int channels)
{
    public short[] Data { get; } = data;

    public int Channels { get; } = channels;

    public int Frames => Data.Length / Channels;

    /// <summary>How much higher or lower it may be each time it is played, as a share of its pitch.</summary>
    public float Varies { get; private init; }

    /// <summary>In seconds.</summary>
    internal virtual double Length => (double)Frames / Mixer.Rate;

    /// <summary>True for a sound that belongs to one moment, as effects do.</summary>
    internal bool IsBrief => Length < 10;

    /// <summary>What a voice plays from the start on.</summary>
    internal virtual Samples Begin() => this;

    /// <summary>Replaces what was played with what comes next; false at the end.</summary>
    /// <param name="heard">False when nobody hears it.</param>
    internal virtual bool GoOn(bool heard) => false;

    /// <summary>Rounds to 16 bits; what is too loud is cut off.</summary>
    public static Samples From(ReadOnlySpan<float> data, int channels, float varies = 0)
    {
        var rounded = new short[data.Length];
        for (var i = 0; i < data.Length; i++) rounded[i] = Round(data[i]);
        return new Samples(rounded, channels) { Varies = varies };
    }

    protected static short Round(float sample) => (short)Math.Clamp(MathF.Round(sample * short.MaxValue), short.MinValue, short.MaxValue);
}
