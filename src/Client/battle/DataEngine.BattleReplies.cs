namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>The battle is fought: its report waits for its hour.</summary>
    public virtual void normalBattleCallback(BSONObject reply)
    {
        if (allowDebug) xDebug.Log($"normalBattleCallback {reply.ToLogString()}");
        if (!succeeded(reply))
        {
            returnAttackPrice();
            showErrorInfo(reply);
            return;
        }

        var report = reply["battleFinale"].ToXSONObject();
        d.db["battles"]["attackReports"].Add(report);
        attackIsFought();
        syncLocalDB();
        getBattleKind(report.Text("mode")).takeReply(report, reply);
    }
}
