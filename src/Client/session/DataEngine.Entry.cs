using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The last steps into the city. They are the same whether the game opens a stored account or the player has just logged in.</summary>
public partial class DataEngine
{
    /// <summary>The first heartbeat of the session.</summary>
    public Gear syncInitGear;

    /// <summary>The number of attempts to enter the city. An attempt stops when a newer one has begun.</summary>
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

    /// <summary>
    /// Handles the reply to the first heartbeat. If the server has refused the heartbeat, the city
    /// doesn't open: the player is told why, and can start again.
    /// </summary>
    private IEnumerator firstReply(BSONObject reply)
    {
        var mine = entry;
        yield return sync.heartbeatCallback(reply);
        if (continueInit || reply.HasField("needResync") || entry != mine || !r.globalStatus) yield break;
        if (succeeded(reply)) u.toast(lng.getText("unknownError"), "red");
        entry++;
        if (u.sceneLoaded) leaveRefusedCity();
        else
        {
            if (offeredAccounts.Count > 0) loadAccountsUI();
            openAccountScreens();
        }
    }

    /// <summary>
    /// Called when the server no longer lets the player into the open city, for example because it refuses his password. Nothing that he does there
    /// could be saved, so the game starts again, tells him why, and offers other accounts. It also starts again if the server has a new key.
    /// </summary>
    public virtual void leaveRefusedCity()
    {
        if (ending is not null) return;
        enableHeartbeat = false;
        leftAccount = d.uuid;
        Run(restartGame());
    }

    /// <summary>Brings the database up to date, connects to the chat and the battle map, starts the game's rules, and opens the city.</summary>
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

    /// <summary>
    /// Starts the game's rules: bonuses, income, missions and quests. Must not run on the main thread, because it takes time to work out
    /// what the city has earned while the game was closed.
    /// </summary>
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
        // The server deletes old messages only when new ones arrive, so a log-in may bring some of them back.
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
        // Orders without an answer are sent again only after the rules have started, because handling the answers needs the rules.
        renewOrders();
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

    /// <summary>Runs one of the last steps. A failure is reported, and the player can start again from the first screen.</summary>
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
            // Windows may still be open if the game has logged in again while the player was in his city. A restart closes them.
            if (returns && u.sceneLoaded) leaveRefusedCity();
            else openAccountScreens();
            return false;
        }
    }

    /// <summary>
    /// Stops the rules and the city's buildings, and closes the links to the chat and to the
    /// battle map, so that nothing works on a database that is being replaced.
    /// </summary>
    private void stopPlaying()
    {
        foreach (var item in u.buildingUIRoot.Children)
            if (item.Get<Building>() is { } building) building.b = false;
        enableFrameUpdate = enableHeartbeat = enableAUpdate = enableRTSUpdate = false;
        a?.closeConnection();
        rtsX?.closeConnection();
        // The new log-in leads to the city, so the battle map closes.
        u.exitRTSSignal |= u.RTSUI is { Active: true };
        u.initFinished = false;
    }
}
