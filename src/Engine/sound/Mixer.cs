namespace Quorvel.Engine;

/// <summary>
/// Adds up all that plays. The sound device's thread fetches the sum, other threads start and stop voices at any time.
/// Levels never jump, so nothing clicks.
/// </summary>
public sealed class Mixer
{
    public const int Rate = 48000;

    private const int MostVoices = 32;
    private const int MostEffects = 24;
    private const int Block = 1024;
    private const float Rise = 1000f / Rate;
    private const float Fall = 100f / Rate;
    // Repeated starts within this time are one sound to the ear, only louder.
    private const int SameMoment = Rate / 30;

    private readonly Lock gate = new();
    private readonly Voice[] voices = Array.ConvertAll(new Voice[MostVoices], _ => new Voice());
    private float volume = 1;
    private float reached = 1;
    private bool paused;
    private int started;

    /// <summary>Loudness of everything, 0 to 1.</summary>
    public float Volume
    {
        get => volume;
        set
        {
            lock (gate) volume = Math.Clamp(value, 0, 1);
        }
    }

    /// <summary>True holds every voice where it is.</summary>
    public bool Paused
    {
        get => paused;
        set
        {
            lock (gate) paused = value;
        }
    }

    public int Playing
    {
        get
        {
            lock (gate) return voices.Count(voice => voice.Samples is not null);
        }
    }

    /// <summary>Plays it once. When too much is heard already, the oldest effect makes room.</summary>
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

    /// <summary>Plays it until it ends or is stopped; the number returned names the voice from then on, 0 none.</summary>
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

    /// <summary>The next moment of sound: a left and a right sample for each frame, from -1 to 1.</summary>
    public void Mix(Span<float> output)
    {
        output.Clear();
        for (var part = output; part.Length > 0; part = part[Math.Min(part.Length, Block)..]) Add(part[..Math.Min(part.Length, Block)]);
    }

    private void Add(Span<float> output)
    {
        lock (gate)
        {
            if (paused && reached == 0) return;
            foreach (var voice in voices)
                if (voice.Samples is not null) voice.AddTo(output);
            var goal = paused ? 0 : volume;
            for (var i = 0; i + 1 < output.Length; i += 2)
            {
                reached = Approach(reached, goal);
                output[i] = Limit(output[i] * reached);
                output[i + 1] = Limit(output[i + 1] * reached);
            }
        }
    }

    private int Start(Samples samples, float loudness, bool loop, bool kept)
    {
        foreach (var voice in voices)
        {
            if (voice.Samples is not null || samples.Frames == 0) continue;
            if (++started <= 0) started = 1;
            voice.Begin(started, samples, loudness, loop, kept);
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

    private static float Approach(float level, float goal) =>
        level < goal ? Math.Min(level + Rise, goal) : Math.Max(level - Fall, goal);

    /// <summary>Leaves quiet sound as it is and bends what would be too loud, instead of cutting it.</summary>
    private static float Limit(float sample)
    {
        const float Straight = 0.7f;
        var size = Math.Abs(sample);
        if (size <= Straight) return sample;
        var over = (size - Straight) / (1 - Straight);
        return MathF.CopySign(Straight + (1 - Straight) * over / (1 + over), sample);
    }

    private sealed class Voice
    {
        private float level;

        public int Id { get; private set; }
        public Samples? Samples { get; private set; }
        public int At { get; private set; }
        public float Loudness { get; set; }
        public bool Loop { get; set; }

        /// <summary>Somebody may still change or stop it.</summary>
        public bool Kept { get; private set; }

        public bool Ending { get; set; }

        public void Begin(int id, Samples samples, float loudness, bool loop, bool kept)
        {
            (Id, Samples, Loudness, Loop, Kept) = (id, samples, loudness, loop, kept);
            (At, level, Ending) = (0, 0, false);
        }

        public void AddTo(Span<float> output)
        {
            var data = Samples!.Data;
            var (channels, frames, right) = (Samples.Channels, Samples.Frames, Samples.Channels - 1);
            var goal = (Ending ? 0 : Loudness) / short.MaxValue;
            for (var i = 0; i + 1 < output.Length; i += 2)
            {
                if (At >= frames)
                {
                    if (!Loop) break;
                    At = 0;
                }
                if (level != goal) level = level < goal ? Math.Min(level + Rise / short.MaxValue, goal) : Math.Max(level - Fall / short.MaxValue, goal);
                output[i] += data[At * channels] * level;
                output[i + 1] += data[At * channels + right] * level;
                At++;
            }
            if ((At >= frames && !Loop) || (Ending && level == 0)) Samples = null;
        }
    }
}
