/*
 * Checks when sources start and stop on a stage whose sound isn't heard, so that time comes from
 * advancing the stage and no samples are mixed. Each test gets a new listener and a source with a
 * clip of about one second, and steps through time with Pass before it looks at the source's
 * state.
 */
using Quorvel.Engine;

namespace Quorvel.Tests;

public class SoundSourceTests
{
    private const string OneSecond = "<Sound><Instrument name='a'><Tone attack='0' decay='1'/></Instrument><Note instrument='a' pitch='300'/></Sound>";

    private readonly Listener listener = Listener.Silent();
    private readonly SoundSource source;

    public SoundSourceTests() => source = listener.Source(listener.Clip(OneSecond));

    private void Pass(double seconds)
    {
        // Thirty steps for each second, so 0.8 s are 24 steps.
        for (var i = 0; i < seconds * 30; i++) listener.Stage.Advance(Clock.FrameLength);
    }

    [Fact]
    public void A_source_stops_at_the_end_of_its_clip_even_without_a_sound_device()
    {
        source.Play();
        Pass(0.8);
        Assert.True(source.Playing);
        // Playing again starts from the beginning: 1.6 s after the first call the source still
        // plays, as only 0.8 s of the clip have passed.
        source.Play();
        Pass(0.8);
        Assert.True(source.Playing);
        listener.Stage.Sound.Paused = true;
        Pass(3);
        Assert.True(source.Playing);
        listener.Stage.Sound.Paused = false;
        // The 3 s of pause don't count, so this makes 0.8 + 0.5 = 1.3 s, past the end.
        Pass(0.5);
        Assert.False(source.Playing);
    }

    [Fact]
    public void A_source_starts_when_it_is_shown_and_loops_until_it_is_hidden()
    {
        source.Loop = source.PlayWhenShown = true;
        source.Play();
        Pass(5);
        Assert.True(source.Playing);
        source.Object.Active = false;
        Assert.False(source.Playing);
        // There is no call to Play here: showing the object is enough to start the source again.
        source.Object.Active = true;
        Assert.True(source.Playing);
    }

    [Fact]
    public void An_effect_is_found_by_its_short_or_full_name_and_a_missing_one_does_no_harm()
    {
        var sound = listener.Stage.Sound;
        var started = new List<string>();
        sound.Started += clip => started.Add(clip.Name);
        sound.PlayOnce("click");
        sound.PlayOnce("Audio/Effects/click");
        sound.PlayOnce("no such sound");
        // The missing effect neither throws nor raises Started, and the short name is reported in
        // full.
        Assert.Equal(["Audio/Effects/click", "Audio/Effects/click"], started);
        Assert.Same(sound.Clip("click"), sound.Clip("Audio/Effects/click"));
    }
}
