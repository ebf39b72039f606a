namespace Quorvel.Client;

/// <summary>The overlay that keeps the player from pressing on while a reply is awaited.</summary>
public partial class UIEngine
{
    /// <summary>The player must wait for a reply.</summary>
    public bool waiting;

    /// <summary>Seconds that the present wait has lasted since it began or was last reported.</summary>
    public float waitTimer;

    /// <summary>
    /// A longer wait counts as a failure of the link, and as one more each time it has lasted as long again; or it ends,
    /// when there is nothing left to wait for.
    /// </summary>
    public float maxWaitTime = 50;

    private void showWaiting()
    {
        waitUI?.Active = waiting;
        cutOffUI?.Active = i.r is { isCutOff: true };
        if (!waiting)
        {
            waitTimer = 0;
            return;
        }
        waitTimer += Stage.Clock.TrueStep;
        if (waitTimer <= maxWaitTime) return;
        waitTimer = 0;
        if (i.r is not { isIdle: true })
        {
            i.r?.commandFailed();
            return;
        }
        waiting = false;
        toast(i.lng.getText("TryLater"), "red");
    }
}
