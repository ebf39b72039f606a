namespace Quorvel.Client;

/// <summary>What the player orders on the battle map beside marches. The map changes when the server tells so.</summary>
public partial class DataEngine
{
    /// <summary>What marches cost that the server was asked to hurry, by the keys of the requests.</summary>
    private readonly Dictionary<string, int> accelerationPrices = [];

    internal bool isAccelerating => r.isQueued(nameof(r.rtsAccelerate));

    /// <summary>
    /// Paid once the server has done it, which sends the price as a record with the request's key, too: a game that ends before the answer pays at its
    /// next start. Without enough gems, and while another march waits for its answer, nothing happens.
    /// </summary>
    public void accelerateMarch(string umid, string key)
    {
        var price = d.db.Int("gameSettings", "RTSControl", key, "gem");
        if (isAccelerating || price <= 0 || player.Long("gem") < price) return;
        var request = Guid.NewGuid().ToString();
        accelerationPrices[request] = price;
        r.rtsAccelerate(Row.Of(("syncKey", request), ("uaid", activeUAID), ("umid", umid), ("key", key)));
    }

    public virtual void rtsAccelerateCallback(BSONObject reply)
    {
        var key = reply["syncKey"]?.str ?? "";
        if (!accelerationPrices.Remove(key, out var price)) return;
        if (!succeeded(reply))
        {
            u.toast(lng.getText("AccelerateRefused"), "red");
            return;
        }
        incGem(-price);
        ramSynckeys.SetField(key, d.serverTime);
        syncLocalDB();
    }

    public void recallMarch(string umid) => r.rtsRecall(Row.Of(("uaid", activeUAID), ("umid", umid)));

    public virtual void rtsRecallCallback(BSONObject reply) => tellOrder(reply, "RecallDone", "RecallRefused");

    public virtual void rtsStrikeCallback(BSONObject reply) => tellOrder(reply, "StrikeOrdered", "StrikeRefused");

    public virtual void rtsMemoCallback(BSONObject reply) => tellOrder(reply, "MemoDone", "MemoRefused");

    /// <summary>The player's place whose weapon is ready first, and the milliseconds until then; no place where he holds none.</summary>
    internal (string Place, long Wait) nextWeapon()
    {
        var (first, soonest) = ((string)null, long.MaxValue);
        foreach (var id in activeArena.At("player", "cities")?.keys ?? XSONObject.obj.keys)
            if (activeArena.Long("player", "cities", id, "weaponAvailableUntil") is > 0 and var ready && ready < soonest) (first, soonest) = (id, ready);
        return (first, first is null ? 0 : Math.Max(0, soonest - u.rtsMap.now));
    }

    private void tellOrder(BSONObject reply, string done, string refused) =>
        u.toast(lng.getText(succeeded(reply) ? done : refused), succeeded(reply) ? "green" : "red");
}
