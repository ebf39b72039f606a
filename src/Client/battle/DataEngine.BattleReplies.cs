namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>
    /// The server has fought the battle: its report takes effect when its time comes. A player whose game was killed before this reply may have
    /// received the report with a log-in.
    /// </summary>
    public virtual void normalBattleCallback(BSONObject reply)
    {
        if (allowDebug) xDebug.Log($"normalBattleCallback {reply.ToLogString()}");
        if (!succeeded(reply))
        {
            if (reply["taken"] is { } taken) returnAttackPrice(taken[Attack].ToXSONObject());
            // Whoever comes back no longer thinks of an attack from before the game's end.
            if (!isRenewed(reply)) showErrorInfo(reply);
            return;
        }

        if (reply["order"] is { } order)
        {
            // The battle is announced first, before anything that it counts for.
            u.toast(lng.getText("ArmySetsOut"), "normal");
            getBattleKind(order["isBroRevenge"] is { b: true } ? "broRevenge" : order["mode"].str).countAttack();
            // Another device may have ordered it: the reports of this one don't know that yet.
            useRevenge(reply.Text("taken", Attack, Revenge));
        }
        if (reply["battleFinale"]?.ToXSONObject() is { } report)
        {
            d.db["battles"]["attackReports"].Add(report);
            getBattleKind(report.Text("mode")).takeReply(report, reply);
        }
        syncLocalDB();
    }
}
