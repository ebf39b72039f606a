using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Many red marks at once lead nowhere, so only one on the main display calls at a time, and the others wait as small dots until it's their turn. None calls a
/// newcomer while the guide leads him, and after each one that he has followed he has time for plans of his own.
/// </summary>
public class CtlCalls : LiveView
{
    /// <summary>How many seconds a mark calls a player who doesn't follow it, and how long none calls a newcomer who did.</summary>
    private const double Patience = 120, Peace = 60;

    /// <summary>At this level of the palace a player knows his way around.</summary>
    private const int KnowsHisWay = 4;

    private List<CallingWay> ways;
    private CallingWay calling;
    private double since, nextCall;

    public override void OnStarted() => ways = [.. Object.Children.Select(static line => line.Get<CallingWay>())];

    public override void updateUI()
    {
        if (ways is null || i.d?.db is null) return;
        var (now, isNewcomer) = (Stage.Clock.Seconds, i.d.db.Int("buildings", "palaceLv") < KnowsHisWay);
        if (calling is not null && (!calling.isMarked || now - since > Patience))
        {
            if (isNewcomer && !calling.isMarked) nextCall = now + Peace;
            calling.lastCall = now;
            calling = null;
        }
        if (calling is null && now >= nextCall && !(isNewcomer && u.ctlNormal.isGuided)) (calling, since) = (Next(), now);
        for (var at = 0; at < ways.Count; at++) ways[at].Show(ways[at] == calling);
    }

    /// <summary>The way that hasn't called for the longest time.</summary>
    private CallingWay Next()
    {
        CallingWay next = null;
        for (var at = 0; at < ways.Count; at++)
            if ((next is null || ways[at].lastCall < next.lastCall) && ways[at].isMarked && ways[at].isWorthIt) next = ways[at];
        return next;
    }
}

/// <summary>A button of the main display that can have marks.</summary>
public class CallingWay : GameBehaviour
{
    private const string Loud = "newsMark", Quiet = "quietMark";

    public string way = "";

    internal double lastCall = double.NegativeInfinity;

    private SceneObject button;

    /// <summary>There is something to do, not just something to look at.</summary>
    internal virtual bool isWorthIt => true;

    internal bool isMarked
    {
        get
        {
            var parts = (button ??= Stage.Screens.Find(way)).Children;
            for (var at = 0; at < parts.Count; at++)
                if (parts[at].Active && IsMark(parts[at])) return true;
            return false;
        }
    }

    internal void Show(bool calls)
    {
        var parts = (button ??= Stage.Screens.Find(way)).Children;
        for (var at = 0; at < parts.Count; at++)
            if (IsMark(parts[at])) parts[at].Get<Image>().SpriteName = calls ? Loud : Quiet;
    }

    private static bool IsMark(SceneObject part) => part.Get<Image>() is { SpriteName: Loud or Quiet };
}

/// <summary>Rewards for which there is no room yet call nobody.</summary>
public class CallingQuests : CallingWay
{
    internal override bool isWorthIt => i.hasRoomForQuests;
}

/// <summary>The player has already seen how his own battles ended.</summary>
public class CallingMail : CallingWay
{
    internal override bool isWorthIt => u.ctlNoticeSystem.newMsgReceieved || u.ctlNoticeSystem.newDefenseReport;
}
