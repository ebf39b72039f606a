namespace Quorvel.Client;

public partial class BroadcastManager
{
    /// <summary>The labels of all banners so far. A banner with a known label isn't shown again.</summary>
    public List<string> toastRecord = [];

    public override void pushToast(BSONObject banner)
    {
        var label = banner["label"].str;
        lock (gate)
        {
            if (toastRecord.Contains(label))
            {
                xDebug.LogError("同一个label已经广播过了，跳过");
                return;
            }
            toastQueue.Enqueue(banner);
            toastRecord.Add(label);
        }
        xDebug.Log($"++++++ 广播 toastQueue added msg: {banner}");
    }
}
