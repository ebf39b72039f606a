namespace Quorvel.Engine;

/// <summary>A tone or noise of a note while it is heard. Each call adds the next part of it.</summary>
/// <param name="length">How long it is heard, in seconds.</param>
internal abstract class Ringing(double length)
{
    /// <summary>
    /// The number of frames in a block. New notes begin, and levels and pitches are worked out again, only between
    /// two blocks. Within a block, levels change evenly.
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
            // The rest that is cut off at the end is too quiet to hear, but a sudden step there could be heard, so the last block fades out.
            AddBlock(left.Slice(at, Block), right.Slice(at, Block), last: Over);
        }
    }

    /// <summary>Adds a block. <see cref="Seconds"/> is the time at its end.</summary>
    protected abstract void AddBlock(Span<float> left, Span<float> right, bool last);
}
