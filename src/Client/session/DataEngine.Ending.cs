using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How a session ends: what the player did is stored on this device and, if the server can be reached, uploaded.</summary>
public partial class DataEngine
{
    /// <summary>The most seconds that the end of a session may take.</summary>
    private const double LongestEnding = 10;

    /// <summary>The same for the last heartbeat if the server hasn't answered for a while. Many players then start the game again at once.</summary>
    private const double LongestLastTry = 1;

    private Routine ending;
    private double latestEnd;
    private IDisposable endingBeforeQuit;

    /// <summary>
    /// Ends the session and restarts the game, which then lets the player choose an account. If the
    /// program is closed before that, he can choose at the next start.
    /// </summary>
    public virtual IEnumerator logoutGame()
    {
        Preferences.Set(LoggedOut, 1);
        Preferences.Save();
        return restartGame();
    }

    private IEnumerator restartGame()
    {
        u.waiting = true;
        while (!end().Finished) yield return null;
        GameScene.Open(Stage);
    }

    /// <summary>Ends the session, then the program.</summary>
    public virtual IEnumerator quitGame()
    {
        while (!end().Finished) yield return null;
        Stage.Platform.Quit();
    }

    /// <summary>Waits until the last heartbeat has been answered, can't get through, or takes too long. A heartbeat that fails once is sent again.</summary>
    public virtual IEnumerator checkFinalHB()
    {
        // If the server hasn't answered for a while, one more attempt is made at once.
        var lastFailure = r.nextRetryTimer = 0;
        var lastTry = Stage.Clock.Seconds + LongestLastTry;
        while (finalHBRunning && enableHeartbeat && r.globalStatus && Stage.Clock.Seconds < latestEnd
            && (!r.isCutOff || r.nextRetryTimer == lastFailure && Stage.Clock.Seconds < lastTry))
        {
            Nucleus.hurry();
            yield return null;
        }
        xDebug.Log("2. ---------- 退出游戏心跳执行完成");
    }

    public override void OnDestroyed() => endingBeforeQuit?.Dispose();

    /// <summary>Ends the session before the program quits, even if the player has closed the window.</summary>
    private async System.Threading.Tasks.Task endBeforeQuit()
    {
        for (var last = end(); !last.Finished;) await System.Threading.Tasks.Task.Delay(5);
    }

    private Routine end() => ending ??= Run(endSession());

    private IEnumerator endSession()
    {
        latestEnd = Stage.Clock.Seconds + LongestEnding;
        // Store the changes on this device before waiting for anything.
        if (d?.db != null)
        {
            u.cancelPlacing();
            saveAndUpload();
        }
        if (enableHeartbeat && enableRUpdate && r.globalStatus)
        {
            xDebug.Log("1. ------------- 退出游戏 心跳请求");
            finalHBRunning = true;
            var isUnderWay = !sync.allowHeartbeat;
            xDebug.Log(isUnderWay ? "正在心跳，等待当前心跳完成即可" : "d.timer=9999 让sync自己触发一次心跳");
            if (!isUnderWay) d.timer = 9999;
            yield return checkFinalHB();
            sync.saveWritten();
            if (!finalHBRunning && sync.hasNews)
            {
                // The heartbeat that was just answered didn't contain the player's last deeds yet, so another one uploads them.
                (finalHBRunning, d.timer) = (true, 9999);
                yield return checkFinalHB();
            }
        }
        // Stop the game, because from now on nothing could be stored or sent. Anything that comes due later is caught up on when the city opens again.
        enableFrameUpdate = enableHeartbeat = enableAUpdate = enableRTSUpdate = enableRUpdate = allowLocalSync = false;
        xDebug.Log("最终的心跳完成，进入下一步，等待nucleus");
        a?.closeConnection();
        rtsX?.closeConnection();
        while (!Nucleus.isIdle && Stage.Clock.Seconds < latestEnd)
        {
            Nucleus.hurry();
            yield return null;
        }
        xDebug.Log("4. --------- Nucles线程执行完成");
    }
}
