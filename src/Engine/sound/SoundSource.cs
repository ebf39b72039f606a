namespace Quorvel.Engine;

/// <summary>Plays one clip at a time, once or over and over; silent from the moment its object is hidden.</summary>
public sealed class SoundSource : Behaviour
{
    public SoundClip? Clip { get; set; }

    public bool Loop { get; set; }

    public float Volume { get; set; } = 1;

    public bool Muted { get; set; }

    public bool Playing { get; private set; }

    /// <summary>Starts the clip from its beginning, as soon as it is ready.</summary>
    public void Play() => Playing = Clip is not null;

    public void Stop() => Playing = false;
}
