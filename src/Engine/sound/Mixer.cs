namespace Quorvel.Engine;

/// <summary>
/// Adds up all sounds that are playing. The thread of the sound device fetches the sum, and other threads can start and stop sounds at any
/// time. The loudness never jumps, so there are no clicks.
/// </summary>
public sealed class Mixer
{
    public const int Rate = 48000;

    private const int MostVoices = 32;
    private const int MostEffects = 24;
    // If a sound is started again within this time, it isn't played twice, since that would only sound louder.
    private const int SameMoment = Rate / 30;

    private readonly Lock gate = new();
    private readonly Voice[] voices = Array.ConvertAll(new Voice[MostVoices], _ => new Voice());
    private readonly Limiter limiter = new();
    private readonly Random random = new();
    private float[] part = new float[Limiter.Part];
    private int given = Limiter.Part;

    /// <summary>
    /// How many silent parts, of 2 ms each, there have been since something was last heard. After a second, the limiter is back to full loudness, and
    /// there is nothing left to compute.
    /// </summary>
    private int quiet;
    private const int Settled = 500;

    private float volume = 1;
    private float reached = 1;
    private bool paused;
    private int started;

    /// <summary>The loudness of all sounds together, from 0 to 1.</summary>
    public float Volume
    {
        get => volume;
        set
        {
            lock (gate) volume = Math.Clamp(value, 0, 1);
        }
    }

    /// <summary>
    /// Whether the sound is paused. Music later goes on where it stopped. Short sounds end and no new ones begin, since after the pause nobody would know
    /// what they were about.
    /// </summary>
    public bool Paused
    {
        get => paused;
        set
        {
            lock (gate)
            {
                paused = value;
                if (!value) return;
                foreach (var voice in voices) voice.Ending |= voice.IsBrief;
            }
        }
    }

    public int Playing
    {
        get
        {
            lock (gate) return voices.Count(voice => voice.Samples is not null);
        }
    }

    /// <summary>Plays a sound once. If too many effects are playing already, the oldest one is ended.</summary>
    public void Play(Samples samples, float loudness)
    {
        lock (gate)
        {
            Voice? oldest = null;
            var effects = 0;
            foreach (var voice in voices)
            {
                if (voice.Samples is null || voice.Kept || voice.Ending) continue;
                if (voice.Samples == samples && voice.At < SameMoment) return;
                effects++;
                if (oldest is null || voice.Id - oldest.Id < 0) oldest = voice;
            }
            if (effects >= MostEffects) oldest!.Ending = true;
            Start(samples, loudness, loop: false, kept: false);
        }
    }

    /// <summary>
    /// Plays a sound until it ends or is stopped. Returns a number by which it can be changed and stopped, or 0 if it can't be played.
    /// </summary>
    public int Start(Samples samples, float loudness, bool loop)
    {
        lock (gate) return Start(samples, loudness, loop, kept: true);
    }

    public void Change(int id, float loudness, bool loop)
    {
        lock (gate)
        {
            if (Find(id) is not { } voice) return;
            voice.Loudness = loudness;
            voice.Loop = loop;
        }
    }

    public void Stop(int id)
    {
        lock (gate)
        {
            if (Find(id) is { } voice) voice.Ending = true;
        }
    }

    /// <summary>Fills the output with the next part of the sum. Values for the left and the right speaker alternate, and all are from -1 to 1.</summary>
    public void Mix(Span<float> output)
    {
        while (output.Length > 0)
        {
            if (given == part.Length) Add();
            var count = Math.Min(output.Length, part.Length - given);
            part.AsSpan(given, count).CopyTo(output);
            given += count;
            output = output[count..];
        }
    }

    /// <summary>Skips a number of frames of all sounds, while there is no device to fetch the sum.</summary>
    public void Pass(int frames)
    {
        lock (gate)
            foreach (var voice in voices)
                if (voice.Samples is not null && (!paused || voice.Ending)) voice.Pass(frames);
    }

    private void Add()
    {
        given = 0;
        lock (gate)
        {
            var goal = paused ? 0 : volume;
            var isHeard = goal > 0 || reached > 0;
            quiet = Math.Min(quiet + 1, Settled);
            if (quiet < Settled) Array.Clear(part);
            foreach (var voice in voices)
                if (voice.Samples is null) continue;
                else if (isHeard)
                {
                    voice.AddTo(part);
                    quiet = 0;
                }
                else if (!paused || voice.Ending) voice.Pass(part.Length / 2);
            if (quiet == Settled)
            {
                reached = goal;
                return;
            }
            if (reached < 1 || goal < 1)
                for (var i = 0; i < part.Length; i += 2)
                {
                    reached = Voice.Approach(reached, goal);
                    part[i] *= reached;
                    part[i + 1] *= reached;
                }
        }
        part = limiter.Pass(part);
    }

    private int Start(Samples samples, float loudness, bool loop, bool kept)
    {
        if (paused && !loop && samples.IsBrief) return 0;
        foreach (var voice in voices)
        {
            if (voice.Samples is not null || samples.Frames == 0) continue;
            if (++started <= 0) started = 1;
            voice.Begin(started, samples, 1 + samples.Varies * (2 * random.NextDouble() - 1), loudness, loop, kept);
            return started;
        }
        return 0;
    }

    private Voice? Find(int id)
    {
        foreach (var voice in voices)
            if (voice.Id == id && voice.Samples is not null) return voice;
        return null;
    }
}
