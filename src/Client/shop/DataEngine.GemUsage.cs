using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Gems finish work at once and buy what is missing. A request prepares an offer in <see cref="gemUsageInfo"/> and opens the prompt, where the player
/// accepts it. Everything that gems can do is listed in <see cref="gemUses"/>.
/// </summary>
public partial class DataEngine
{
    [Scene] public SceneObject gemUsageUI;
    [Scene("gemUsageUI")] public CtlGemUsageUI ctlGemUsageUI;

    private (XSONObject Offer, Func<int> Now) offeredPrice;

    /// <summary>Lowers the price if less is left to pay for by now. The player never pays more than the prompt has shown.</summary>
    internal void followGemPrice()
    {
        if (ReferenceEquals(offeredPrice.Offer, gemUsageInfo) && offeredPrice.Now() is > 0 and var now && now < gemUsageInfo.Int("price")) gemUsageInfo.SetField("price", now);
    }

    /// <summary>
    /// Carries out the prepared offer and takes its price. False if the player has too few gems. Also false if nothing is left to do; then the
    /// prompt closes.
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

    /// <summary>Closes the question if there is nothing left to pay for.</summary>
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
