using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Gems finish work at once and buy what is missing. A request prepares an offer in <see cref="gemUsageInfo"/> and opens the prompt, where the player
/// accepts it. <see cref="gemUses"/> lists everything that can be offered this way.
/// </summary>
public partial class DataEngine
{
    [Scene] public SceneObject gemUsageUI;
    [Scene("gemUsageUI")] public CtlGemUsageUI ctlGemUsageUI;

    private (XSONObject Offer, Func<int> Now) offeredPrice;

    /// <summary>Lowers the price if the offer has become cheaper since the prompt opened. The player never pays more than the prompt has shown.</summary>
    internal void followGemPrice()
    {
        if (ReferenceEquals(offeredPrice.Offer, gemUsageInfo) && offeredPrice.Now() is > 0 and var now && now < gemUsageInfo.Int("price")) gemUsageInfo.SetField("price", now);
    }

    /// <summary>
    /// Carries out the prepared offer and charges its price. Returns false if the player has too few gems, or if there is nothing left to pay for. In
    /// the second case, the prompt closes.
    /// </summary>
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

    /// <summary>Closes the prompt if there is nothing left to pay for. Returns whether it did.</summary>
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
