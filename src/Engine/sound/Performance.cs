namespace Quorvel.Engine;

/// <summary>
/// A note. "At" is when it begins and "Hold" how long it is held, both in seconds. "Pitch" is in Hz, and "Pan" goes from -1 (left) to 1 (right).
/// </summary>
internal readonly record struct Note(Instrument Instrument, double At, double Pitch, double Hold, float Level, float Pan);

/// <summary>Plays a list of notes, which must be sorted by time.</summary>
internal sealed class Performance(IReadOnlyList<Note> notes, float room)
{
    private readonly List<Ringing> ringing = [];
    private readonly Room? leftRoom = room > 0 ? new(room, wider: 0) : null, rightRoom = room > 0 ? new(room, wider: 23) : null;
    private int next;
    private long frames;

    /// <summary>The time since the performance began.</summary>
    public double Seconds => (double)frames / Mixer.Rate;

    /// <summary>
    /// Computes the next part of the sound. The caller must clear both arrays first, and their length must be a multiple of <see cref="Ringing.Block"/>.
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

    /// <summary>Skips a number of frames that nobody hears, without computing them.</summary>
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
