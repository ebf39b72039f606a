using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Many red marks at once would only confuse the player. So only one mark on the main display is red at a time, and the others are small dots
/// until it is their turn. For a newcomer, no mark is red while the guide leads him, or for a while after he has followed a red mark, so that he has
/// time for his own plans.
/// </summary>
public class CtlCalls : LiveView
{
    /// <summary>
    /// How many seconds a mark stays red if the player doesn't follow it, and how many seconds pass without a red mark after a newcomer has
    /// followed one.
    /// </summary>
    private const double Patience = 120, Peace = 60;

    /// <summary>From this level of the palace on, the player knows his way around and no longer counts as a newcomer.</summary>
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
        var mayCall = now >= nextCall && !(isNewcomer && u.ctlNormal.isGuided);
        if (mayCall && (ways.Find(static way => way.isUrgent) ?? (calling is null ? Next() : null)) is { } next) (calling, since) = (next, now);
        for (var at = 0; at < ways.Count; at++) ways[at].Show(ways[at] == calling);
    }

    /// <summary>Chooses the marked button that has waited longest for its turn; null if there is none.</summary>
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

    /// <summary>Whether the news is so urgent that its mark becomes red at once. The button whose turn this interrupts is red again later.</summary>
    internal virtual bool isUrgent => false;

    private SceneObject button;

    /// <summary>Whether the news is important enough for a red mark. If not, the mark stays a small dot.</summary>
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

    internal virtual void Show(bool calls)
    {
        var parts = (button ??= Stage.Screens.Find(way)).Children;
        for (var at = 0; at < parts.Count; at++)
            if (IsMark(parts[at])) parts[at].Get<Image>().SpriteName = calls ? Loud : Quiet;
    }

    private static bool IsMark(SceneObject part) => part.Get<Image>() is { SpriteName: Loud or Quiet };
}

/// <summary>The button for quests. Its mark isn't red while the player has no space for the rewards.</summary>
public class CallingQuests : CallingWay
{
    internal override bool isWorthIt => i.hasRoomForQuests;
}

/// <summary>
/// The button for the mail. A report on the player's own attack, or from his spies, doesn't make its mark red, because he has already seen the result.
/// </summary>
public class CallingMail : CallingWay
{
    internal override bool isWorthIt => u.ctlNoticeSystem.newMsgReceieved || u.ctlNoticeSystem.newDefenseReport;
}

/// <summary>
/// The button for the chat. When a friend has written, its mark becomes red at once, because he may soon be gone. What only computer players have said
/// doesn't make it red.
/// </summary>
public class CallingChat : CallingWay
{
    private bool hasCalled;

    internal override bool isWorthIt => u.ctlNoticeSystem.hasFriendWritten;
    internal override bool isUrgent => !hasCalled && isMarked && isWorthIt;

    internal override void Show(bool calls)
    {
        hasCalled = isMarked && (hasCalled || calls);
        base.Show(calls);
    }
}
