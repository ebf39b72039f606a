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
    /// The picture shows whether there is sound now, and the tip says what a press will do. Only the
    /// picture's name is misleading: "musicOn" is the picture for "the sound is off".
    /// </summary>
    private void Show() => (Get<Image>().SpriteName, Get<Tip>().Key) = Stage.Sound.Muted ? ("musicOn", "SoundOn") : ("musicOff", "SoundOff");
}
