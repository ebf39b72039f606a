namespace Quorvel.Engine;

/// <summary>One thing of a note while it is heard: each call adds what comes next.</summary>
/// <param name="length">In seconds.</param>
internal abstract class Ringing(double length)
{
    /// <summary>Notes begin, and their levels and pitches are worked out anew, after so many frames; between, levels go straight.</summary>
    public const int Block = 32;

    private int blocks;

    /// <summary>How loud it is for each ear.</summary>
    public float Left { get; init; } = 1;

    public float Right { get; init; } = 1;

    public bool Over => Seconds >= length;

    /// <summary>Since the note began.</summary>
    protected float Seconds => (float)blocks * Block / Mixer.Rate;

    /// <summary>Both sides have the length of some blocks.</summary>
    public void AddTo(Span<float> left, Span<float> right)
    {
        for (var at = 0; at < left.Length && !Over; at += Block)
        {
            blocks++;
            // What is cut off at the end is too quiet to hear, but a step there isn't.
            AddBlock(left.Slice(at, Block), right.Slice(at, Block), last: Over);
        }
    }

    /// <summary><see cref="Seconds"/> tells the time at the block's end.</summary>
    protected abstract void AddBlock(Span<float> left, Span<float> right, bool last);
}
