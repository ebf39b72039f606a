using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The last steps into the city, the same for a stored account and after a log-in.</summary>
public partial class DataEngine
{
    /// <summary>The first heartbeat of the session.</summary>
    public Gear syncInitGear;

    /// <summary>Counts the attempts to enter the city: one that a newer attempt has overtaken leads nowhere.</summary>
    private int entry;

    /// <summary>Sends the first heartbeat, and opens the city when it is answered.</summary>
    private IEnumerator enterGame()
    {
        var mine = ++entry;
        if (!syncFirstInit)
        {
            xDebug.Log("sync 初始化 syncInited 入口 调用");
            sync = new Sync();
            sync.initSync(this);
            syncInitGear = new Gear("method", sync.heartbeatInit);
            syncInitGear.run();
            xDebug.Log("sync 初始化 sync.heartbeatInit 调用");
            syncFirstInit = true;
        }
        while (!syncInitGear.gearUp)
        {
            yield return null;
            if (entry != mine) yield break;
        }
        xDebug.Log("syncInited 设置为 true  进行下一步");
        syncInited = true;
        while (!continueInit)
        {
            yield return null;
            if (entry != mine) yield break;
        }
        if (allowDebug) xDebug.Log("已经收到heartbeat callback");
        battleInit();
        initAsyncFinished = true;
        yield return finishInit();
    }

    /// <summary>A refused first heartbeat doesn't open the city: the player has read why, and can start again.</summary>
    private IEnumerator firstReply(BSONObject reply)
    {
        var mine = entry;
        yield return sync.heartbeatCallback(reply);
        if (continueInit || reply.HasField("needResync") || entry != mine || !r.globalStatus) yield break;
        if (succeeded(reply)) u.toast(lng.getText("unknownError"), "red");
        entry++;
        openAccountScreens();
    }

    /// <summary>
    /// The server doesn't know the account of the open city any more, or its password has changed: nothing that is done there could be kept. The next start
    /// says so, and offers other accounts.
    /// </summary>
    internal void leaveRefusedCity()
    {
        if (ending is not null) return;
        enableHeartbeat = false;
        Run(restartGame());
    }

    /// <summary>The database is brought up to date, the other links and the rules start, and the city opens.</summary>
    public virtual IEnumerator finishInit()
    {
        if (!attempt(prepareDatabase)) yield break;
        Exception failure = null;
        var job = new Gear("method", () =>
        {
            try
            {
                servicesInit();
            }
            catch (Exception exception)
            {
                failure = exception;
            }
        });
        job.run();
        while (!job.gearUp) yield return null;
        attempt(() =>
        {
            if (failure != null) throw new InvalidOperationException("The game's rules can't start", failure);
            openCity();
        });
    }

    /// <summary>Starts the rules' services. This is a job because working out what the city earned meanwhile takes time.</summary>
    public virtual void servicesInit()
    {
        lock (Database.gate)
        {
            bm = new BuffManager();
            bm.init(this);
            t = new TimeService();
            t.init(this);
            t.updateStartedMinute();
            t.updateOfflineIncome();
            miss = new Mission();
            miss.init(this);
            tk = new Task();
            tk.init(this);
        }
    }

    public virtual void uiEngineInit()
    {
        if (allowDebug) xDebug.Log("uiEngineInit called");
        u.Run(u.initScene());
        u.initWidgets();
        u.initFinished = true;
        u.waiting = false;
        u.initTutorial();
    }

    private void prepareDatabase()
    {
        if (d.uuid.Contains(debugMarker, StringComparison.Ordinal) || d.uuid.Contains(char.ToUpperInvariant(debugMarker[0]) + debugMarker[1..], StringComparison.Ordinal))
            xDebug.allowLog = allowLog = allowDebug = true;
        if (d.db["gameSettings"]["translationKey"] is { } key) Preferences.Set("translationKey", key.str);
        dbLngCheck();
        if (lng.lngName != preferLng)
        {
            xDebug.Log("载入玩家制定的语言 " + preferLng);
            lng.changeLngName(preferLng);
        }
        Preferences.Set(SpokenLanguage, preferLng);
        dbVersionCheck();
        dbFix();
        // A log-in, as after an update, brings the mailbox as the server once stored it.
        trimMessages();
        returnPlacing();
        returnRevenge();
        checkKingSlotUnlock();
        checkChestSlotUnlock();
        anyChestReadyToActivate();
        checkBroArmy();
        refreshUpgradingCivilizationID();

        a = new ActiveX { i = this };
        a.init();
        enableAUpdate = true;
        if (isRTSOk)
        {
            rtsX = new RTSX { i = this };
            rtsX.init();
        }
        r.initRTSSession(BSONObject.obj);
        openArenas();
    }

    private void openCity()
    {
        enableFrameUpdate = enableHeartbeat = true;
        uiEngineInit();
        if (allowDebug) updateDBID();
        updateCurrentPopulation();
        // What the orders bring needs the rules.
        renewOrders();
        takeOldOrders();
        claimForgottenPrizes();
        payTranslation();
        resumeSpecialChest();
        checkUpgradeNotice();
        tellNewAttacks();
        saveAndUpload();
        sm = Object.Get<SocialManager>();
        sm?.setShareCallback(shareSuccessCallback, shareCallback);
        initAnalysis();
        r.getRank();
    }

    /// <summary>A failure in the last steps is reported, and the player can start again from the first screen.</summary>
    private bool attempt(Action work)
    {
        try
        {
            lock (Database.gate) work();
            return true;
        }
        catch (Exception exception)
        {
            ExceptionHandler(exception);
            stopPlaying();
            u.toast(lng.getText("unknownError"), "red");
            openAccountScreens();
            return false;
        }
    }

    /// <summary>The rules and the city's buildings rest, and the lasting links close: nothing works on a database that is being replaced.</summary>
    private void stopPlaying()
    {
        foreach (var item in u.buildingUIRoot.Children)
            if (item.Get<Building>() is { } building) building.b = false;
        enableFrameUpdate = enableHeartbeat = enableAUpdate = enableRTSUpdate = false;
        a?.closeConnection();
        rtsX?.closeConnection();
        // Whoever has to log in again does so in the city.
        u.exitRTSSignal |= u.RTSUI is { Active: true };
        u.initFinished = false;
    }
}
