namespace Quorvel.Engine;

/// <summary>One ingredient of a note while it is heard: each call adds what comes next.</summary>
/// <param name="length">In seconds.</param>
internal abstract class Ringing(double length)
{
    /// <summary>After how many frames new notes can begin, and levels and pitches are worked out anew; in between, levels change evenly.</summary>
    public const int Block = 32;

    private int blocks;

    /// <summary>How loud it is for this ear.</summary>
    public float Left { get; init; } = 1;

    public float Right { get; init; } = 1;

    public bool Over => Seconds >= length;

    /// <summary>The time since the note began.</summary>
    protected float Seconds => (float)blocks * Block / Mixer.Rate;

    /// <summary>The length of both sides must be a multiple of <see cref="Block"/>.</summary>
    public void AddTo(Span<float> left, Span<float> right)
    {
        for (var at = 0; at < left.Length && !Over; at += Block)
        {
            blocks++;
            // What is cut off at the end is too quiet to hear, but a sudden step there wouldn't be.
            AddBlock(left.Slice(at, Block), right.Slice(at, Block), last: Over);
        }
    }

    /// <summary><see cref="Seconds"/> is the time at the block's end.</summary>
    protected abstract void AddBlock(Span<float> left, Span<float> right, bool last);
}
