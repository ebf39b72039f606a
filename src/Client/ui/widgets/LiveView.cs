namespace Quorvel.Client;

/// <summary>A part of a screen that follows the game's state: filled when it is shown, and several times a second from then on.</summary>
public abstract class LiveView : GameBehaviour
{
    private const float Period = 0.2f;

    private float wait;

    public override void OnEnabled()
    {
        wait = Period;
        updateUI();
    }

    public override void OnFrame()
    {
        wait -= Stage.Clock.TrueStep;
        if (wait > 0) return;
        wait += Period;
        updateUI();
    }

    public abstract void updateUI();
}
