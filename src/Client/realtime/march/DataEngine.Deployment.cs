namespace Quorvel.Client;

/// <summary>
/// Sends soldiers to a place on the battle map. Soldiers in the camp set out at once.
/// Soldiers in other places set out only after the server has accepted the order.
/// </summary>
public partial class DataEngine
{
    /// <summary>The order says that the march ends in this many milliseconds. The server ignores that and calculates the real time.</summary>
    private const long LongestMarch = 100_000;

    /// <summary>Whether an order to march is still waiting for the server's answer.</summary>
    internal bool isMarchOrdered => r.isQueued(nameof(r.rtsDeploy)) || isOrdered(nameof(r.rtsDeploy));

    /// <param name="source">"camp", or the id of a place.</param>
    /// <param name="troops">All soldiers at the source.</param>
    /// <param name="counts">How many soldiers of each kind are to march.</param>
    /// <returns>False if nobody marches: no soldiers were chosen, none can leave the camp, or another order is waiting for its answer.</returns>
    public bool deployTroops(string source, string target, string channel, XSONObject troops, XSONObject counts)
    {
        if (isMarchOrdered || source == "camp" && nobodyLeaves is not null) return false;
        var (marching, taken) = (XSONObject.obj, XSONObject.obj);
        foreach (var key in counts.keys)
        {
            var count = Math.Min(counts.Int(key), troops.Int(key, "own"));
            if (count <= 0) continue;
            taken.AddField(key, XSONObject.obj.With(("own", count)));
            var soldiers = troops[key].deepClone();
            soldiers.path = null;
            soldiers.SetField("own", count);
            var isType = Names.Units.Contains(key);
            if (isType) soldiers.SetField("unitType", key);
            marching.AddField(isType ? u.getUnitNameByTypePhase(key, soldiers.Int("unitPhase")) : key, soldiers);
        }
        if (marching.Count == 0) return false;
        var march = XSONObject.obj.With(("units", marching), ("uaid", activeUAID), ("sourceCity", source), ("targetCity", target),
            ("originalMarchEnd", UIEngine.isRallyPoint(target) ? 0 : d.serverTime + LongestMarch), ("ucid", channel));
        if (source == "camp") order(nameof(r.rtsDeploy), march, XSONObject.obj.With(("units", taken)));
        else r.rtsDeploy(march.ToBSONObject());
        return true;
    }
}
