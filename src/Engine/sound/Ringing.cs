namespace Quorvel.Engine;

/// <summary>A tone or noise that is being played. A note is made up of one or more of them.</summary>
/// <param name="length">How many seconds the tone or noise lasts.</param>
internal abstract class Ringing(double length)
{
    /// <summary>
    /// The number of audio frames in a block. Notes begin only at the start of a block, and levels and pitches are computed once for each block.
    /// Within a block, levels change evenly.
    /// </summary>
    public const int Block = 32;

    private int blocks;

    /// <summary>The loudness for the left ear.</summary>
    public float Left { get; init; } = 1;

    public float Right { get; init; } = 1;

    public bool Over => Seconds >= length;

    /// <summary>The time since the note began.</summary>
    protected float Seconds => (float)blocks * Block / Mixer.Rate;

    /// <summary>Adds the next part of the sound. The length of both arrays must be a multiple of <see cref="Block"/>.</summary>
    public void AddTo(Span<float> left, Span<float> right)
    {
        for (var at = 0; at < left.Length && !Over; at += Block)
        {
            blocks++;
            // At its end, the sound can hardly be heard, but cutting it off would still cause a click, so the last block fades out.
            AddBlock(left.Slice(at, Block), right.Slice(at, Block), last: Over);
        }
    }

    /// <summary>Adds a block. <see cref="Seconds"/> is the time at its end.</summary>
    protected abstract void AddBlock(Span<float> left, Span<float> right, bool last);
}
