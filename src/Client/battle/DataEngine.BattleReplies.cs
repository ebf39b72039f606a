namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>The battle is fought: its report waits for its hour. Who was killed before he read that may have got it with a log-in.</summary>
    public virtual void normalBattleCallback(BSONObject reply)
    {
        if (allowDebug) xDebug.Log($"normalBattleCallback {reply.ToLogString()}");
        if (!succeeded(reply))
        {
            if (reply["taken"] is { } taken) returnAttackPrice(taken[Attack].ToXSONObject());
            showErrorInfo(reply);
            return;
        }

        if (reply["order"] is { } order)
        {
            // The first word belongs to the battle, whatever else it counts for.
            u.toast(lng.getText("ArmySetsOut"), "normal");
            getBattleKind(order["isBroRevenge"] is { b: true } ? "broRevenge" : order["mode"].str).countAttack();
        }
        if (reply["battleFinale"]?.ToXSONObject() is { } report)
        {
            d.db["battles"]["attackReports"].Add(report);
            getBattleKind(report.Text("mode")).takeReply(report, reply);
        }
        syncLocalDB();
    }
}
