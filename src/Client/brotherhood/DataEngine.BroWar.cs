namespace Quorvel.Client;

/// <summary>A war between two brotherhoods: each member may attack the enemy's members a few times.</summary>
public partial class DataEngine
{
    /// <summary>The length of a war's last part, in milliseconds. No new battle may begin then, so that those already under way can end.</summary>
    internal const long LastBattles = 600_000;

    private const string ListRequest = "bazinga";

    public virtual int getBrotherhoodWarStatus() => brotherhood.Int("warStatus");
    public virtual bool isBrotherhoodInWar() => getBrotherhoodWarStatus() == BroWarStatus.AtWar;
    public virtual bool isBrotherhoodWarCountdownAvaiable() => d.serverTime < brotherhood.Long("warUntil") - LastBattles;
    public virtual XSONObject getAllBroWarReports() => brotherhood.At("warReports");
    public virtual XSONObject getBroWarReportByIndex(int index) => getAllBroWarReports() is { } reports && index >= 0 && index < reports.Count ? reports[index] : null;

    /// <summary>Whether the player joined the brotherhood after the war had begun. If so, he can't take part until the next war.</summary>
    internal bool isBroWarWatcher => ownMember.Flag("warBlock");

    public virtual bool checkBroWarChance() => ownMember.Int("chanceLeft") >= 1;

    public virtual bool decBroWarChance()
    {
        analysisEvent("decBroWarChance", "", "", 1);
        if (!checkBroWarChance()) return false;
        ownMember["chanceLeft"].IncNumber(-1);
        if (allowDebug) xDebug.Log("bro war chanceLeft " + ownMember.Int("chanceLeft"));
        return true;
    }

    public virtual void broMemberSearchBattle() => r.getRandomBrotherhoodMemberMatch(BSONObject.obj);

    /// <summary>Shows another enemy from the server's list, or asks for a new list if this one has expired.</summary>
    public virtual void getBroMemberMatch(string id)
    {
        var until = broMatchList.Long(ListEnd);
        if (until > d.serverTime || broRematching)
        {
            setBroMemberMatchOppID(0);
            // The screen waits only if a search is under way. Otherwise, no reply would ever end the waiting.
            u.waiting = broRematching;
            return;
        }
        xDebug.LogError($"重试原因 validUntil<=d.serverTime validUntil {until} serverTime{d.serverTime}");
        forgetEnemies();
        broRematching = true;
        broMemberSearchBattle();
        ctlBattleUI.oppID = "";
        u.waiting = true;
    }

    public virtual void brotherhoodRandomMemberMatchCallback(BSONObject reply)
    {
        broRematching = false;
        u.waiting = false;
        if (!succeeded(reply))
        {
            xDebug.LogError("返回盟战匹配的对手失败");
            showTooLate(reply);
            // The server has found nobody left to fight, perhaps because the war is over.
            if (u.activePopupUI is { } open && open == u.battleUI && ctlBattleUI.mode == "broWar") u.setPopupUI(u.broWarUI, "");
            return;
        }
        xDebug.Log("已经成功返回盟战匹配的对手");
        if (reply["oppPlayers"] is not { } offered) return;
        // The old list may be from an earlier war.
        forgetEnemies();
        foreach (var id in offered.keys) broMatchList.SetField(id, offered[id].ToXSONObject());
        xDebug.Log($"!!!!!!!! 盟战 newMatchList: {offered.ToLogString()}");
        ctlBattleUI.mode = "broWar";
        if (!broMatchList.HasField(ctlBattleUI.oppID ?? "")) ctlBattleUI.oppID = "";
        u.setPopupUI(u.battleUI, "");
        setBroMemberMatchOppID(1);
    }

    /// <param name="mode">If 1, an opponent who is already shown stays.</param>
    public virtual void setBroMemberMatchOppID(int mode)
    {
        if (mode == 1 && !string.IsNullOrEmpty(ctlBattleUI.oppID))
        {
            xDebug.LogError("oppID 不为空，回调函数返回");
            return;
        }
        if (broMatchList.Long(ListEnd) < d.serverTime) return;
        var enemies = broMatchList.keys.Where(static id => id != ListEnd && !id.Contains(ListRequest)).ToArray();
        if (enemies.Length == 0) return;
        if (Array.FindAll(enemies, id => id != ctlBattleUI.oppID) is { Length: > 0 } others) enemies = others;
        else u.toast(lng.getText("BroWarNobodyElse"), "red");
        var chosen = enemies[random.Next(0, enemies.Length)];
        xDebug.LogError("选中的 key " + chosen);
        ctlBattleUI.oppID = chosen;
        ctlBattleUI.refreshOppInfo();
    }

    private void forgetEnemies()
    {
        foreach (var id in broMatchList.keys.Where(static id => id != ListEnd).ToArray()) broMatchList.RemoveField(id);
    }
}
