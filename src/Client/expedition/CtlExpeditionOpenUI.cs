using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The tile that opens the day's expedition. After an expedition, it is covered until the next one, unless the player pays to end the pause.
/// </summary>
public class CtlExpeditionOpenUI : LockedTile
{
    [Scene] public SceneObject expeditionCover, expeditionStanding, expeditionResetBtn;
    [Scene] public Image expeditionDone;
    [Scene] public Text expeditionChests;
    [Scene("expeditionCountdown")] public Text expeditionCountdownText;
    [Scene("expeditionResetPrice")] public Text expeditionResetPriceText;

    protected override string neededLevel => "expeditionUnlockPalaceLv";

    public override void updateUI()
    {
        base.updateUI();
        // The pause begins when an expedition sets out. Until the player leaves that expedition, the tile stays open and leads back to it.
        var free = !unlocked || i.isExpeditionAvailable() || i.isExpeditionRunning();
        (expeditionCover.Active, expeditionStanding.Active) = (!free, free && unlocked);
        Object.Allow(free);
        if (free)
        {
            var (won, all) = (i.getExpeditionVictories(), i.getExpeditionOpponents());
            expeditionDone.Fill = all > 0 ? won / (float)all : 0;
            expeditionChests.Value = all > 0 ? won + " / " + all : i.lng.getText("ExpeditionReady");
            return;
        }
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
