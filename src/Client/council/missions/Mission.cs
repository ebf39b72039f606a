namespace Quorvel.Client;

/// <summary>Turns bets, battles and gifts to the brotherhood into points for the running missions.</summary>
public class Mission
{
    /// <summary>Awards of points that differ only in the "varying" fields are reported to the server as one. The fields in "sums" are added up.</summary>
    private static readonly string[] sums = ["times", "points", "resource"], varying = [.. sums, "time", "syncKey"];

    public DataEngine i;
    public UIEngine u;

    private XSONObject rules => i.d.db.At("gameSettings", "missionControl");

    public virtual void init(DataEngine game)
    {
        i = game;
        u = game.u;
    }

    /// <summary>Adds these points to each running mission.</summary>
    public virtual void addMissionPoints(int points) => add(points, BSONObject.obj, i.d.serverTime);

    /// <param name="award">Describes the deed, so that the server can look up the points for it in its own table.</param>
    /// <param name="at">When the deed was done: it counts for the missions that were running at that time.</param>
    private void add(int points, BSONObject award, long at)
    {
        var (won, begun) = (XSONObject.obj, 0L);
        foreach (var (index, isOpen, flag, identity, id) in (ReadOnlySpan<(int, bool, string, string, string)>)
        [
            (4, i.ranMission(4, at), "playerMission", "uuid", i.d.uuid),
            (8, i.ranMission(8, at), "brotherhoodMission", "ubid", i.getUBID()),
            (14, i.ranMission(14, at), "nationMission", "nation", i.getPlayerNation()),
        ])
        {
            if (!isOpen) continue;
            // If the mission has begun a new run in this very frame, that run has no record yet. Adding 0 points creates one.
            i.addMissionPoints(index, 0);
            won.SetField($"policy{index}", -points);
            begun = Math.Max(begun, i.getCouncilPolicyStartTime(index));
            award.Set((flag, 1), (identity, id), ("points", points));
        }
        if (won.Count == 0) return;
        // The time tells the server which run the points belong to. The request can wait for the next heartbeat, which will come soon
        // because of the deed that earned the points.
        var request = award.With(("time", at)).ToXSONObject();
        i.orderMore(nameof(i.r.uploadMissionPoints), request, XSONObject.obj.With(("mission", won)), sums, earlier => earlier.Long("time") >= begun && kindOf(earlier) == kindOf(request));
        i.sync.setMission();

        static string kindOf(XSONObject award) => string.Join(' ', award.keys.Except(varying).Select(name => name + award[name]));
    }

    /// <param name="mode">The stake: "gold" or "gem".</param>
    /// <param name="count">How many bets are made at once.</param>
    public virtual void bet(string mode, int count)
    {
        var points = rules.Int("bet", mode) * count;
        xDebug.Log($"mission bet {mode} {points}");
        add(points, Row.Of(("deed", "bet"), ("kind", mode), ("times", count)), i.d.serverTime);
    }

    /// <param name="kind">"pvp" or "pve".</param>
    public virtual void battle(string kind)
    {
        var points = rules.Int("battle", kind);
        xDebug.Log($"mission battle {kind} {points}");
        add(points, Row.Of(("deed", "battle"), ("kind", kind), ("times", 1)), i.d.serverTime);
    }

    public virtual void donate(XSONObject resources) => donate(resources, i.d.serverTime);

    /// <param name="at">When the gift was made. By the time the server confirms the gift, the mission may be over.</param>
    internal void donate(XSONObject resources, long at)
    {
        var points = pointsOf(resources);
        xDebug.Log($"mission donate {points}");
        if (points >= 1) add(points, Row.Of(("deed", "donate"), ("resource", resources.ToBSONObject())), at);
    }

    /// <summary>How many points a gift earns in the missions. The points are rounded down for each resource.</summary>
    internal int pointsOf(XSONObject resources)
    {
        var points = 0;
        for (var at = 0; at < resources?.Count; at++) points += (int)pointsOf(resources[at].Int(), least(resources.keys[at]), rules.Long("donateShare"), room(resources.keys[at]));
        return points;
    }

    /// <summary>
    /// Whether a member shares in the prize that his brotherhood wins. Whoever has joined since the mission began doesn't: otherwise, anybody could join the leading
    /// brotherhood a minute before the end. The founder always does: his "joined" is 0.
    /// </summary>
    public static bool rewards<T>(string member, T members, long begun) where T : TreeNode<T>, new() =>
        members.Long(member, "joined") <= begun;

    /// <summary>How much of a resource has to be given for one point.</summary>
    internal long onePoint(string resource) => priceOfPoint(least(resource), rules.Long("donateShare"), room(resource));

    private long least(string resource) => rules.Long("donate", resource);
    private long room(string resource) => i.d.db.Long("playerInfo", resource, "maxPoints");

    /// <summary>
    /// The points for a gift of one resource; the server calculates them with this method, too. A gift that is larger than the player's
    /// store earns as much as if the store were exactly as large as the gift. The points are calculated in single precision: with very large
    /// amounts, a gift that is just short of a point earns it.
    /// </summary>
    public static long pointsOf(long amount, long least, long share, long room) =>
        priceOfPoint(least, share, Math.Max(room, amount)) is > 0 and var price ? (long)MathF.Floor(amount / (float)price) : 0;

    /// <summary>
    /// How much of a resource earns one point: a share of the player's store, but no less than the table says. Because of the share, the
    /// gifts of large cities don't count more than those of small ones.
    /// </summary>
    private static long priceOfPoint(long least, long share, long room) => least > 0 ? Math.Max(least, share * room / 100) : 0;
}
