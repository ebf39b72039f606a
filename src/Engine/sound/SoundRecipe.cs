using System.Globalization;
using System.Xml.Linq;

namespace Quorvel.Engine;

/// <summary>
/// A sound made from a description: instruments, single notes, and melodies in sections that follow one another. A recipe with sections is
/// music; any other is an effect. All effects are equally loud unless "level" says otherwise. The loudness of music isn't adjusted, so its
/// "level" must make it quieter than the effects.
/// </summary>
internal sealed class SoundRecipe : SoundContent
{
    /// <summary>Instruments that every recipe may use.</summary>
    public const string SharedInstruments = "Audio/Instruments";

    private static readonly Dictionary<string, string> NoParameters = [];

    private readonly Dictionary<string, Instrument> instruments = [];
    private readonly List<Note> notes = [];
    private readonly Scale scale;
    private readonly double beat;
    private readonly float level;
    private readonly float room;
    private readonly float varies;
    private readonly bool music;

    private SoundRecipe(ArtNode sound, ArtNode? shared)
    {
        if (sound.Kind != "Sound") throw sound.Fault("isn't a sound");
        scale = Scale.Parse(sound.Text("scale", "C major")) ?? throw sound.Fault("scale is unknown");
        beat = 60 / sound.Number("tempo", 120);
        level = sound.Number("level", 1);
        room = sound.Number("room", 0);
        varies = sound.Number("varies", 0);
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
        notes = [.. notes.OrderBy(note => note.At)];
        Length = notes.Max(note => note.At + note.Instrument.Length(note.Hold)) + (room > 0 ? Room.Tail : 0);
    }

    public override double Length { get; }

    public static SoundRecipe Parse(string name, byte[] bytes) =>
        new(Root(name, bytes), Resources.Bytes(SharedInstruments) is { } shared ? Root(SharedInstruments, shared) : null);

    public override Samples Render()
    {
        if (music) return new Tune(notes, room, Length, level);
        var frames = ((int)(Length * Mixer.Rate) / Ringing.Block + 1) * Ringing.Block;
        float[][] sides = [new float[frames], new float[frames]];
        new Performance(notes, room).Next(sides[0], sides[1]);
        if (room == 0 && !notes.Exists(note => note.Pan != 0)) sides = [sides[0]];
        Loudness.Level(sides, level);
        var all = new float[frames * sides.Length];
        for (var i = 0; i < all.Length; i++) all[i] = sides[i % sides.Length][i / sides.Length];
        return Samples.From(all, sides.Length, varies);
    }

    private static ArtNode Root(string name, byte[] bytes)
    {
        using var stream = new MemoryStream(bytes, writable: false);
        return new ArtNode(XDocument.Load(stream, LoadOptions.SetLineInfo).Root!, name, NoParameters);
    }

    /// <summary>Reads a note or a melody, and returns the time at which it ends. Its "at" is counted from the given start.</summary>
    private double Read(ArtNode line, double start)
    {
        var name = line.Text("instrument", "");
        if (!instruments.TryGetValue(name, out var instrument)) throw line.Fault($"there is no instrument \"{name}\"");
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
    /// "notes" lists notes of the scale, chords ("1+3+5"), rests (".") and ties ("-"). Bars ("|") only make it easier to read. "rhythm"
    /// sets how many beats the notes last ("1 1/2 1/2"), and "accents" how loud they are. If either has fewer entries than there are notes, it repeats.
    /// </summary>
    private double ReadMelody(ArtNode line, double start, Note like)
    {
        var octave = (int)line.Number("octave", 4);
        var rhythm = ArtNode.Split(line.Text("rhythm", "1")).Select(text => Beats(line, text)).ToArray();
        var accents = line.Numbers("accents", 1);
        var (at, next, chord) = (start, 0, 0);
        foreach (var text in line.Text("notes", "").Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries))
        {
            if (text == "|") continue;
            var (length, accent) = (rhythm[next % rhythm.Length] * beat, accents[next % accents.Length]);
            next++;
            if (text == "-")
                for (var i = notes.Count - chord; i < notes.Count; i++) notes[i] = notes[i] with { Hold = notes[i].Hold + length };
            else chord = 0;
            if (text is not ("-" or "."))
                foreach (var degree in text.Split('+'))
                {
                    var pitch = scale.Pitch(degree, octave) ?? throw line.Fault($"\"{degree}\" isn't a note");
                    notes.Add(like with { At = at, Pitch = pitch, Hold = length, Level = like.Level * accent });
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
        throw line.Fault($"rhythm: \"{text}\" isn't a number of beats");
    }
}
