using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's VIP level, the way to the next one, and what each level brings.</summary>
public class CtlVIPUI : GameBehaviour
{
    private const int Highest = 10;

    [Scene("title")] public Text titleText;
    [Scene("processBar")] public Image processBarImage;
    [Scene("desc")] public Text descText;

    /// <summary>A line for each kind of bonus, which takes no room where the level has none.</summary>
    [Scene] public ResourceCell shopDesc, campaignDesc, shieldDesc, betDesc, streakDesc;
    [Scene] public SceneObject minusBtn, plusBtn;

    /// <summary>The same for the level after it, which stands beside it.</summary>
    [Scene] public ResourceCell nextShop, nextCampaign, nextShield, nextBet, nextStreak;
    [Scene] public SceneObject nextLevel;
    [Scene] public Text thisTitle, nextTitle;

    /// <summary>The level on show, and the player's own.</summary>
    public int lvIndex, playerVIPLv;

    public override void OnEnabled()
    {
        lvIndex = playerVIPLv = i.getVIPLevel();
        updateDesc();
    }

    public virtual void updateDesc()
    {
        titleText.Value = "VIP Lv. " + lvIndex;
        processBarImage.Fill = lvIndex < playerVIPLv ? 1 : lvIndex > playerVIPLv ? 0 : Math.Max(0, i.getVIPProcess());
        descText.Value = lvIndex < playerVIPLv ? u.getVIPDescBeforeCurrentLv() : u.getVIPDescAfterCurrentLv(lvIndex + 1);
        thisTitle.Value = titleText.Value;
        Show(lvIndex, shopDesc, campaignDesc, shieldDesc, betDesc, streakDesc);
        nextLevel.Active = lvIndex < Highest;
        nextTitle.Value = "VIP Lv. " + (lvIndex + 1);
        if (nextLevel.Active) Show(lvIndex + 1, nextShop, nextCampaign, nextShield, nextBet, nextStreak);
        minusBtn.Active = lvIndex > 1;
        plusBtn.Active = lvIndex < Highest;
    }

    private void Show(int lv, ResourceCell shop, ResourceCell campaign, ResourceCell shield, ResourceCell bet, ResourceCell streak)
    {
        fill(shop, u.getVIPShopDescByLv(lv));
        fill(campaign, u.getVIPCampaignDescByLv(lv));
        fill(shield, u.getVIPShieldDescByLv(lv));
        fill(bet, u.getVIPBetDescByLv(lv));
        fill(streak, u.getVIPStreakDescByLv(lv));

        static void fill(ResourceCell line, string text) => line.Show(text != "", text);
    }

    public virtual void minus() => turnTo(lvIndex - 1);
    public virtual void plus() => turnTo(lvIndex + 1);

    private void turnTo(int lv)
    {
        lvIndex = Math.Clamp(lv, 1, Highest);
        updateDesc();
    }
}
