namespace Quorvel.Client;

/// <summary>
/// Active while the player shares something outside the game. The sharing counts as over once he is back in the game, or after a few seconds.
/// </summary>
public class CtlProtraitMask : GameBehaviour
{
    private const int LastFrame = 5;
    private const float Longest = 5;

    /// <summary>
    /// While something is being shared, this counts the frames since the player came back to the game. Otherwise, it counts the frames since the mask
    /// was shown.
    /// </summary>
    public int activeFrames;

    public bool focusing;

    /// <summary>How many seconds the sharing has taken.</summary>
    public float idleTimer;

    public override void OnEnabled() => (activeFrames, focusing, idleTimer) = (0, false, 0);

    public override void OnFocus(bool hasFocus) => focusing = hasFocus;

    public override void OnFrame()
    {
        if (focusing && i.sharing && ++activeFrames >= LastFrame) end();
        if (i.sharing && (idleTimer += Stage.Clock.TrueStep) >= Longest) end();
        if (!i.sharing && ++activeFrames >= LastFrame) end();
    }

    private void end()
    {
        i.sharing = false;
        Object.Active = false;
    }
}

public partial class DataEngine
{
    /// <summary>Whether the player is sharing something outside the game.</summary>
    public bool sharing;
}
