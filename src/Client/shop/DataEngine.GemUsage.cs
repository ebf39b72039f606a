using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Gems pay for what would take time, and for what is missing. A request prepares <see cref="gemUsageInfo"/> and opens the prompt, where the player
/// confirms. What gems can do is listed in <see cref="gemUses"/>.
/// </summary>
public partial class DataEngine
{
    [Scene] public SceneObject gemUsageUI;
    [Scene("gemUsageUI")] public CtlGemUsageUI ctlGemUsageUI;

    private (XSONObject Offer, Func<int> Now) offeredPrice;

    /// <summary>The prompt charges the price that it has shown, or less if less is left to pay for by now.</summary>
    internal void followGemPrice()
    {
        if (ReferenceEquals(offeredPrice.Offer, gemUsageInfo) && offeredPrice.Now() is > 0 and var now && now < gemUsageInfo.Int("price")) gemUsageInfo.SetField("price", now);
    }

    /// <summary>Does and pays what was prepared. False when there are too few gems, or when there is nothing left to do: then the prompt closes, too.</summary>
    public virtual bool doGemUsage()
    {
        followGemPrice();
        var price = gemUsageInfo.Int("price");
        if (!gemUses.TryGetValue(gemUsageInfo.Text("mode"), out var use))
        {
            xDebug.LogError("unknown gemUsageInfo mode");
            return false;
        }
        if (closeEndedGemUsage()) return false;
        if (player.Long("gem") < price) return false;
        use.Do();
        incGem(-price);
        var key = Guid.NewGuid().ToString();
        ramSynckeys.SetField(key, d.serverTime);
        sync.follow(() => r.updateGem(Row.Of(("syncKey", key), ("gem", price))));
        closeGemUsage();
        use.Tell();
        syncLocalDB();
        return true;
    }

    /// <summary>Closes a question about something that has ended by itself.</summary>
    internal bool closeEndedGemUsage()
    {
        if (!gemUses.TryGetValue(gemUsageInfo.Text("mode"), out var use) || use.IsDue()) return false;
        closeGemUsage();
        return true;
    }

    private void closeGemUsage()
    {
        ctlGemUsageUI.allowUpdate = false;
        gemUsageUI.Active = false;
    }
}
