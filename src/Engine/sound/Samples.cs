namespace Quorvel.Engine;

/// <summary>Sound as the mixer plays it: <see cref="Mixer.Rate"/> frames a second, each of one sample or of a left and a right one.</summary>
public sealed class Samples(short[] data, int channels)
{
    public short[] Data { get; } = data;

    public int Channels { get; } = channels;

    public int Frames => Data.Length / Channels;

    /// <summary>Rounds to 16 bits; what is too loud is cut off.</summary>
    public static Samples From(ReadOnlySpan<float> data, int channels)
    {
        var rounded = new short[data.Length];
        for (var i = 0; i < data.Length; i++) rounded[i] = (short)Math.Clamp(MathF.Round(data[i] * short.MaxValue), short.MinValue, short.MaxValue);
        return new Samples(rounded, channels);
    }
}
