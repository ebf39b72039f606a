namespace Quorvel.Client;

/// <summary>Starts the attacks that the player orders. Only one attack can wait at a time.</summary>
public partial class DataEngine
{
    private const int BattleTime = 10_000;

    /// <summary>
    /// The nations at war with the player's own, by their codes. Two nations are at war while one of them holds the other's capital.
    /// </summary>
    public XSONObject nationWarStatus;

    public bool attacking, enableBattle;

    /// <summary>Whether the opponent on offer may still be attacked.</summary>
    public virtual bool isOppCacheValid(string mode, string id) => getBattleKind(mode).isOfferOpen;

    public virtual void addAttackTarget(string mode, string id)
    {
        if (attackTargets.Count > 0) return;
        attackTargets.Add(Row.Of(("mode", mode), ("id", id)));
    }

    /// <summary>Carries out the waiting attack, if there is one.</summary>
    public virtual void checkAttackTargets()
    {
        if (attackTargets.Count == 0 || attacking) return;
        checkAttackTargetsThread();
        // A newcomer's first battle takes no time. If it didn't end here, it would be shown as under way for a moment.
        checkBattleStatus();
    }

    public virtual void checkAttackTargetsThread()
    {
        var target = attackTargets[0];
        attackTargets.RemoveAt(0);
        attacking = true;
        try
        {
            attack(target["mode"].str, target["id"].str);
            syncLocalDB();
        }
        catch (Exception exception)
        {
            ExceptionHandler(exception);
            if (attackPrice.Count > 0) returnAttackPrice(attackPrice);
            attackPrice = XSONObject.obj;
        }
        finally
        {
            attacking = false;
            u.canBattle = true;
        }
    }

    public virtual void attack(string mode, string id) => getBattleKind(mode).attack(id);

    public virtual void startBattle()
    {
        if (allowDebug) xDebug.Log("Begin Battle");
        localMatch();
        enableBattle = true;
    }

    /// <summary>Frees all opponents whom the player didn't attack, so that other players can find them.</summary>
    public virtual void unlockUnusedPlayers()
    {
        foreach (var id in playerMatchList.keys)
            if (id != ListEnd && !isComputer(id)) playerUnlockList.Add(id);
        playerMatchList = XSONObject.obj;
        playerMatchList.AddField(ListEnd, 0);
        unlockPassedPlayers();
    }

    /// <summary>
    /// Frees the opponents whom the player has passed over. If an earlier request to free opponents is still queued, the new one is sent after its reply.
    /// </summary>
    internal void unlockPassedPlayers()
    {
        if (playerUnlockList.Count < 1 || r.isQueued(nameof(r.unlockPlayers))) return;
        r.unlockPlayers(playerUnlockList.ToBSONObject());
        playerUnlockList = XSONObject.arr;
    }

    /// <summary>Fights a newcomer's first battle on his device. He always wins, and the server gets the report, so that the honor counts.</summary>
    internal void fightFirstBattle(string id)
    {
        f.initNormalPVP(d.db, playerMatchList[id], "normal", id, false);
        f.toBattle();
        // The player gets all three stars, so the fight goes on until he has defeated enough enemies to earn them.
        f.Pursue(getStarRate(MostStars) / 100f);
        attackPrice = XSONObject.obj;
        r.updateBattleResult(f.localBattleFinale().ToBSONObject());
    }

    internal void markBattle()
    {
        var battles = d.db["battles"];
        battles.Set(("matchBattling", true), ("matchBattlingTime", BattleTime), ("matchBattlingUntil", d.serverTime + BattleTime));
    }

    /// <summary>Whether the opponents may still be attacked.</summary>
    internal bool isOpen(XSONObject opponents) => opponents is not null && opponents.Long(ListEnd) >= d.serverTime;

    internal static bool isComputer(string id) => id.Contains("bazinga");
}
