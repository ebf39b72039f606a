using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The way to the day's expedition: closed below a palace level, and covered until the next one, unless the pause is paid for.</summary>
public class CtlExpeditionOpenUI : LiveView, IPointerDown
{
    [Scene("expeditionLockCover")] public SceneObject lockCover;
    [Scene("expeditionLockHint")] public Text lockHintText;
    [Scene] public SceneObject expeditionCover, expeditionResetBtn;
    [Scene("expeditionCountdown")] public Text expeditionCountdownText;
    [Scene("expeditionResetPrice")] public Text expeditionResetPriceText;

    public bool unlocked;

    public override void OnEnabled()
    {
        var needed = i.d.db.Int("gameSettings", "pvpControl", "expeditionUnlockPalaceLv");
        lockHintText.Value = i.lng.getText("Palace") + " Lv. " + needed;
        unlocked = i.d.db.Int("buildings", "palaceLv") >= needed;
        lockCover.Active = !unlocked;
        base.OnEnabled();
    }

    public override void updateUI()
    {
        // Who was interrupted goes on where he was.
        var open = !unlocked || i.isExpeditionAvailable() || i.isExpeditionRunning();
        expeditionCover.Active = !open;
        Object.Allow(open);
        if (open) return;
        u.showCountdown(expeditionCountdownText, i.getExpeditionCountdown());
        expeditionResetBtn.Active = i.isExpeditionResetAvailable();
        expeditionResetPriceText.Value = u.getNumberText(i.getExpeditionPausePrice());
    }

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (unlocked) i.getExpeditionMatch();
    }

    public virtual void clearCD()
    {
        if (unlocked) i.gemRequestClearExpeditionCD();
    }
}
