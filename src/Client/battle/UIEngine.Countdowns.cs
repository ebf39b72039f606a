namespace Quorvel.Client;

/// <summary>How long what the main display names still takes.</summary>
public partial class UIEngine
{
    public virtual float getMatchBattlingProcess()
    {
        var left = i.d.db.Long("battles", "matchBattlingUntil") - i.d.serverTime;
        return left < 0 ? 1 : 1 - share(left, i.d.db.Long("battles", "matchBattlingTime"));
    }

    public virtual string getMatchBattlingCountdownText() => getCountdownDenseText(i.d.db.Long("battles", "matchBattlingUntil") - i.d.serverTime);

    public virtual string getCouncilElectionCountdown() => getReadableCountdownText(i.d.db.Long("councils", "nextElection") - i.d.serverTime);

    public virtual string getShieldCountdown() => i.getShieldCountdown() is > 0 and var left ? getCountdownText(left) : text("NotActive");
}
