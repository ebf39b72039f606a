using System.Globalization;

namespace Quorvel.Engine;

/// <summary>
/// The notes of a key such as "D dorian". "1" is its first note, "3" its third one, "b7" its lowered seventh, "1'" the first note an octave
/// higher, and "5," the fifth note an octave lower.
/// </summary>
internal sealed class Scale
{
    private static readonly Dictionary<string, int[]> Kinds = new()
    {
        ["major"] = [0, 2, 4, 5, 7, 9, 11],
        ["minor"] = [0, 2, 3, 5, 7, 8, 10],
        ["dorian"] = [0, 2, 3, 5, 7, 9, 10],
        ["mixolydian"] = [0, 2, 4, 5, 7, 9, 10],
        ["pentatonic"] = [0, 2, 4, 7, 9],
    };

    private readonly int first;
    private readonly int[] steps;

    private Scale(int first, int[] steps) => (this.first, this.steps) = (first, steps);

    /// <summary>Returns null if there is no such key.</summary>
    public static Scale? Parse(string text)
    {
        var parts = text.Split(' ');
        var note = "C.D.EF.G.A.B".IndexOf(parts[0][..Math.Min(1, parts[0].Length)], StringComparison.Ordinal);
        if (parts.Length != 2 || parts[0] is "" or "." || note < 0 || !Kinds.TryGetValue(parts[1], out var steps)) return null;
        return parts[0][1..] switch
        {
            "" => new Scale(note, steps),
            "#" => new Scale(note + 1, steps),
            "b" => new Scale(note - 1, steps),
            _ => null,
        };
    }

    /// <summary>The pitch of a note in Hz, or null if the text isn't a note.</summary>
    public double? Pitch(string note, int octave)
    {
        var shift = 0;
        while (note.Length > 0 && note[0] is '#' or 'b')
        {
            shift += note[0] == '#' ? 1 : -1;
            note = note[1..];
        }
        while (note.Length > 0 && note[^1] is '\'' or ',')
        {
            octave += note[^1] == '\'' ? 1 : -1;
            note = note[..^1];
        }
        if (!int.TryParse(note, NumberStyles.None, CultureInfo.InvariantCulture, out var degree) || degree is < 1 or > 99) return null;
        octave += (degree - 1) / steps.Length;
        var key = 12 * (octave + 1) + first + steps[(degree - 1) % steps.Length] + shift;
        return 440 * Math.Pow(2, (key - 69) / 12.0);
    }
}
