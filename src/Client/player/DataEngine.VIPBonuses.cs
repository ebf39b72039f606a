using System.Globalization;

namespace Quorvel.Client;

/// <summary>What each VIP level grants.</summary>
public partial class DataEngine
{
    public virtual int getVIPShopBonus() => getVIPShopBonusByLv(getVIPLevel());
    public virtual int getVIPExtraCampaign() => getVIPExtraCampaignByLv(getVIPLevel());
    public virtual int getVIPBet() => getVIPBetByLv(getVIPLevel());
    public virtual int getVIPShieldHour() => getVIPShieldHourByLv(getVIPLevel());
    public virtual int getVIPStreakMax() => getVIPStreakMaxByLv(getVIPLevel());
    public virtual bool isVIPChatSpecial() => isVIPChatSpecialByLv(getVIPLevel());

    public virtual int getVIPShopBonusByLv(int targetLv) => vipRow(targetLv).Int("shopBonus");
    public virtual int getVIPExtraCampaignByLv(int targetLv) => vipRow(targetLv).Int("extraCampaign");
    public virtual int getVIPBetByLv(int targetLv) => vipRow(targetLv).Int("vipBet");
    public virtual int getVIPShieldHourByLv(int targetLv) => vipRow(targetLv).Int("vipShield");
    public virtual int getVIPStreakMaxByLv(int targetLv) => vipRow(targetLv).Int("streakMax");
    public virtual bool isVIPChatSpecialByLv(int targetLv) => vipRow(targetLv).Flag("chatColor");

    /// <summary>
    /// Pays a bonus for a victory: the money that all banks make in a few minutes. The more battles the player has won in a row, the more minutes.
    /// </summary>
    public virtual void getVIPSteakBonus()
    {
        var streak = player.Int("vip", "matchWinStreak");
        var minutes = d.db.Long("gameSettings", "vip", "streak" + Math.Min(streak, getVIPStreakMax()));
        var due = minutes * getCurrentMoneyProduction();
        var bonus = earn("money", due);
        var told = bonus == 0 && due > 0 ? lng.getText("WinStreak") + "\n" + u.getNoRoomText(["money"]) : lng.getText("WinStreakBonus");
        // A single victory without a bonus isn't worth a message. A newcomer, who has no bank yet, has more important things to read.
        if (streak > 1 || bonus > 0)
            u.toast(told.Replace("[1]", streak.ToString(CultureInfo.InvariantCulture)).Replace("[2]", bonus.ToString(CultureInfo.InvariantCulture)), "green");
        syncLocalDB();
    }

    /// <summary>The money that all banks make in a minute, without any bonuses.</summary>
    public virtual int getCurrentMoneyProduction()
    {
        var (production, buildings) = (0, d.db["buildings"]);
        for (var id = 1; id <= buildings.Int("buildingCount"); id++)
            if (buildings[id.ToString(CultureInfo.InvariantCulture)] is { } building && building.Text("type") == "Bank" && building.Int("lv") > 0)
                production += d.db.Int("Buildings", "Bank", "lv" + building.Int("lv"), "auto");
        return production;
    }

    /// <summary>The casino's VIP bets are renewed every 23 hours; unused ones are lost.</summary>
    public virtual void refreshVIPBet()
    {
        if (!isDayOver(player["vip"], "vipNextRefresh")) return;
        player["vip"].SetField("vipBetLeft", getVIPBet());
        syncLocalDB();
    }

    public virtual int getVIPBetLeft() => player.Int("vip", "vipBetLeft");

    public virtual void useVIPBet()
    {
        if (getVIPBetLeft() <= 0) return;
        player["vip"]["vipBetLeft"].IncNumber(-1);
        analysisEvent("VIPBet", "Use", "", 1);
        syncLocalDB();
    }
}
