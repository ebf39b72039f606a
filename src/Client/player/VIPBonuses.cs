using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What a VIP level brings: a line for each kind of bonus, which takes no room where the level has none.</summary>
public class VIPBonuses : GameBehaviour
{
    [Scene] public Text levelTitle;
    [Scene] public ResourceCell shopDesc, campaignDesc, shieldDesc, betDesc, streakDesc;

    internal void Show(int lv)
    {
        levelTitle.Value = "VIP Lv. " + lv;
        fill(shopDesc, u.getVIPShopDescByLv(lv));
        fill(campaignDesc, u.getVIPCampaignDescByLv(lv));
        fill(shieldDesc, u.getVIPShieldDescByLv(lv));
        fill(betDesc, u.getVIPBetDescByLv(lv));
        fill(streakDesc, u.getVIPStreakDescByLv(lv));

        static void fill(ResourceCell line, string text)
        {
            line.Show(text != "", text);
            // The whole percentage has the color of its number.
            line.number.Instead = text.Replace("</color>%", "%</color>");
        }
    }
}
