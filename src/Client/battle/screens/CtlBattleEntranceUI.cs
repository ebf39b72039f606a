using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The kinds of battles to choose from.</summary>
public class CtlBattleEntranceUI : GameBehaviour
{
    [Scene] public Text matchTitle, matchPrice, worldWarTitle, arenaTitle, expeditionTitle, broWarTitle;
    [Scene("campaignTile/campaignTitle")] public Text campaignTitle;
    [Scene("campaignTile/campaignCoverTitle")] public Text campaignCoverTitle;

    public override void OnEnabled()
    {
        campaignTitle.Value = i.lng.getText("Campaign");
        matchTitle.Value = i.lng.getText("MatchBattle");
        worldWarTitle.Value = i.lng.getText("WorldWar");
        arenaTitle.Value = i.lng.getText("Arena");
        broWarTitle.Value = i.lng.getText("BroWar");
        expeditionTitle.Value = i.lng.getText("Expedition");
        campaignCoverTitle.Value = i.lng.getText("CampaignCD");
        matchPrice.Value = u.getMatchTSText();
        u.ctlAudio?.battleChoiceUI();
        i.getRTSInitData();
    }
}
