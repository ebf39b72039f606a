using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the game does in each frame and in each fixed step.</summary>
public partial class DataEngine
{
    public override void OnFrame()
    {
        if (needRestart)
        {
            needRestart = false;
            Run(logoutGame());
        }
        if (!enableFinished) return;
        storeCacheVersions();
        if (localDBBroken && r != null) exitProcess(lng.getText("GameFileBroken"));
        if (enableFrameUpdate) play();
        sendAnalysis();
    }

    public override void OnFixedStep()
    {
        sync?.saveWritten();
        Nucleus.update();
        if (!enableFinished) return;
        // A session that is ending needs no new log-in: the game logs in at its next start anyway.
        if (needReLogin && ending is null) logInAgain();
        if (enableRUpdate)
        {
            r.update();
            checkNonblockingResults();
            checkNonblockingBinaryResult();
        }

        if (isRTSOk && enableRTSUpdate)
        {
            rtsX.update();
            checkRTSNonblockingResults();
        }

        if (!initAsyncFinished && allowInit) init();
        // While the world's tables load, heartbeat and chat pause.
        if (fileLoadRequested && !fileLoaded && !takeGeography()) return;
        if (enableHeartbeat) sync.periodUpdate();
        if (enableAUpdate) a.update();
    }

    /// <summary>Runs the game's rules. What must end on time, such as a battle, is checked in each frame, and everything else at intervals.</summary>
    private void play()
    {
        sync.frameUpdate();
        bcm.update();
        hpm.update();

        checkMissionFuncNum();
        checkNationMissionReward();
        checkBattleStatus();
        checkAttackReports();
        checkAttackTargets();
        checkScrollUpgrade();
        checkStrategyUpgrade();

        if (isDue(ref tick, 1)) playSecond();
        if (isDue(ref slowTick, 5))
        {
            bm.update();
            tk.update();
            refreshUpgradingCivilizationID();
        }
        if (isDue(ref slow2Tick, 30)) updateQuests();
        if (isDue(ref turtleTick, turtleTickMax) && u.worldWarUI is not { ActiveInScene: true }) Run(checkUnvalidCitiesData(withoutRank()));
        sortMajorTimer += Stage.Clock.TrueStep;
        sortNearbyTimer += Stage.Clock.TrueStep;
        if (isDue(ref itemCacheTimer, itemCacheTimerMax)) buildScrollItemCache();
    }

    private void playSecond()
    {
        checkAICD();
        checkPVPData();
        checkMagicEnd();
        finishKingUpgrades();
        finishActivations();
        checkChestReset();
        checkChestOpenProcess();
        checkArenaReset();
        if (d.db["tasks"]["task12"]?["done"]?.GetNumber() == 0) tk.guideTask();
    }

    /// <summary>
    /// True in one frame of each period. The time of that frame isn't counted, so each
    /// period lasts one frame longer than the given number of seconds.
    /// </summary>
    private bool isDue(ref float timer, float period)
    {
        if (timer < period)
        {
            timer += Stage.Clock.TrueStep;
            return false;
        }
        timer = 0;
        return true;
    }

    private void storeCacheVersions()
    {
        // Each flag is cleared before the version is stored, because another thread could set it again in the meantime.
        if (tsCacheVersionUpdate)
        {
            tsCacheVersionUpdate = false;
            Preferences.Set("tsCacheVersion", tsCacheVersion);
        }
        if (nearbyCacheVersionUpdate)
        {
            nearbyCacheVersionUpdate = false;
            Preferences.Set("nearbyCacheVersion", nearbyCacheVersion);
        }
        if (majorCacheVersionUpdate)
        {
            majorCacheVersionUpdate = false;
            Preferences.Set("majorCacheVersion", majorCacheVersion);
        }
    }

    private static BSONObject withoutRank() => Row.Of(("updateRank", false));
}
