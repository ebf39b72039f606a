using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Switches all sound off and on. Its sign shows what a press will do.</summary>
public class BtnMute : GameBehaviour, IPointerDown
{
    public override void OnEnabled() => Show();

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        var mute = !Stage.Sound.Muted;
        Preferences.Set("Mute", mute ? 1 : 0);
        Stage.Sound.Muted = Stage.Sound.Paused = mute;
        Show();
        i.analysisEvent(mute ? "MuteClick" : "UnmuteClick", "", "", 1);
    }

    /// <summary>Picture and tip say what a press will do.</summary>
    private void Show() => (Get<Image>().SpriteName, Get<Tip>().Key) = Stage.Sound.Muted ? ("musicOn", "SoundOn") : ("musicOff", "SoundOff");
}
