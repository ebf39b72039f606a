using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How a session ends: what the player did is stored on this device and, if the server can be reached, uploaded.</summary>
public partial class DataEngine
{
    /// <summary>The most seconds that the end of a session may take.</summary>
    private const double LongestEnding = 10;

    /// <summary>
    /// The most seconds for uploading the last deeds, and the same if the server hasn't answered for a while. They are stored on this device and uploaded at the
    /// next start anyway, and many players start the game again at once.
    /// </summary>
    private const double LongestUpload = 3, LongestVainUpload = 1;

    /// <summary>The pause after a failed attempt to upload them.</summary>
    private const double ShortPause = 0.5;

    private Routine ending;
    private double endingSince;
    private IDisposable endingBeforeQuit;

    /// <summary>
    /// Ends the session and restarts the game, which then lets the player choose an account. If the
    /// program is closed before that, he can choose at the next start.
    /// </summary>
    public virtual IEnumerator logoutGame()
    {
        if (d is { isUnsaved: true })
        {
            // The log-out would lose the latest changes.
            d.tellUnsaved();
            yield break;
        }
        Preferences.Set(LoggedOut, 1);
        Preferences.Save();
        yield return restartGame();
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

    /// <summary>Waits until the last heartbeat has been answered or takes too long.</summary>
    public virtual IEnumerator checkFinalHB()
    {
        while (finalHBRunning && enableHeartbeat && r.globalStatus && endingTime < (r.isCutOff ? LongestVainUpload : LongestUpload))
        {
            r.nextRetryTimer = Math.Min(r.nextRetryTimer, r.networkTimer + ShortPause);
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

    /// <summary>How many seconds ago the end of the session began.</summary>
    private double endingTime => Stage.Clock.Seconds - endingSince;

    internal bool isEnding => ending is not null;

    private Routine end() => ending ??= Run(endSession());

    private IEnumerator endSession()
    {
        endingSince = Stage.Clock.Seconds;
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
        while (!Nucleus.isIdle && endingTime < LongestEnding)
        {
            Nucleus.hurry();
            yield return null;
        }
        xDebug.Log("4. --------- Nucles线程执行完成");
    }
}
