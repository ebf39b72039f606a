using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Describes the bonuses of a VIP level, with a line for each kind of bonus that the level has.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject vipLvUpUI;

    /// <summary>
    /// Whether the window that announces a new VIP level still has to open. Some VIP points come by themselves, so a player can reach a level at
    /// any time. The window waits until he is in his city, no window or question is open, and no other great moment is waiting to be shown.
    /// </summary>
    public bool vipLvUpSignal;

    private void tellVIPLv()
    {
        if (!vipLvUpSignal || !isCityInView || tellsNews || toastMsg.hasMoments) return;
        vipLvUpSignal = false;
        vipLvUpUI.Active = true;
    }

    public virtual string getVIPTitle() => "VIP Lv. " + i.getVIPLevel();

    public virtual string getVIPDescBeforeCurrentLv() => text("VIPGet1");

    /// <summary>Says how the player gets VIP points, and how many he still needs for the given level.</summary>
    public virtual string getVIPDescAfterCurrentLv(int targetLv) =>
        text("VIPGet1") + (targetLv > DataEngine.HighestVIPLevel ? "" : " " + text("VIPGet2").Replace("[1]", getGreenNumberText(i.getVIPPointsToLevel(targetLv))));

    public virtual string getVIPShopDescByLv(int lv) => vipLine("VIPShopDesc", i.getVIPShopBonusByLv(lv));
    public virtual string getVIPCampaignDescByLv(int lv) => vipLine("VIPCampaignDesc", i.getVIPExtraCampaignByLv(lv));
    public virtual string getVIPShieldDescByLv(int lv) => vipLine("VIPShieldDesc", i.getVIPShieldHourByLv(lv));
    public virtual string getVIPBetDescByLv(int lv) => vipLine("VIPBetDesc", i.getVIPBetByLv(lv));
    public virtual string getVIPStreakDescByLv(int lv) => vipLine("VIPStreakDesc", i.getVIPStreakMaxByLv(lv));

    private string vipLine(string key, int bonus) => bonus == 0 ? "" : text(key).Replace("[1]", getGreenNumberText(bonus));
}
