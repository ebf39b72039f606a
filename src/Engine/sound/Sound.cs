namespace Quorvel.Engine;

/// <summary>
/// All sounds that the player hears. Clips are named by their resource path ("Audio/Effects/click"), and effects can also be named by the
/// last part of it ("click"). If there is no sound device, everything works the same way, but in silence.
/// </summary>
public sealed class Sound
{
    private const string Effects = "Audio/Effects/";

    private readonly Dictionary<string, SoundClip?> clips = [];
    private float volume = 1;
    private bool muted, paused, away;

    public Mixer Mixer { get; } = new();

    /// <summary>Whether the mixer's sound is ever played. Otherwise, clips have only a length. This must be set before the first clip is used.</summary>
    public bool Heard { get; set; }

    /// <summary>Loudness of everything, 0 to 1.</summary>
    public float Volume
    {
        get => volume;
        set
        {
            volume = Math.Clamp(value, 0, 1);
            Mixer.Volume = muted ? 0 : volume;
        }
    }

    /// <summary>If true, sounds play on but can't be heard.</summary>
    public bool Muted
    {
        get => muted;
        set
        {
            muted = value;
            Mixer.Volume = muted ? 0 : volume;
        }
    }

    /// <summary>True pauses the music at its current place and drops short sounds.</summary>
    public bool Paused
    {
        get => Mixer.Paused;
        set
        {
            paused = value;
            Mixer.Paused = paused || away;
        }
    }

    /// <summary>True pauses the sound, just as <see cref="Paused"/> does, while the player is away from the game.</summary>
    public bool Away
    {
        set
        {
            away = value;
            Mixer.Paused = paused || away;
        }
    }

    /// <summary>Raised for every sound that starts, even if it can't be heard.</summary>
    public event Action<SoundClip>? Started;

    public static bool Has(string name) => Resources.Has(name) || Resources.Has(Effects + name);

    /// <summary>Plays an effect. If it isn't ready yet, it stays silent this time, since it would come too late.</summary>
    public void PlayOnce(string name, float loudness = 1)
    {
        if (Clip(name) is not { } clip) return;
        Started?.Invoke(clip);
        if (clip.Samples is { } samples) Mixer.Play(samples, loudness);
    }

    /// <summary>The clip of that name, or null if there is none. It is always the same object, and is made ready in the background.</summary>
    public SoundClip? Clip(string name)
    {
        if (clips.TryGetValue(name, out var clip)) return clip;
        if (Resources.Has(name)) clip = Packaged(name);
        else if (Resources.Has(Effects + name)) clip = Clip(Effects + name);
        else Log.Error($"There is no sound {name}");
        return clips[name] = clip;
    }

    /// <summary>A new clip from the bytes of an MP3 or Ogg file, or of an XML file that describes the sound.</summary>
    public SoundClip Clip(string name, byte[] content) => new(name, () => content, Heard);

    /// <summary>Makes all effects ready before they are needed.</summary>
    public void Prepare()
    {
        foreach (var file in Resources.In(Effects.TrimEnd('/'))) Clip(Path.ChangeExtension(file, null));
    }

    private SoundClip Packaged(string name) => new(name, () => Resources.Bytes(name)!, Heard);

    internal void Tell(SoundClip clip) => Started?.Invoke(clip);
}
