/*
 * Frames carry out a requested logout and update the game's rules; fixed steps serve the server
 * links, start-up, heartbeat and chat. Apart from the logout and Nucleus, everything waits for
 * enableFinished.
 */
namespace Quorvel.Client;

/// <summary>What the game does in each frame and in each fixed step, in this order.</summary>
public partial class DataEngine
{
    public override void OnFrame()
    {
        if (needRestart)
        {
            // Cleared first, so that the next frame doesn't start a second logout.
            needRestart = false;
            Run(logoutGame());
        }
        if (!enableFinished) return;
        if (enableFrameUpdate)
        {
            sync.frameUpdate();
            bcm.update();
            hpm.update();
        }
        sendAnalysis();
    }

    public override void OnFixedStep()
    {
        Nucleus.update();
        if (!enableFinished) return;
        if (needReLogin) logInAgain();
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
        // Until the geography is taken, heartbeat and chat are skipped, but the links above have
        // already been updated.
        if (fileLoadRequested && !fileLoaded && !takeGeography()) return;
        if (enableHeartbeat) sync.periodUpdate();
        if (enableAUpdate) a.update();
    }
}
