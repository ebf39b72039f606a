using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shows the bonuses of a VIP level, with a line for each kind of bonus. Kinds that the level doesn't have are left out.</summary>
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

        void fill(ResourceCell line, string text)
        {
            line.Show(text != "", text);
            // Color the percent sign like its number. An Arabic text stays as it is, because its parts are put in order by comparing it with the language tables.
            line.number.Instead = i.lng.isArabic ? null : text.Replace("</color>%", "%</color>");
        }
    }
}
