using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// The tile that opens a historic battle. After the day's last battle, the tile is covered during a pause, which the player can pay to end.
/// </summary>
public class CtlCampaginOpenUI : LiveView, IPointerDown
{
    [Scene("campaignTimes")] public Text campaignTimesText;
    [Scene] public SceneObject campaignCover, campaignStanding;
    [Scene] public Image campaignDone;
    [Scene("campaignCountdown")] public Text campaignCountdownText;
    [Scene("campaignResetTitle")] public Text campaignResetTitleText;
    [Scene("campaignResetPrice")] public Text campaignResetPriceText;

    public override void updateUI()
    {
        var left = i.getAICampaignCountdown();
        (campaignTimesText.Value, campaignTimesText.Instead) = (u.getCampaignTimesDesc(), u.getCampaignsLeft());
        campaignDone.Fill = i.getAICampaignShare();
        (campaignCover.Active, campaignStanding.Active) = (left > 0, left <= 0);
        Object.Allow(left <= 0);
        if (left <= 0) return;
        u.showCountdown(campaignCountdownText, left, u.getCampaignCountdown());
        campaignResetPriceText.Value = u.getNumberText(i.getAICampaignPausePrice());
    }

    public virtual void OnPointerDown(PointerEvent pointer) => i.getCampaignMatch();

    public virtual void clearCD() => i.gemRequestClearCampaignCD();
}
