namespace Quorvel.Client;

/// <summary>Opponents for the next battle: random ones from a list that is refilled when it runs low, or somebody on whom the player takes revenge.</summary>
public partial class DataEngine
{
    private const string ListEnd = "validUntil";

    /// <summary>The opponent on whom the player is about to take revenge.</summary>
    public XSONObject targetPlayer;

    /// <summary>Whether a new list of opponents has been requested and hasn't arrived yet.</summary>
    public bool rematching, broRematching;

    /// <summary>Whether the requested list is only for later, because the player already has an opponent.</summary>
    private bool refilling;

    /// <summary>The battle simulation.</summary>
    public Banneroll f;

    public CtlBattleUI ctlBattleUI => u.ctlBattleUI;

    public virtual void battleInit() => f = new Banneroll { de = this };

    /// <summary>Called in each frame: ends the battle under way when its time is over.</summary>
    public virtual void checkBattleStatus()
    {
        var battles = d.db["battles"];
        if (!battles.Flag("matchBattling") || d.serverTime < battles.Long("matchBattlingUntil")) return;
        battles.Set(("matchBattling", false), ("matchBattlingUntil", 0));
    }

    /// <summary>Pays for a search and looks for an opponent. A second press while a paid search is under way costs nothing.</summary>
    public virtual void searchMatch()
    {
        if (rematching && !refilling) return;
        decMatchTS();
        if (rematching) refilling = false;
        else randomMatch();
    }

    public virtual void randomMatch()
    {
        rematching = true;
        if (allowDebug) xDebug.Log($" playerUnlockList @ randomMatch {playerUnlockList}");
        var request = BSONObject.obj;
        if (player.Int("matchBattleCount") == 0) request.AddField("firstMatch", true);
        request.With(("uuid", d.uuid), ("password", d.password), ("winRate", getWinRate()), ("playerUnlockList", playerUnlockList.ToBSONObject()));
        // The request also frees the opponents in playerUnlockList for other players. If the same request is already queued, this one is dropped,
        // so the list is kept for the next one.
        var repeated = r.isQueued(nameof(r.getRandomMatch));
        r.getRandomMatch(request);
        if (!repeated) playerUnlockList = XSONObject.arr;
        refilling = false;
    }

    public virtual void randomMatchCallback(BSONObject reply)
    {
        rematching = false;
        // If the list was only being refilled, the wait overlay belongs to something else.
        if (!refilling) u.waiting = false;
        var served = succeeded(reply);
        if (!served) xDebug.LogError("返回匹配的对手失败");
        else if (u.battleEntranceUI is not { ActiveInScene: true } && u.battleUI is not { ActiveInScene: true })
        {
            xDebug.LogError("收到延迟数据，直接返回 ");
            turnAway(reply["oppPlayers"]);
            if (!refilling) returnMatchTS();
            return;
        }
        else if (!ctlBattleUI.emptyTest) addOpponents(reply["oppPlayers"]);

        if (refilling) return;
        if (served && playerMatchList.Count > 1) openMatch();
        else
        {
            returnMatchTS();
            u.toast(lng.getText("matchNotFound"), "red");
            u.ctlNoticeUI?.finishNotice("n10a");
        }
    }

    /// <summary>Frees opponents who arrived after the player had stopped looking, so that other players can attack them.</summary>
    private void turnAway(BSONObject offered)
    {
        foreach (var id in (offered ?? BSONObject.obj).keys)
            if (id != ListEnd && !isComputer(id)) playerUnlockList.Add(id);
        unlockPassedPlayers();
    }

    private void addOpponents(BSONObject offered)
    {
        // Opponents who were offered too long ago may have shields by now, or be on offer to somebody else.
        if (!isOpen(playerMatchList)) playerMatchList = XSONObject.obj;
        for (var at = 0; at < offered?.Count; at++)
        {
            if (allowDebug) xDebug.Log($"newMatchList # {at} id {offered.keys[at]}");
            playerMatchList.SetField(offered.keys[at], offered[at].ToXSONObject());
        }
        if (allowDebug) xDebug.Log("playerMatchList 总数 " + playerMatchList.Count);
    }

    private void openMatch()
    {
        // If the player has turned to a different kind of battle in the meantime, he gets the price of the search back.
        if (u.battleUI.ActiveInScene && ctlBattleUI.mode != "normal")
        {
            returnMatchTS();
            unlockUnusedPlayers();
            return;
        }
        ctlBattleUI.mode = "normal";
        if (!u.battleUI.ActiveInScene)
        {
            // The player has paid for a new opponent. So the one whom he saw before he closed the screen is passed over, unless there is no other.
            if (playerMatchList.Count > 2) passOver(ctlBattleUI.oppID);
            ctlBattleUI.oppID = "";
            u.setPopupUI(u.battleUI, "");
        }
        setPlayerMatchOppID(1);
        u.ctlNoticeUI?.finishAndStartNotice("n10a", "n25");
    }

    /// <summary>Passes over the opponent whom the screen shows, and takes the next one.</summary>
    public virtual void getPlayerMatch(string id)
    {
        passOver(id);
        var valid = playerMatchList.Long(ListEnd) > d.serverTime;
        if (!rematching && (playerMatchList.Count < 4 || !valid))
        {
            if (playerMatchList.Count <= 3) xDebug.LogError("重试原因 playerMatchList.Count<=3 实际数量" + playerMatchList.Count);
            if (!valid) xDebug.LogError($"重试原因 validUntil<=d.serverTime validUntil {playerMatchList.Long(ListEnd)} serverTime{d.serverTime}");
            randomMatch();
        }
        refilling = playerMatchList.Count > 1 && valid;
        if (refilling) setPlayerMatchOppID(0);
        else
        {
            ctlBattleUI.oppID = "";
            u.waiting = true;
        }
    }

    private void passOver(string id)
    {
        if (!playerMatchList.HasField(id)) return;
        playerMatchList.RemoveField(id);
        playerUnlockList.Add(id);
    }

    /// <param name="mode">With 1, nothing changes if the screen already shows an opponent.</param>
    public virtual void setPlayerMatchOppID(int mode)
    {
        if (mode == 1 && !string.IsNullOrEmpty(ctlBattleUI.oppID) || playerMatchList.Long(ListEnd) < d.serverTime) return;
        if (playerMatchList.keys.FirstOrDefault(name => name != ListEnd) is not { } id) return;
        if (allowDebug) xDebug.Log($"-------------- setPlayerMatchOppID 设置新的oppID {id} mode {mode}");
        ctlBattleUI.oppID = id;
        ctlBattleUI.refreshOppInfo();
    }

    public virtual void localMatch() { }

    public virtual void getTargetMatch(string targetID, bool isRevenge) =>
        r.getTargetMatch(Row.Of(("targetUUID", targetID), ("urid", ""), ("isRevenge", isRevenge)));

    public virtual void getTargetMatchCallback(BSONObject reply)
    {
        u.waiting = false;
        targetPlayer = succeeded(reply) && reply["targetPlayer"] is { } found && found["isPlayerAttackable"] is { b: true } ? found.ToXSONObject() : null;
        if (targetPlayer is null)
        {
            xDebug.LogError("返回匹配的对手失败");
            if (succeeded(reply)) u.toast(lng.getText("playerInShield"), "red");
            else showTooLate(reply);
            return;
        }
        if (targetPlayer.HasField("isBroRevenge")) xDebug.LogError("收到联盟复仇玩家数据 ");
        else
        {
            targetPlayer.SetField("urid", reply.Text("urid"));
            showForRevenge(targetPlayer.Text("urid"));
        }
        ctlBattleUI.mode = "target";
        ctlBattleUI.oppID = targetPlayer.Text("targetUUID");
        ctlBattleUI.refreshOppInfo();
        u.setPopupUI(u.battleUI, "");
    }

    public virtual void randomBrotherhoodMatch()
    {
        r.getRandomBrotherhoodMatch(Row.Of(("uuid", d.uuid), ("password", d.password)));
        analysisEvent("BrotherhoodMatch", "Search", "", 1);
    }

    public virtual void getBrotherhoodMatch(string id)
    {
        if (broMatchList.Long(ListEnd) <= d.serverTime && !broRematching)
        {
            randomBrotherhoodMatch();
            broRematching = true;
        }
        setBrotherhoodMatchOppID();
    }

    public virtual void setBrotherhoodMatchOppID()
    {
        if (broMatchList.Long(ListEnd) < d.serverTime) return;
        var ids = broMatchList.keys.Where(name => name != ListEnd).ToArray();
        if (ids.Length > 0) ctlBattleUI.oppID = ids[random.Next(0, ids.Length)];
    }
}
