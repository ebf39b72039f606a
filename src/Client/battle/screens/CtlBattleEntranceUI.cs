/*
 * Writes the current search price into its label each time the screen is enabled, so this class
 * does not redraw a price that changes while the screen stays open. The titles are only bound
 * here; nothing in the class sets their text.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The screen on which the player chooses a kind of battle.</summary>
public class CtlBattleEntranceUI : GameBehaviour
{
    [Scene] public Text matchTitle, matchPrice;
    [Scene("worldWarTile/worldWarTitle")] public Text worldWarTitle;
    [Scene("broWarTile/broWarTitle")] public Text broWarTitle;
    [Scene("arenaTile/arenaTitle")] public Text arenaTitle;
    [Scene("expeditionTile/expeditionTitle")] public Text expeditionTitle;
    [Scene("campaignTile/campaignTitle")] public Text campaignTitle;
    [Scene("campaignTile/campaignCoverTitle")] public Text campaignCoverTitle;

    public override void OnEnabled()
    {
        matchPrice.Value = u.getMatchTSText();
        u.ctlAudio?.battleChoiceUI();
        i.getRTSInitData();
    }
}
