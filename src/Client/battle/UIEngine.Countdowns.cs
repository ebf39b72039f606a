namespace Quorvel.Client;

/// <summary>The countdowns on the main display.</summary>
public partial class UIEngine
{
    private (long, string, long, string) electionParts;
    private string electionText;

    public virtual float getMatchBattlingProcess()
    {
        var left = i.d.db.Long("battles", "matchBattlingUntil") - i.d.serverTime;
        return left < 0 ? 1 : 1 - share(left, i.d.db.Long("battles", "matchBattlingTime"));
    }

    public virtual string getMatchBattlingCountdownText() => getCountdownDenseText(i.d.db.Long("battles", "matchBattlingUntil") - i.d.serverTime);

    /// <summary>The time until the council's election. This is called each second, but a new text is made only when the time it shows has changed.</summary>
    public virtual string getCouncilElectionCountdown()
    {
        var parts = countdownParts(i.getCouncilElectionCountdown());
        if (electionText is null || parts != electionParts) (electionParts, electionText) = (parts, readable(parts));
        return electionText;
    }

    public virtual string getShieldCountdown() => i.getShieldCountdown() is > 0 and var left ? getCountdownText(left) : text("NotActive");
}
