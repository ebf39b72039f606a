using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The way to the day's expedition, covered until the next one, unless the pause is paid for.</summary>
public class CtlExpeditionOpenUI : LockedTile
{
    [Scene] public SceneObject expeditionCover, expeditionResetBtn;
    [Scene("expeditionCountdown")] public Text expeditionCountdownText;
    [Scene("expeditionResetPrice")] public Text expeditionResetPriceText;

    protected override string neededLevel => "expeditionUnlockPalaceLv";

    public override void updateUI()
    {
        // Who was interrupted goes on where he was.
        var free = !unlocked || i.isExpeditionAvailable() || i.isExpeditionRunning();
        expeditionCover.Active = !free;
        Object.Allow(free);
        if (free) return;
        u.showCountdown(expeditionCountdownText, i.getExpeditionCountdown());
        expeditionResetBtn.Active = i.isExpeditionResetAvailable();
        expeditionResetPriceText.Value = u.getNumberText(i.getExpeditionPausePrice());
    }

    public virtual void clearCD()
    {
        if (unlocked) i.gemRequestClearExpeditionCD();
    }

    protected override void open() => i.getExpeditionMatch();
}
