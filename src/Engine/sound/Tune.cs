namespace Quorvel.Engine;

/// <summary>Music that is computed while it plays, since a whole piece would take more memory than all pictures of a screen.</summary>
internal sealed class Tune(IReadOnlyList<Note> notes, float room, double length, float level) : Samples(new short[Block * 2], 2)
{
    /// <summary>The number of audio frames that are computed at once.</summary>
    private const int Block = 32 * Ringing.Block;

    private readonly Performance performance = new(notes, room);
    private readonly float[] left = new float[Block], right = new float[Block];

    internal override double Length => length;

    internal override Samples Begin() => new Tune(notes, room, length, level);

    internal override bool GoOn(bool heard)
    {
        if (performance.Seconds >= length) return false;
        Array.Clear(left);
        Array.Clear(right);
        if (heard) performance.Next(left, right);
        else performance.Pass(Block);
        for (var i = 0; i < Block; i++) (Data[2 * i], Data[2 * i + 1]) = (Round(left[i] * level), Round(right[i] * level));
        return true;
    }
}
