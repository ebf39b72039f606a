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

    /// <summary>The most seconds that the player waits while the server can't be reached. Nobody knows how long that will last.</summary>
    private const float LongestVainWait = 3;

    private void showWaiting()
    {
        // The two waits have nothing to do with each other: no reply to a command may let the player go on with the old time.
        var (isWaking, isCutOff) = (initFinished && i.sync is { isWaking: true }, i.r is { isCutOff: true });
        waitUI?.Active = waiting || isWaking;
        cutOffUI?.Active = isCutOff || i.rtsX is { isMapCutOff: true };
        if (!waiting && !isWaking)
        {
            waitTimer = 0;
            return;
        }
        waitTimer += Stage.Clock.TrueStep;
        if (waitTimer <= (isCutOff ? LongestVainWait : maxWaitTime)) return;
        waitTimer = 0;
        if (isCutOff)
        {
            // The player can't do anything else before the city opens, before the game knows the time, while he chooses a name and a password, or after he has left.
            if (!initFinished || i.isEnding || isWaking || startUI.ActiveInScene || !i.refuseRequests()) return;
        }
        else if (i.r is { isIdle: true }) toast(i.lng.getText("TryLater"), "red");
        else
        {
            i.r?.commandFailed();
            return;
        }
        waiting = false;
        i.sync?.isWaking = false;
    }
}
