using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What earns points in the missions.</summary>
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
        Show(donateMoneyNrText, "donate", "money");
        Show(donateMaterialNrText, "donate", "material");
        Show(donateTSNrText, "donate", "timeSand");
        Show(donateCivNrText, "donate", "civilizationRes");
    }

    private void Show(Text number, string deed, string kind) => number.Value = i.d.db.Int("gameSettings", "missionControl", deed, kind).ToString();
}
