namespace Quorvel.Client;

/// <summary>What speeds up the city and strengthens its soldiers.</summary>
public partial class BuffManager
{
    // The time between two moments, lengthened by the bonus that the resource's production has at the later one.
    public virtual int getMoneyOfflineMinutes(long offlineTimestamp, long onlineTimestamp) => away(offlineTimestamp, onlineTimestamp, 60_000, getMoneyProductBuff());
    public virtual int getMaterialOfflineMinutes(long offlineTimestamp, long onlineTimestamp) => away(offlineTimestamp, onlineTimestamp, 60_000, getMaterialProductBuff());
    public virtual int getTimeSandOfflineSeconds(long offlineTimestamp, long onlineTimestamp) => away(offlineTimestamp, onlineTimestamp, 1_000, getTimesandProductBuff());
    public virtual int getCivResOfflineMinutes(long offlineTimestamp, long onlineTimestamp) => away(offlineTimestamp, onlineTimestamp, 60_000, getCivResProductBuff());

    private static int away(long from, long to, int unit, float buff) => Round.ToInt(Math.Max(0, (to - from) / unit) * (1 + buff));
}
