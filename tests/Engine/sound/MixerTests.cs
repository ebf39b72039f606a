/*
 * Drives a Mixer directly, without a stage or a sound device: time passes only when a test asks
 * for samples or calls Pass. Most checks use sounds of constant level, so that the last sample
 * heard equals the sound's level times its own volume times the mixer's. The remaining ones choose
 * a shape that reveals something else, such as a ramp for the position or a sine wave for
 * distortion. The number of playing sounds shows what has ended or been dropped.
 */
using Quorvel.Engine;

namespace Quorvel.Tests;

public class MixerTests
{
    private readonly Mixer mixer = new();

    /// <summary>A sound with a constant level, in which every jump of the loudness can be seen.</summary>
    private static Samples Steady(double seconds, float level = 0.5f) =>
        Samples.From(Enumerable.Repeat(level, (int)(seconds * Mixer.Rate)).ToArray(), 1);

    private float[] Hear(double seconds)
    {
        // Left and right samples alternate, hence twice the length. The cast comes before the
        // doubling, so the length is always even.
        var both = new float[(int)(seconds * Mixer.Rate) * 2];
        mixer.Mix(both);
        return both.Where((_, i) => i % 2 == 0).ToArray();
    }

    [Fact]
    public void The_loudness_never_jumps()
    {
        var voice = mixer.Start(Steady(10), 1, loop: false);
        var heard = new List<float>(Hear(0.1));
        // Mixes a tenth of a second after the change, enough for the loudness to settle, and keeps
        // the samples so that the transitions can be examined at the end.
        void Then(Action change, float reached)
        {
            change();
            heard.AddRange(Hear(0.1));
            Assert.Equal(reached, heard[^1], 0.001f);
        }
        // The level is 0.5, so the expected value is 0.5 * 0.4 = 0.2. Below, a voice volume of 0.2
        // gives 0.1.
        Then(() => mixer.Volume = 0.4f, 0.2f);
        Then(() => mixer.Volume = 1, 0.5f);
        Then(() => mixer.Change(voice, 0.2f, loop: false), 0.1f);
        Then(() => mixer.Paused = true, 0);
        Then(() => mixer.Paused = false, 0.1f);
        Then(() => mixer.Stop(voice), 0);
        Assert.Equal(0, mixer.Playing);
        // The upper limit catches jumps. The lower one makes sure that the level moved at all.
        Assert.InRange(Listener.LargestStep([.. heard]), 0.00001f, 0.02f);
    }

    [Fact]
    public void After_a_pause_music_goes_on_where_it_stopped_but_short_sounds_are_gone()
    {
        mixer.Start(Steady(20), 1, loop: false);
        mixer.Start(Steady(0.5), 1, loop: false);
        mixer.Play(Steady(0.5), 1);
        Hear(0.2);
        mixer.Paused = true;
        Hear(0.1);
        // The two short sounds last 0.5 s and only 0.3 s have passed, so it is the pause that
        // removed them, not their end.
        Assert.Equal(1, mixer.Playing);
        mixer.Play(Steady(0.5), 1);
        // While paused, Start refuses a short sound and returns 0 instead of a voice.
        Assert.Equal(0, mixer.Start(Steady(0.5), 1, loop: false));
        Hear(30);
        Assert.Equal(1, mixer.Playing);
        mixer.Paused = false;
        // With the 0.2 s before the pause this makes about 19.9 of 20 s, so the long sound still
        // plays; the next 0.2 s end it. The 30 s of pause must not count.
        Hear(19.7);
        Assert.Equal(1, mixer.Playing);
        Hear(0.2);
        Assert.Equal(0, mixer.Playing);
    }

    [Theory]
    [InlineData(1, true)]
    [InlineData(1.25, true)]
    [InlineData(1.25, false)]
    public void Sounds_go_on_while_they_cant_be_heard(double seconds, bool device)
    {
        // The sound gets louder from beginning to end, so that its level shows which part is playing.
        var length = (int)(seconds * Mixer.Rate);
        var rising = Samples.From(Enumerable.Range(0, length).Select(at => (float)at / length).ToArray(), 1);
        Hear(3);
        mixer.Start(rising, 0.9f, loop: true);
        // This one has no volume and doesn't loop. It must still run out, which leaves only the
        // looping sound to be counted below.
        mixer.Start(rising, 0, loop: false);
        Hear(0.1);
        mixer.Volume = device ? 0 : 1;
        if (device) Hear(2.7);
        else mixer.Pass((int)(2.7 * Mixer.Rate));
        Assert.Equal(1, mixer.Playing);
        mixer.Volume = 1;
        // By now 0.1 + 2.7 + 0.1 = 2.9 s have passed since the start. A sound of 1.25 s has then
        // gone round 2.32 times, so its level is 0.32 * 0.9 = 0.288.
        Assert.Equal(0.9 * (2.9 / seconds % 1), Hear(0.1)[^1], 0.01);
    }

    [Fact]
    public void Too_many_sounds_are_limited_in_number_and_loudness()
    {
        mixer.Start(Steady(100, 0.01f), 1, loop: true);
        var loudest = 0f;
        for (var i = 0; i < 200; i++)
        {
            // Each call makes new samples, so these count as different effects and are not merged
            // into one. All 200 start within 0.2 s and last 1 s, so none ends before the count.
            mixer.Play(Steady(1, 0.9f), 1);
            loudest = Math.Max(loudest, Hear(0.001).Max());
        }
        Assert.InRange(loudest, 0.9f, 1);
        Assert.InRange(mixer.Playing, 20, 32);
        Hear(2);
        // What remains is the quiet loop that started first: the flood of effects must not push it
        // out.
        Assert.Equal(1, mixer.Playing);
    }

    /// <summary>Three waves of the same pitch add up to a single wave. Anything else in the result would be a distortion.</summary>
    [Fact]
    public void Sound_that_is_too_loud_is_turned_down_without_distortion()
    {
        // The angle by which a 440 Hz wave advances from one sample to the next.
        const double Turn = 2 * Math.PI * 440 / Mixer.Rate;
        for (var i = 0; i < 3; i++) mixer.Start(Samples.From(Enumerable.Range(0, Mixer.Rate).Select(at => (float)(0.8 * Math.Sin(Turn * at))).ToArray(), 1), 1, loop: false);
        Hear(0.1);
        var heard = Hear(0.5);
        // Multiplying by a wave and averaging gives half of that wave's amplitude, hence the
        // factor 2. Sine and cosine together catch the tone whatever its phase, and half a second
        // holds 220 whole turns, so the two don't disturb each other.
        double Share(Func<double, double> wave) => heard.Select((sample, at) => sample * wave(Turn * at)).Sum() * 2 / heard.Length;
        var (sine, cosine) = (Share(Math.Sin), Share(Math.Cos));
        // The energy left after the pure tone is subtracted. Its root, relative to the whole, may
        // be 3 % at most.
        var rest = heard.Select((sample, at) => Math.Pow(sample - sine * Math.Sin(Turn * at) - cosine * Math.Cos(Turn * at), 2)).Sum();
        Assert.InRange(heard.Max(), 0.9f, 1);
        Assert.InRange(Math.Sqrt(rest / heard.Sum(sample => sample * sample)), 0, 0.03);
    }

    [Fact]
    public void An_effect_that_starts_twice_at_the_same_moment_is_played_once()
    {
        var effect = Steady(0.2);
        for (var i = 0; i < 5; i++) mixer.Play(effect, 1);
        Assert.Equal(1, mixer.Playing);
        Hear(0.1);
        // A tenth of a second later the same effect counts as a new one, while the first still has
        // as long to go.
        mixer.Play(effect, 1);
        Assert.Equal(2, mixer.Playing);
    }

    [Fact]
    public void Mixing_allocates_nothing()
    {
        mixer.Start(Steady(0.05), 1, loop: true);
        // 1,024 samples for each ear. A hundred rounds pass the end of the short loop many times,
        // so going back to its start is covered too.
        var output = new float[2048];
        Assert.Equal(0, Garbage.Of(() =>
        {
            for (var i = 0; i < 100; i++) mixer.Mix(output);
        }));
    }
}
