namespace Quorvel.Engine;

/// <summary>All that the player hears. Clips are named by their resource path ("Audio/Effects/click"), effects also by their last part ("click").</summary>
public sealed class Sound
{
    /// <summary>Loudness of everything, 0 to 1.</summary>
    public float Volume { get; set; } = 1;

    /// <summary>True plays on without being heard.</summary>
    public bool Muted { get; set; }

    /// <summary>True holds everything where it is.</summary>
    public bool Paused { get; set; }

    public void PlayOnce(string name, float volume = 1) { }

    /// <summary>True when there is a clip of that name.</summary>
    public static bool Has(string name) => Resources.Bytes(name) is not null;

    /// <summary>The clip of that name, always the same one, or null when there is none. It is made ready in the background.</summary>
    public SoundClip? Clip(string name) => null;

    /// <summary>A clip from the bytes of an MP3 or Ogg file or of a recipe.</summary>
    public SoundClip Clip(string name, byte[] content) => new(name);
}
