using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>Receives what a stage plays, so that tests need no sound device.</summary>
internal sealed class Listener
{
    public Listener() => Stage.Sound.Heard = true;

    public Stage Stage { get; } = new();

    public static Listener Silent()
    {
        var listener = new Listener();
        listener.Stage.Sound.Heard = false;
        return listener;
    }

    public SoundClip Clip(string recipe) => Ready(Stage.Sound.Clip("test", System.Text.Encoding.UTF8.GetBytes(recipe)));

    public static SoundClip Ready(SoundClip clip)
    {
        Assert.True(SpinWait.SpinUntil(() => clip.Ready || clip.Failed, Device.Patience));
        return clip;
    }

    public SoundSource Source(SoundClip clip) => new SceneObject(Stage, "source").Add(new SoundSource { Clip = clip });

    /// <summary>Lets some time pass and returns the samples for the left ear.</summary>
    public float[] Hear(double seconds)
    {
        var both = new float[(int)(seconds * Mixer.Rate) * 2];
        Stage.Sound.Mixer.Mix(both);
        return both.Where((_, i) => i % 2 == 0).ToArray();
    }

    public float[] Hear(SoundClip clip)
    {
        Source(clip).Play();
        return Hear(clip.Length);
    }

    /// <summary>The pitch of a steady tone, found by counting how often it crosses zero.</summary>
    public static double Pitch(float[] sound)
    {
        var crossings = Enumerable.Range(1, sound.Length - 1).Where(i => sound[i - 1] < 0 && sound[i] >= 0).ToList();
        return (crossings.Count - 1) * (double)Mixer.Rate / (crossings[^1] - crossings[0]);
    }

    public static float LargestStep(float[] sound) => Enumerable.Range(1, sound.Length - 1).Max(i => Math.Abs(sound[i] - sound[i - 1]));
}
