using System.Globalization;
using System.Xml.Linq;

namespace Quorvel.Engine;

/// <summary>
/// Sound made from a description: instruments, single notes, and melodies in sections that follow one another.
/// All effects come out equally loud unless "level" says otherwise; what has sections is music, softer than they are.
/// </summary>
internal sealed class SoundRecipe : SoundContent
{
    /// <summary>Instruments that every recipe may use.</summary>
    public const string SharedInstruments = "Audio/Instruments";

    private static readonly Dictionary<string, string> NoParameters = [];

    private readonly record struct Note(Instrument Instrument, double At, double Pitch, double Hold, float Level, float Pan);

    private readonly Dictionary<string, Instrument> instruments = [];
    private readonly List<Note> notes = [];
    private readonly Scale scale;
    private readonly double beat;
    private readonly float level;
    private readonly float room;
    private readonly bool music;

    private SoundRecipe(ArtNode sound, ArtNode? shared)
    {
        if (sound.Kind != "Sound") throw sound.Fault("is no sound");
        scale = Scale.Parse(sound.Text("scale", "C major")) ?? throw sound.Fault("scale is unknown");
        beat = 60 / sound.Number("tempo", 120);
        level = sound.Number("level", 1);
        room = sound.Number("room", 0);
        foreach (var instrument in (shared?.Children ?? []).Concat(sound.Children).Where(part => part.Kind == "Instrument"))
            instruments[instrument.Text("name", "")] = new Instrument(instrument);
        music = sound.Children.Any(part => part.Kind == "Section");
        var end = 0.0;
        foreach (var part in sound.Children)
        {
            if (part.Kind == "Section")
                for (var times = part.Number("times", 1); times > 0; times--) end = part.Children.Max(line => Read(line, end));
            else if (part.Kind != "Instrument")
                Read(part, 0);
        }
        if (notes.Count == 0) throw sound.Fault("has no notes");
        Length = notes.Max(note => note.At + note.Instrument.Length(note.Hold)) + (room > 0 ? Room.Tail : 0);
    }

    public override double Length { get; }

    public static SoundRecipe Parse(string name, byte[] bytes) =>
        new(Root(name, bytes), Resources.Bytes(SharedInstruments) is { } shared ? Root(SharedInstruments, shared) : null);

    public override Samples Render()
    {
        var channels = room > 0 || notes.Exists(note => note.Pan != 0) ? 2 : 1;
        var sides = new float[channels][];
        for (var side = 0; side < channels; side++) sides[side] = new float[(int)(Length * Mixer.Rate) + 2];
        // Melodies come back to the same notes again and again.
        var played = new Dictionary<(Instrument, double, double), float[]>();
        foreach (var note in notes)
        {
            var key = (note.Instrument, note.Pitch, note.Hold);
            if (!played.TryGetValue(key, out var sound)) played[key] = sound = note.Instrument.Render(note.Pitch, note.Hold);
            for (var side = 0; side < channels; side++)
                Add(sound, sides[side].AsSpan((int)(note.At * Mixer.Rate)), note.Level * (channels == 1 ? 1 : 1 + (side == 0 ? -note.Pan : note.Pan)));
        }
        if (room > 0)
            for (var side = 0; side < channels; side++) Room.AddTo(sides[side], room, wider: side * 23);
        Loudness.Level(sides, level, music);
        if (channels == 1) return Samples.From(sides[0], 1);
        var both = new float[sides[0].Length * 2];
        for (var i = 0; i < both.Length; i++) both[i] = sides[i & 1][i >> 1];
        return Samples.From(both, 2);
    }

    private static ArtNode Root(string name, byte[] bytes)
    {
        using var stream = new MemoryStream(bytes, writable: false);
        return new ArtNode(XDocument.Load(stream, LoadOptions.SetLineInfo).Root!, name, NoParameters);
    }

    private static void Add(float[] sound, Span<float> output, float level)
    {
        for (var i = 0; i < sound.Length && i < output.Length; i++) output[i] += sound[i] * level;
    }

    /// <summary>Takes a note or a melody that begins at that time; returns when it ends.</summary>
    private double Read(ArtNode line, double start)
    {
        var name = line.Text("instrument", "");
        if (!instruments.TryGetValue(name, out var instrument)) throw line.Fault($"no instrument \"{name}\"");
        var (level, pan) = (line.Number("level", 1), Math.Clamp(line.Number("pan", 0), -1, 1));
        switch (line.Kind)
        {
            case "Note":
                var note = new Note(instrument, start + line.Number("at", 0), line.Number("pitch"), line.Number("hold", 0.1f), level, pan);
                notes.Add(note);
                return note.At + note.Hold;
            case "Melody":
                return ReadMelody(line, start + line.Number("at", 0) * beat, new Note(instrument, 0, 0, 0, level, pan));
            default:
                throw line.Fault("isn't part of a sound");
        }
    }

    /// <summary>
    /// "notes" holds a scale's notes, chords ("1+3+5"), rests (".") and ties ("-"); bars ("|") are for the eye.
    /// "rhythm" gives their beats ("1 1/2 1/2") and begins anew when it is through.
    /// </summary>
    private double ReadMelody(ArtNode line, double start, Note like)
    {
        var octave = (int)line.Number("octave", 4);
        var rhythm = ArtNode.Split(line.Text("rhythm", "1")).Select(text => Beats(line, text)).ToArray();
        var (at, next, chord) = (start, 0, 0);
        foreach (var text in line.Text("notes", "").Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries))
        {
            if (text == "|") continue;
            var length = rhythm[next++ % rhythm.Length] * beat;
            if (text == "-")
                for (var i = notes.Count - chord; i < notes.Count; i++) notes[i] = notes[i] with { Hold = notes[i].Hold + length };
            else chord = 0;
            if (text is not ("-" or "."))
                foreach (var degree in text.Split('+'))
                {
                    var pitch = scale.Pitch(degree, octave) ?? throw line.Fault($"\"{degree}\" is no note");
                    notes.Add(like with { At = at, Pitch = pitch, Hold = length });
                    chord++;
                }
            at += length;
        }
        return at;
    }

    private static double Beats(ArtNode line, string text)
    {
        var parts = text.Split('/');
        if (double.TryParse(parts[0], CultureInfo.InvariantCulture, out var beats) && beats > 0)
        {
            if (parts.Length == 1) return beats;
            if (parts.Length == 2 && double.TryParse(parts[1], CultureInfo.InvariantCulture, out var share) && share > 0) return beats / share;
        }
        throw line.Fault($"rhythm: \"{text}\" is no number of beats");
    }
}
