namespace Quorvel.Client;

/// <summary>The player's orders on the battle map, except the order to march. The map changes only when the server says so.</summary>
public partial class DataEngine
{
    internal bool isAccelerating => isOrdered(nameof(r.rtsAccelerate));

    /// <summary>
    /// Makes a march arrive sooner. Nothing happens without enough gems, or while another order of this kind is waiting for its answer.
    /// </summary>
    public void accelerateMarch(string umid, string key)
    {
        var price = d.db.Int("gameSettings", "RTSControl", key, "gem");
        if (isAccelerating || price <= 0 || player.Long("gem") < price) return;
        order(nameof(r.rtsAccelerate), XSONObject.obj.With(("uaid", activeUAID), ("umid", umid), ("key", key)), XSONObject.obj.With(("gem", price)));
    }

    public virtual void rtsAccelerateCallback(BSONObject reply)
    {
        if (!succeeded(reply)) u.toast(lng.getText("AccelerateRefused"), "red");
    }

    public void recallMarch(string umid) => r.rtsRecall(Row.Of(("uaid", activeUAID), ("umid", umid)));

    public virtual void rtsRecallCallback(BSONObject reply) => tellOrder(reply, "RecallDone", "RecallRefused");

    public virtual void rtsStrikeCallback(BSONObject reply) => tellOrder(reply, "StrikeOrdered", "StrikeRefused");

    public virtual void rtsMemoCallback(BSONObject reply) => tellOrder(reply, "MemoDone", "MemoRefused");

    /// <summary>
    /// The player's place whose weapon is ready first, and how many milliseconds that takes. The place is null if he has no weapon.
    /// </summary>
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
