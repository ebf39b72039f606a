using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The part of the battle screen that shows how many more campaign battles the player can fight today.</summary>
public class CampaignStake : LiveView
{
    [Scene] public SceneObject stake;
    [Scene] public Image fought;
    [Scene] public Text times;

    public override void updateUI()
    {
        stake.Active = u.ctlBattleUI.mode == "campaign";
        (fought.Fill, times.Value, times.Instead) = (i.getAICampaignShare(), u.getCampaignTimesDesc(), u.getCampaignsLeft());
    }
}
