/*
 * Turns recipes and recorded files into clips, plays them through a Listener and judges the
 * samples that come out by pitch, level and length. Clips may become ready in the background, so
 * they pass through Listener.Ready before they are played. Sample positions assume 48,000 samples
 * a second, so 4800 is a tenth of a second. The last two tests measure the game's own effects and
 * music, and fail when a sound file, not only the code, is out of bounds.
 */
using Quorvel.Engine;

namespace Quorvel.Tests;

public class SoundClipTests
{
    /// <summary>
    /// The text passed in continues the opening Sound tag, so it must start with attributes and
    /// contain the closing bracket before any child element. The instrument holds its level between
    /// a very short attack and release, which makes pitch and rhythm easy to measure.
    /// </summary>
    private static string Held(string melody) => $"""
        <Sound {melody}
          <Instrument name="flute"><Tone attack="0.01" held="1" release="0.01" /></Instrument>
        </Sound>
        """;

    /// <summary>
    /// A comma lowers a note by an octave and an apostrophe raises it, while # and b shift it by a
    /// semitone. "#1," in B flat major is thus 466.16 Hz raised to 493.88 and halved to 246.94. In
    /// a scale of five notes the sixth is the first again, an octave higher. The tolerance of 0.2 %
    /// is far below a semitone, which is about 6 %.
    /// </summary>
    [Theory]
    [InlineData("scale='A major'", "1", 440)]
    [InlineData("scale='A minor'", "3", 523.25)]
    [InlineData("scale='Bb major'", "#1,", 246.94)]
    [InlineData("scale='D dorian'", "8", 587.33)]
    [InlineData("scale='C pentatonic'", "b6'", 987.77)]
    public void Notes_have_the_right_pitch(string scale, string note, double pitch)
    {
        var listener = new Listener();
        var sound = listener.Hear(listener.Clip(Held($"{scale} tempo='60'><Melody instrument='flute' notes=\"{note}\" rhythm='1/2'/>")));
        Assert.InRange(Listener.Pitch(sound), pitch * 0.998, pitch * 1.002);
    }

    [Fact]
    public void Melodies_keep_their_rhythm()
    {
        var listener = new Listener();
        // The two lengths are used in turn, across the bar line as well: 1/2, 1, 1/2, 1. The dash
        // prolongs the note before it, and the dot is a rest.
        var clip = listener.Clip(Held("tempo='120'><Section times='2'><Melody instrument='flute' notes='1 . | 1 -' rhythm='1/2 1'/></Section>"));
        var sound = listener.Hear(clip);
        // Half a beat of sound, one beat of rest, and one and a half beats of sound, all of it twice.
        double[] beats = [0.2, 0.6, 1.4, 1.6, 2.2, 2.8, 3.2, 3.6, 4.4, 4.6, 5.2, 5.8];
        // At a tempo of 120 a beat takes half a second, or 24,000 samples. Each probe looks at
        // 1,200 samples, a twentieth of a beat, and so stays clear of the next change.
        var heard = beats.Select(beat => sound[(int)(beat * 24000)..][..1200].Max() > 0.01);
        Assert.Equal([true, false, false, true, true, true, true, false, false, true, true, true], heard);
        // Two times three beats are 3 s; the rest leaves room for the last note to fade.
        Assert.InRange(clip.Length, 3, 3.1);
    }

    /// <summary>Music is computed while it plays, but not while it is muted.</summary>
    [Fact]
    public void Music_that_was_muted_continues_as_if_it_had_played_on()
    {
        var listener = new Listener();
        var source = listener.Source(listener.Clip(Held("tempo='60' scale='A major'><Section><Melody instrument='flute' notes='1 8 1 8 1' rhythm='1'/></Section>")));
        source.Play();
        // Each note lasts a second. The first fifth of a second is skipped, and the remainder lies
        // within the first note.
        Assert.InRange(Listener.Pitch(listener.Hear(0.9)[9600..]), 438, 442);
        source.Muted = true;
        // The first tenth of a second is left out because muting may fade.
        Assert.Equal(0, listener.Hear(1.5)[4800..].Max());
        source.Muted = false;
        // Playback is at 2.4 s here, and skipping 0.75 s leads to 3.15 s, inside the fourth note
        // at 880 Hz. Had the music stood still, the same samples would run from the second note
        // into the third and give a lower pitch.
        Assert.InRange(Listener.Pitch(listener.Hear(1.4)[36000..]), 876, 884);
    }

    [Fact]
    public void Sounds_that_vary_have_a_slightly_different_pitch_each_time()
    {
        var listener = new Listener();
        var clip = listener.Clip(Held("varies='0.03' tempo='60' scale='A major'><Melody instrument='flute' notes='1' rhythm='1/2'/>"));
        var pitches = Enumerable.Range(0, 8).Select(_ => Listener.Pitch(listener.Hear(clip)[4800..19200])).ToList();
        // A variation of 0.03 allows 3 % either way, plus 0.2 % for measuring.
        Assert.All(pitches, pitch => Assert.InRange(pitch, 440 * 0.968, 440 * 1.032));
        Assert.True(pitches.Max() - pitches.Min() > 2);
    }

    [Theory]
    [InlineData("tone.ogg")]
    [InlineData("tone.mp3")]
    public void Recorded_files_sound_the_way_they_were_recorded(string file)
    {
        using var stream = typeof(SoundClipTests).Assembly.GetManifestResourceStream(file);
        var bytes = new byte[stream.Length];
        stream.ReadExactly(bytes);
        var (listener, silent) = (new Listener(), Listener.Silent());

        var clip = Listener.Ready(listener.Stage.Sound.Clip(file, bytes));
        var sound = listener.Hear(clip);

        Assert.InRange(clip.Length, 0.49, 0.58);
        // Read without waiting for the clip: a stage that isn't heard must know the length too,
        // since it still has to tell when a sound ends.
        Assert.InRange(silent.Stage.Sound.Clip(file, bytes).Length, 0.49, 0.58);
        Assert.InRange(Listener.Pitch(sound[7200..16800]), 440, 442);
        Assert.InRange(sound.Max(), 0.33f, 0.4f);
    }

    /// <summary>
    /// Each case must end in Failed rather than in an exception or an endless wait, and playing
    /// such a clip must do nothing. The last one is well-formed but names an instrument that it
    /// doesn't define.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("OggS and no more")]
    [InlineData("ID3 and no more")]
    [InlineData("<Sound>")]
    [InlineData("<Sound/>")]
    [InlineData("<Sound><Note instrument='kazoo' pitch='100'/></Sound>")]
    public void Damaged_content_stays_silent(string content)
    {
        var listener = new Listener();
        var clip = listener.Clip(content);
        var source = listener.Source(clip);
        source.Play();
        Assert.True(clip.Failed);
        Assert.False(source.Playing);
    }

    [Fact]
    public void Sound_effects_have_the_right_length_and_volume_and_no_clicks()
    {
        var names = Resources.In("Audio/Effects").Select(file => Path.ChangeExtension(file, null)).ToList();
        // Guards against an empty list, with which the loop below would pass without checking
        // anything.
        Assert.Contains("Audio/Effects/click", names);
        foreach (var name in names)
        {
            // A new listener for each effect keeps the end of one sound out of the measurement of
            // the next.
            var listener = new Listener();
            var clip = Listener.Ready(listener.Stage.Sound.Clip(name));
            Assert.True(clip.Fault is null, clip.Fault);
            listener.Hear(0.1);
            var sound = listener.Hear(clip);
            // The root mean square of each tenth of a second. A shorter last part is still divided
            // by 4800, so a brief remainder can't appear louder than it is.
            var loudest = sound.Chunk(4800).Max(part => Math.Sqrt(part.Sum(sample => sample * sample) / 4800));
            Assert.True(sound.Max(Math.Abs) < 0.91 && clip.Length < 4, $"{name} is too loud or too long: {sound.Max(Math.Abs):0.00} of 0.91, {clip.Length:0.0} of 4 s");
            Assert.True(20 * Math.Log10(loudest) is > -23 and < -8, $"{name} is too soft or too loud in its loudest tenth of a second: {20 * Math.Log10(loudest):0.0} dB");
            Assert.True(Math.Abs(sound[0]) < 0.02 && Math.Abs(sound[^1]) < 0.002, $"{name} begins or ends with a click");
        }
    }

    /// <summary>The music must be loud enough for ordinary speakers, but every effect must be louder.</summary>
    [Theory]
    [InlineData("dawn")]
    [InlineData("market")]
    [InlineData("ramparts")]
    public void Music_is_quieter_than_the_effects(string name)
    {
        var listener = new Listener();
        var clip = Listener.Ready(listener.Stage.Sound.Clip("Audio/" + name));
        var source = listener.Source(clip);
        source.Volume = 0.7f;
        source.Play();
        var sound = listener.Hear(clip.Length);
        // Averaged over the whole piece at volume 0.7. The upper limit of -24 dB lies below the
        // -23 dB that each effect must exceed in its loudest tenth of a second.
        Assert.InRange(20 * Math.Log10(Math.Sqrt(sound.Average(sample => sample * sample))), -28, -24);
        Assert.True(sound.Max(Math.Abs) < 0.7, name);
    }
}
