/*
 * Decodes Ogg and MP3 bytes with NVorbis and NLayer. The constructors open a decoder only to learn
 * the length, and each Render decodes the bytes again from a new stream. It calls the subclass's
 * Read, which wraps its decoder in a delegate. Convert pulls blocks through that delegate until it
 * returns 0, then resamples and rounds the result.
 */
namespace Quorvel.Engine;

/// <summary>A recorded sound. It may have any sample rate, and is converted to the sample rate of the mixer.</summary>
internal abstract class RecordedFile(byte[] bytes) : SoundContent
{
    public override Samples Render()
    {
        using var stream = new MemoryStream(bytes, writable: false);
        return Read(stream);
    }

    protected abstract Samples Read(Stream stream);

    /// <summary>Reads the whole file, but no more than its first two channels.</summary>
    protected static Samples Convert(Func<float[], int> read, int channels, int rate)
    {
        var block = new float[channels * 4096];
        var kept = Math.Min(channels, 2);
        var all = new List<float>();
        // Samples are interleaved, so i moves by a whole frame. With 6 channels, samples 0 and 1
        // of each frame are kept and 2 to 5 skipped. An incomplete frame at the end of a block is
        // dropped.
        for (var got = read(block); got > 0; got = read(block))
            for (var i = 0; i + channels <= got; i += channels)
                for (var channel = 0; channel < kept; channel++) all.Add(block[i + channel]);
        return Samples.From(Resampler.Convert(all.ToArray(), kept, rate, Mixer.Rate), kept);
    }
}

internal sealed class OggFile : RecordedFile
{
    public OggFile(byte[] bytes) : base(bytes)
    {
        using var reader = new NVorbis.VorbisReader(new MemoryStream(bytes, writable: false));
        Length = reader.TotalTime.TotalSeconds;
    }

    public override double Length { get; }

    protected override Samples Read(Stream stream)
    {
        // Render disposes of the stream, so the reader leaves it open.
        using var reader = new NVorbis.VorbisReader(stream, closeOnDispose: false);
        return Convert(block => reader.ReadSamples(block, 0, block.Length), reader.Channels, reader.SampleRate);
    }
}

internal sealed class Mp3File : RecordedFile
{
    public Mp3File(byte[] bytes) : base(bytes)
    {
        using var file = new NLayer.MpegFile(new MemoryStream(bytes, writable: false));
        Length = file.Duration.TotalSeconds;
    }

    public override double Length { get; }

    protected override Samples Read(Stream stream)
    {
        using var file = new NLayer.MpegFile(stream);
        return Convert(block => file.ReadSamples(block, 0, block.Length), file.Channels, file.SampleRate);
    }
}
