namespace Quorvel.Client;

/// <summary>What speeds up the city and strengthens its soldiers.</summary>
public partial class BuffManager
{
    // The time between two moments, lengthened by what the resource's production gains.
    public virtual int getMoneyOfflineMinutes(long offlineTimestamp, long onlineTimestamp) => whole(offlineTimestamp, onlineTimestamp, 60_000);
    public virtual int getMaterialOfflineMinutes(long offlineTimestamp, long onlineTimestamp) => whole(offlineTimestamp, onlineTimestamp, 60_000);
    public virtual int getTimeSandOfflineSeconds(long offlineTimestamp, long onlineTimestamp) => whole(offlineTimestamp, onlineTimestamp, 1_000);
    public virtual int getCivResOfflineMinutes(long offlineTimestamp, long onlineTimestamp) => whole(offlineTimestamp, onlineTimestamp, 60_000);

    private static int whole(long from, long to, int unit) => (int)Math.Max(0, (to - from) / unit);
}
