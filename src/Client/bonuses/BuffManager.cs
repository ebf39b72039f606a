namespace Quorvel.Client;

/// <summary>All bonuses of the player's city and of its soldiers.</summary>
public partial class BuffManager
{
    // How many minutes or seconds of production the player gets when he comes back. With a bonus of 20%, 10 minutes away count as 12.
    public virtual int getMoneyOfflineMinutes(long offlineTimestamp, long onlineTimestamp) => away(offlineTimestamp, onlineTimestamp, 60_000, getMoneyProductBuff());
    public virtual int getMaterialOfflineMinutes(long offlineTimestamp, long onlineTimestamp) => away(offlineTimestamp, onlineTimestamp, 60_000, getMaterialProductBuff());
    public virtual int getTimeSandOfflineSeconds(long offlineTimestamp, long onlineTimestamp) => away(offlineTimestamp, onlineTimestamp, 1_000, getTimesandProductBuff());
    public virtual int getCivResOfflineMinutes(long offlineTimestamp, long onlineTimestamp) => away(offlineTimestamp, onlineTimestamp, 60_000, getCivResProductBuff());

    private static int away(long from, long to, int unit, float buff) => Round.ToInt(Math.Max(0, (to - from) / unit) * (1 + buff));
}
