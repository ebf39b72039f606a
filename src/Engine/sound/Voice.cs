/*
 * Mixes one sound into interleaved stereo output while its loudness glides towards a goal. After
 * Begin, each stretch of output goes through AddTo, or through Pass when nothing is heard. Both
 * call GoOn when the position runs past the data, to get the next block or start the loop again.
 * Samples becomes null when the voice is over, and AddTo needs it set.
 */
using System.Runtime.CompilerServices;

namespace Quorvel.Engine;

/// <summary>One of the sounds that the mixer plays.</summary>
internal sealed class Voice
{
    /// <summary>
    /// Steps per output frame: rising from 0 to 1 takes 1 ms, falling back takes 10 ms.
    /// </summary>
    private const float Rise = 1000f / Mixer.Rate;
    private const float Fall = 100f / Mixer.Rate;

    private float level;
    private double speed;

    public int Id { get; private set; }
    public Samples? Samples { get; private set; }

    /// <summary>The frame that the voice has reached in <see cref="Samples"/>.</summary>
    public double At { get; private set; }

    public float Loudness { get; set; }
    public bool Loop { get; set; }

    /// <summary>Whether the code that started the voice may change or stop it.</summary>
    public bool Kept { get; private set; }

    public bool Ending { get; set; }

    public bool IsBrief => Samples is { IsBrief: true } && !Loop;

    public void Begin(int id, Samples samples, double speed, float loudness, bool loop, bool kept)
    {
        (Id, Samples, Loudness, Loop, Kept) = (id, samples.Begin(), loudness, loop, kept);
        (this.speed, At, level, Ending) = (speed, 0, 0, false);
    }

    public void AddTo(Span<float> output)
    {
        var goal = Ending ? 0 : Loudness;
        for (var i = 0; i + 1 < output.Length;)
        {
            // If the voice is silent and stays so, a Tune can move on without computing notes.
            if (At >= Samples!.Frames && !GoOn(level > 0 || goal > 0))
            {
                Samples = null;
                return;
            }
            // Read again after each GoOn, because a loop may have replaced Samples.
            var (data, channels, frames, at, now) = (Samples.Data, Samples.Channels, Samples.Frames, At, level);
            for (; i + 1 < output.Length && at < frames; i += 2)
            {
                now = Approach(now, goal);
                var (frame, loudness) = ((int)at, now / short.MaxValue);
                // In stereo, At 2.25 gives frame 2, between 0.25 and place 4. In mono, both sides
                // read the same value.
                var (between, place) = ((float)(at - frame), frame * channels);
                output[i] += Sample(data, place, channels, between) * loudness;
                output[i + 1] += Sample(data, place + channels - 1, channels, between) * loudness;
                at += speed;
            }
            (At, level) = (at, now);
        }
        if (Ending && level == 0) Samples = null;
    }

    /// <summary>Skips a number of frames while nothing at all is heard.</summary>
    public void Pass(int frames)
    {
        level = Loudness;
        for (At += frames * speed; !Ending && At >= Samples!.Frames;)
        {
            // GoOn sets At to 0, so the overshoot is saved first: 140 in a block of 100 frames
            // continues at 40.
            var beyond = At - Samples.Frames;
            if (!GoOn(heard: false)) break;
            At = beyond;
        }
        if (Ending || At >= Samples!.Frames) Samples = null;
    }

    /// <summary>Moves a loudness one step closer to its goal. It never jumps, so there are no clicks.</summary>
    public static float Approach(float level, float goal) =>
        level < goal ? Math.Min(level + Rise, goal) : Math.Max(level - Fall, goal);

    private bool GoOn(bool heard)
    {
        if (!Samples!.GoOn(heard))
        {
            if (!Loop) return false;
            Samples = Samples.Begin();
        }
        At = 0;
        return true;
    }

    /// <summary>
    /// Blends with the same channel one frame later. The last frame has no successor, so its value
    /// is used unblended.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static float Sample(short[] data, int at, int channels, float between) =>
        between == 0 || at + channels >= data.Length ? data[at] : data[at] + (data[at + channels] - data[at]) * between;
}
