namespace Quorvel.Client;

/// <summary>What the game does in each frame and in each fixed step, in this order.</summary>
public partial class DataEngine
{
    public override void OnFrame()
    {
        if (enableFrameUpdate)
        {
            sync.frameUpdate();
            bcm.update();
            hpm.update();
        }
        if (enableFinished) sendAnalysis();
    }

    public override void OnFixedStep()
    {
        Nucleus.update();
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

        if (enableHeartbeat) sync.periodUpdate();
        if (enableAUpdate) a.update();
    }
}
