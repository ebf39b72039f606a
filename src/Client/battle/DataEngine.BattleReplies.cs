namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>
    /// Takes the report of a battle that the server has fought, or gives back the price of a battle that it refused. If the game was restarted
    /// before the reply came, the reply may lack the report: the player has then already received it at the log-in.
    /// </summary>
    public virtual void normalBattleCallback(BSONObject reply)
    {
        if (allowDebug) xDebug.Log($"normalBattleCallback {reply.ToLogString()}");
        if (!succeeded(reply))
        {
            if (reply["taken"] is { } taken) returnAttackPrice(taken[Attack].ToXSONObject());
            // A refusal isn't worth a message if the player has restarted the game since he attacked.
            if (!isLate(reply)) showTooLate(reply);
            return;
        }

        if (reply["order"] is { } order)
        {
            // The battle is announced before any tasks and missions that it completes.
            u.toast(lng.getText("ArmySetsOut"), "normal");
            getBattleKind(order["isBroRevenge"] is { b: true } ? "broRevenge" : order["mode"].str).countAttack();
            // If the player ordered his revenge on another device, this one must stop offering it.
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
