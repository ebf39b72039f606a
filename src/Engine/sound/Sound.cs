namespace Quorvel.Engine;

/// <summary>
/// Everything that the player hears. Clips are named by their resource path ("Audio/Effects/click"), effects also by their last
/// part ("click"). Without a listener everything goes the same way, in silence.
/// </summary>
public sealed class Sound
{
    private const string Effects = "Audio/Effects/";

    private readonly Dictionary<string, SoundClip?> clips = [];
    private float volume = 1;
    private bool muted, paused, away;

    public Mixer Mixer { get; } = new();

    /// <summary>True when something plays what the mixer puts out. Decided before the first clip is asked for.</summary>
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

    /// <summary>True plays on without being heard.</summary>
    public bool Muted
    {
        get => muted;
        set
        {
            muted = value;
            Mixer.Volume = muted ? 0 : volume;
        }
    }

    /// <summary>True holds the music where it is, and drops short sounds.</summary>
    public bool Paused
    {
        get => Mixer.Paused;
        set
        {
            paused = value;
            Mixer.Paused = paused || away;
        }
    }

    /// <summary>True does the same until the player is back at the game.</summary>
    public bool Away
    {
        set
        {
            away = value;
            Mixer.Paused = paused || away;
        }
    }

    /// <summary>Raised for every sound that starts, heard or not.</summary>
    public event Action<SoundClip>? Started;

    /// <summary>True when there is a clip of that name.</summary>
    public static bool Has(string name) => Resources.Has(name) || Resources.Has(Effects + name);

    /// <summary>Plays an effect. One that isn't ready yet stays silent this time, since it would come late.</summary>
    public void PlayOnce(string name, float loudness = 1)
    {
        if (Clip(name) is not { } clip) return;
        Started?.Invoke(clip);
        if (clip.Samples is { } samples) Mixer.Play(samples, loudness);
    }

    /// <summary>The clip of that name, always the same one, or null when there is none. It is made ready in the background.</summary>
    public SoundClip? Clip(string name)
    {
        if (clips.TryGetValue(name, out var clip)) return clip;
        if (Resources.Has(name)) clip = Packaged(name);
        else if (Resources.Has(Effects + name)) clip = Clip(Effects + name);
        else Log.Error($"There is no sound {name}");
        return clips[name] = clip;
    }

    /// <summary>A new clip from the bytes of an MP3 or Ogg file, or of a recipe.</summary>
    public SoundClip Clip(string name, byte[] content) => new(name, () => content, Heard);

    /// <summary>Makes all effects ready before they are needed.</summary>
    public void Prepare()
    {
        foreach (var file in Resources.In(Effects.TrimEnd('/'))) Clip(Path.ChangeExtension(file, null));
    }

    private SoundClip Packaged(string name) => new(name, () => Resources.Bytes(name)!, Heard);

    internal void Tell(SoundClip clip) => Started?.Invoke(clip);
}
