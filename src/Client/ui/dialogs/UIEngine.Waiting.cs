namespace Quorvel.Client;

/// <summary>The overlay that keeps the player from pressing anything while the game waits for a reply.</summary>
public partial class UIEngine
{
    /// <summary>True while the player has to wait for a reply.</summary>
    public bool waiting;

    /// <summary>Seconds since the wait began, or since it last counted as a failure of the link.</summary>
    public float waitTimer;

    /// <summary>
    /// Each time the player has waited this many seconds, that counts as a failure of the link. If no reply is due any longer, the wait
    /// ends instead.
    /// </summary>
    public float maxWaitTime = 50;

    private void showWaiting()
    {
        // The two waits have nothing to do with each other: no reply to a command may let the player go on with the old time.
        var waits = waiting || initFinished && i.sync is { isWaking: true };
        waitUI?.Active = waits;
        cutOffUI?.Active = i.r is { isCutOff: true } || i.rtsX is { isMapCutOff: true };
        if (!waits)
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
        i.sync?.isWaking = false;
        toast(i.lng.getText("TryLater"), "red");
    }
}
