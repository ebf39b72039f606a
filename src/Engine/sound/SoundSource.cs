namespace Quorvel.Engine;

/// <summary>Plays one clip at a time, either once or again and again. It stops when its object is hidden.</summary>
public sealed class SoundSource : Behaviour
{
    private bool loop;
    private float volume = 1;
    private bool muted;
    private SoundClip? playing;
    private bool started;
    private double played;
    private int voice;

    public SoundClip? Clip { get; set; }

    /// <summary>The name of a packaged clip, which can be set instead of <see cref="Clip"/>.</summary>
    public string? ClipName { get; set; }

    /// <summary>If true, the clip starts whenever the object is shown.</summary>
    public bool PlayWhenShown { get; set; }

    public bool Loop
    {
        get => loop;
        set
        {
            loop = value;
            Change();
        }
    }

    public float Volume
    {
        get => volume;
        set
        {
            volume = Math.Clamp(value, 0, 1);
            Change();
        }
    }

    /// <summary>If true, the clip plays on but can't be heard.</summary>
    public bool Muted
    {
        get => muted;
        set
        {
            muted = value;
            Change();
        }
    }

    public bool Playing => playing is not null;

    private float Heard => muted ? 0 : volume;

    /// <summary>Starts the clip from its beginning as soon as it is ready. It replaces the one that is playing.</summary>
    public void Play()
    {
        Stop();
        Clip ??= ClipName is null ? null : Stage.Sound.Clip(ClipName);
        if (!Object.ActiveInScene) return;
        playing = Clip;
        Begin();
    }

    public void Stop()
    {
        if (voice != 0) Stage.Sound.Mixer.Stop(voice);
        (playing, started, played, voice) = (null, false, 0, 0);
    }

    public override void OnEnabled()
    {
        if (PlayWhenShown) Play();
    }

    public override void OnDisabled() => Stop();

    public override void OnFrame()
    {
        if (playing is null || Stage.Sound.Paused) return;
        if (!started) Begin();
        else if ((played += Stage.Clock.TrueStep) >= playing.Length && !loop) Stop();
    }

    private void Begin()
    {
        if (playing is { Failed: true }) Stop();
        if (playing is not { Ready: true }) return;
        started = true;
        Stage.Sound.Tell(playing);
        if (playing.Samples is { } samples) voice = Stage.Sound.Mixer.Start(samples, Heard, loop);
    }

    private void Change()
    {
        if (voice != 0) Stage.Sound.Mixer.Change(voice, Heard, loop);
    }
}
