using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The game's sounds, and its music: one piece after another, in random order.</summary>
public partial class CtlAudio : GameBehaviour
{
    /// <summary>The setting that mutes the music on this device.</summary>
    internal const string NoMusic = "NoMusic";

    private const string Folder = "Audio/", Effects = "Audio/Effects/";

    /// <summary>The name of the first piece of music.</summary>
    public string initBMGName;

    /// <summary>The names of the other pieces that come with the game. None of them is played before it is ready.</summary>
    public string[] bgMusicList = [];

    [Scene] public SoundSource musicAudioSource, longEffectAudioSource, shortEffectAudioSource;

    public List<SoundClip> musicClips = [];

    public bool musicPlaying;

    internal bool isMusicMuted => musicAudioSource.Muted;

    public override void OnCreated() => musicAudioSource.Muted = Preferences.GetNumber(NoMusic) == 1;

    public override void OnEnabled()
    {
        if (musicClips.Count == 0 && Stage.Sound.Clip(Folder + initBMGName) is { } first) musicClips.Add(first);
        Run(checkLocalMusicList());
    }

    public override void OnFrame() => playMusic();

    /// <summary>Waits until the pieces that come with the game are ready, and adds them one by one.</summary>
    public virtual IEnumerator checkLocalMusicList()
    {
        foreach (var name in bgMusicList)
        {
            if (Stage.Sound.Clip(Folder + name) is not { } clip) continue;
            while (!clip.Ready && !clip.Failed) yield return null;
            if (!clip.Failed && !musicClips.Contains(clip)) musicClips.Add(clip);
        }
    }

    public virtual void playMusic()
    {
        if (musicPlaying)
        {
            musicPlaying = musicAudioSource.Playing;
            return;
        }
        if (musicClips.Count == 0 || musicAudioSource.Muted) return;
        var clip = musicClips[Stage.Random.Next(musicClips.Count)];
        if (!clip.Ready) return;
        musicAudioSource.Clip = clip;
        musicAudioSource.Play();
        musicPlaying = true;
    }

    public virtual void click() => Play(shortEffectAudioSource, "click");
    public virtual void chestOpen() => Play(longEffectAudioSource, "chestOpen");
    public virtual void councilOpen() => Play(longEffectAudioSource, "councilClip");
    public virtual void battleChoiceUI() => Play(shortEffectAudioSource, "battleOpen");
    public virtual void selGate() => Play(shortEffectAudioSource, "sel_gate");
    public virtual void selFortress() => Play(shortEffectAudioSource, "sel_fortress");
    public virtual void selDrum() => Play(shortEffectAudioSource, "sel_drum");
    public virtual void selCheer() => Play(shortEffectAudioSource, "sel_cheer");
    public virtual void selBarrack() => Play(shortEffectAudioSource, "sel_barracks");

    public virtual void muteMusic() => musicAudioSource.Muted = true;

    public virtual void unmuteMusic() => musicAudioSource.Muted = false;

    private void Play(SoundSource source, string effect)
    {
        source.Clip = Stage.Sound.Clip(Effects + effect);
        source.Play();
    }
}
