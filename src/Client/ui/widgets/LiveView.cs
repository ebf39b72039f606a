namespace Quorvel.Client;

/// <summary>
/// A part of a screen that follows the game's state. It is updated when it is shown, several times a second from then on, and at once after
/// a press.
/// </summary>
public abstract class LiveView : GameBehaviour
{
    /// <summary>Seconds between two updates.</summary>
    public float period = 0.2f;

    private float wait;
    private int touches;

    public override void OnEnabled() => updateUI();

    public override void OnFrame()
    {
        wait -= Stage.Clock.TrueStep;
        if (wait > 0 && touches == Stage.Pointer.Touches) return;
        (wait, touches) = (period, Stage.Pointer.Touches);
        updateUI();
    }

    public abstract void updateUI();
}
