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

    /// <summary>The player's city is shielded.</summary>
    public virtual void protectStartCallback(BSONObject reply)
    {
        endShieldOrder(succeeded(reply));
        if (!succeeded(reply)) return;
        var battles = d.db["battles"];
        battles.Set(
            ("protectUntil", reply["protectUntil"].n), ("protected", reply["protected"].b), ("shieldNextAvaiable", reply["shieldNextAvaiable"].n));
        u.celebrate(lng.getText("ShieldHint"), "btnShield", "success");
    }
}
