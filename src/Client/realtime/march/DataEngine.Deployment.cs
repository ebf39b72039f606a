namespace Quorvel.Client;

/// <summary>Soldiers are sent to a place of the battle map. Those from the camp leave it at once, all others when the server has agreed.</summary>
public partial class DataEngine
{
    /// <summary>How long a march between places takes at most, as the order says; the server calculates the time anew.</summary>
    private const long LongestMarch = 100_000;

    /// <summary>The server hasn't answered the last order yet.</summary>
    internal bool isMarchOrdered => r.isQueued(nameof(r.rtsDeploy)) || isOrdered(nameof(r.rtsDeploy));

    /// <param name="source">"camp", or a place.</param>
    /// <param name="troops">All soldiers there.</param>
    /// <param name="counts">How many of each.</param>
    /// <returns>False when nobody marches, because none were chosen or another order waits.</returns>
    public bool deployTroops(string source, string target, string channel, XSONObject troops, XSONObject counts)
    {
        if (isMarchOrdered) return false;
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
