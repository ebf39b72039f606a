namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>The arena's opponents, with the player's own rank.</summary>
    public XSONObject arenaMatchData;

    public XSONObject expeditionOppList;

    /// <summary>The battle is fought: its report waits for its hour.</summary>
    public virtual void normalBattleCallback(BSONObject reply)
    {
        finishNonBlocking(reply);
        if (allowDebug) xDebug.Log("normalBattleCallback " + reply.ToLogString());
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
        if (report["mode"]?.str != "arena") return;
        if (report["stars"].GetNumber() >= 1) takeArenaOpponents(reply);
        else u.ctlArenaMatchUI?.pullingData = false;
    }

    public virtual void getArenaMatchCallback(BSONObject reply)
    {
        finishNonBlocking(reply);
        if (succeeded(reply)) takeArenaOpponents(reply);
        if (allowDebug) xDebug.Log("getArenaMatchCallback " + reply["request"]?.str);
    }

    public virtual void updateArenaBattleResultCallback(BSONObject reply)
    {
        finishNonBlocking(reply);
        if (succeeded(reply)) takeArenaOpponents(reply);
        if (allowDebug) xDebug.Log("updateArenaBattleResultCallback " + reply["request"]?.str);
    }

    public virtual void getExpeditionMatchCallback(BSONObject reply)
    {
        finishNonBlocking(reply);
        u.waiting = false;
        if (!succeeded(reply)) xDebug.LogError("远征 返回匹配的对手失败");
        else if (reply["oppPlayers"] is { } opponents)
        {
            expeditionOppList = opponents.ToXSONObject();
            u.setPopupUI(u.expeditionUI, "");
        }
    }

    /// <summary>The player's city is shielded.</summary>
    public virtual void protectStartCallback(BSONObject reply)
    {
        finishNonBlocking(reply);
        endShieldOrder(succeeded(reply));
        if (!succeeded(reply)) return;
        var battles = d.db["battles"];
        battles.Set(
            ("protectUntil", reply["protectUntil"].n), ("protected", reply["protected"].b), ("shieldNextAvaiable", reply["shieldNextAvaiable"].n));
        u.celebrate(lng.getText("ShieldHint"), "btnShield", "success");
    }

    private void takeArenaOpponents(BSONObject reply)
    {
        arenaMatchData = reply["oppPlayers"].ToXSONObject();
        u.ctlArenaMatchUI?.dataReceieved = true;
    }
}
