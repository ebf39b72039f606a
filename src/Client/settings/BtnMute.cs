using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Switches all sound off and on.</summary>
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

    /// <summary>
    /// The picture shows whether there is sound now, the tip says what a press will
    /// do. Each picture is named after what the press will do.
    /// </summary>
    private void Show() => (Get<Image>().SpriteName, Get<Tip>().Key) = Stage.Sound.Muted ? ("musicOn", "SoundOn") : ("musicOff", "SoundOff");
}
