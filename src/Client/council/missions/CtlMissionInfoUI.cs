using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How many points a bet or a battle earns in the missions, and how much of a resource the player has to donate for one point.</summary>
public class CtlMissionInfoUI : GameBehaviour
{
    [Scene("betGoldNr")] public Text betGoldNrText;
    [Scene("betGemNr")] public Text betGemNrText;
    [Scene("matchNr")] public Text matchNrText;
    [Scene("campaignNr")] public Text campaignNrText;
    [Scene("donateMoneyNr")] public Text donateMoneyNrText;
    [Scene("donateMaterialNr")] public Text donateMaterialNrText;
    [Scene("donateTSNr")] public Text donateTSNrText;
    [Scene("donateCivNr")] public Text donateCivNrText;

    public override void OnEnabled()
    {
        Show(betGoldNrText, "bet", "gold");
        Show(betGemNrText, "bet", "gem");
        Show(matchNrText, "battle", "pvp");
        Show(campaignNrText, "battle", "pve");
        donateMoneyNrText.Value = i.miss.onePoint("money").ToString();
        donateMaterialNrText.Value = i.miss.onePoint("material").ToString();
        donateTSNrText.Value = i.miss.onePoint("timeSand").ToString();
        donateCivNrText.Value = i.miss.onePoint("civilizationRes").ToString();
    }

    private void Show(Text number, string deed, string kind) => number.Value = i.d.db.Int("gameSettings", "missionControl", deed, kind).ToString();
}
