namespace Quorvel.Client;

/// <summary>What a VIP level brings, in a line each. What it doesn't bring has none.</summary>
public partial class UIEngine
{
    public virtual string getVIPTitle() => "VIP Lv. " + i.getVIPLevel();

    public virtual string getVIPDescBeforeCurrentLv() => text("VIPGet1");

    /// <summary>With the points that the player still needs.</summary>
    public virtual string getVIPDescAfterCurrentLv(int targetLv) =>
        text("VIPGet1") + (targetLv > 10 ? "" : " " + text("VIPGet2").Replace("[1]", getGreenNumberText(i.getVIPPointsToLevel(targetLv))));

    public virtual string getVIPShopDescByLv(int lv) => vipLine("VIPShopDesc", i.getVIPShopBonusByLv(lv), "%");
    public virtual string getVIPCampaignDescByLv(int lv) => vipLine("VIPCampaignDesc", i.getVIPExtraCampaignByLv(lv));
    public virtual string getVIPShieldDescByLv(int lv) => vipLine("VIPShieldDesc", i.getVIPShieldHourByLv(lv));
    public virtual string getVIPBetDescByLv(int lv) => vipLine("VIPBetDesc", i.getVIPBetByLv(lv));
    public virtual string getVIPStreakDescByLv(int lv) => vipLine("VIPStreakDesc", i.getVIPStreakMaxByLv(lv));

    private string vipLine(string key, int bonus, string unit = "") => bonus == 0 ? "" : text(key).Replace("[1]", getGreenText(getNumberText(bonus) + unit));
}
