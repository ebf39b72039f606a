namespace Quorvel.Engine;

/// <summary>
/// A note: when it begins and how long it is held, in seconds, its pitch in Hz, and how far to the left or right it is heard, from -1 to 1.
/// </summary>
internal readonly record struct Note(Instrument Instrument, double At, double Pitch, double Hold, float Level, float Pan);

/// <summary>Plays a list of notes, which must be sorted by time. Each call computes the next part of the sound.</summary>
internal sealed class Performance(IReadOnlyList<Note> notes, float room)
{
    private readonly List<Ringing> ringing = [];
    private readonly Room? leftRoom = room > 0 ? new(room, wider: 0) : null, rightRoom = room > 0 ? new(room, wider: 23) : null;
    private int next;
    private long frames;

    /// <summary>The time since the performance began.</summary>
    public double Seconds => (double)frames / Mixer.Rate;

    /// <summary>
    /// Adds the next part of the sound. Both arrays must be cleared before, and their length must be a multiple of <see cref="Ringing.Block"/>.
    /// </summary>
    public void Next(Span<float> left, Span<float> right)
    {
        for (var at = 0; at < left.Length; at += Ringing.Block)
        {
            Begin();
            frames += Ringing.Block;
            for (var i = ringing.Count - 1; i >= 0; i--)
            {
                ringing[i].AddTo(left.Slice(at, Ringing.Block), right.Slice(at, Ringing.Block));
                if (ringing[i].Over) ringing.RemoveAt(i);
            }
        }
        leftRoom?.AddTo(left);
        rightRoom?.AddTo(right);
    }

    /// <summary>Skips a number of frames that nobody hears, which costs nothing.</summary>
    public void Pass(int count)
    {
        frames += count;
        ringing.Clear();
        while (next < notes.Count && notes[next].At < Seconds) next++;
    }

    private void Begin()
    {
        for (; next < notes.Count && notes[next].At <= Seconds; next++)
        {
            var note = notes[next];
            note.Instrument.Begin(note.Pitch, note.Hold, note.Level * (1 - note.Pan), note.Level * (1 + note.Pan), ringing);
        }
    }
}
