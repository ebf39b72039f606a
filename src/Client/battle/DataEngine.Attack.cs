namespace Quorvel.Client;

/// <summary>From the attack button to the server: attacks wait in a line of one and are carried out one at a time.</summary>
public partial class DataEngine
{
    private const int BattleTime = 10_000;
    private const long CampaignRest = 24 * 3_600_000;

    /// <summary>Nations that hold each other's capital with the player's, by name.</summary>
    public XSONObject nationWarStatus;

    public bool attacking, enableBattle;

    /// <summary>The opponent on offer may still be attacked.</summary>
    public virtual bool isOppCacheValid(string mode, string id) => mode switch
    {
        "campaign" => true,
        "normal" => current(playerMatchList),
        "arena" => current(arenaMatchData),
        "target" => current(targetPlayer),
        "broWar" => current(broMatchList),
        _ => false,
    };

    public virtual void addAttackTarget(string mode, string id)
    {
        if (attackTargets.Count > 0) return;
        attackTargets.Add(Row.Of(("mode", mode), ("id", id)));
    }

    /// <summary>Each frame.</summary>
    public virtual void checkAttackTargets()
    {
        if (attackTargets.Count > 0 && !attacking) checkAttackTargetsThread();
    }

    /// <summary>Carries out the attack that waits.</summary>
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
            if (!r.isQueued(nameof(r.normalBattle))) returnAttackPrice();
        }
        finally
        {
            attacking = false;
            u.canBattle = true;
        }
    }

    public virtual void attack(string mode, string id)
    {
        switch (mode)
        {
            case "normal":
                attackRandom(id);
                break;
            case "arena":
                r.normalBattle(battleRequest(mode, id));
                markBattle();
                incDailyTaskNumber("task5", 1);
                getRandomRewards("arena");
                updateQuests();
                break;
            case "campaign":
                countCampaign();
                r.normalBattle(battleRequest(mode, id));
                markBattle();
                incDailyTaskNumber("task4", 1);
                miss?.battle("pve");
                player["campaignBattleCount"].IncNumber(1);
                updateQuests();
                getRandomRewards("campaign");
                break;
            case "target":
                attackTarget(id);
                break;
            case "broWar":
                r.normalBattle(battleRequest(mode, id));
                markBattle();
                decBroWarChance();
                player["broBattleCount"].IncNumber(1);
                updateQuests();
                getRandomRewards("broWar");
                break;
        }
    }

    public virtual void startBattle()
    {
        if (allowDebug) xDebug.Log("Begin Battle");
        localMatch();
        enableBattle = true;
    }

    /// <summary>Gives back to the server whom the player didn't attack.</summary>
    public virtual void unlockUnusedPlayers()
    {
        foreach (var id in playerMatchList.keys)
            if (id != ListEnd && !isComputer(id)) playerUnlockList.Add(id);
        playerMatchList = XSONObject.obj;
        playerMatchList.AddField(ListEnd, 0);
        unlockPassedPlayers();
    }

    /// <summary>Frees whom the player has passed over; while an earlier such request waits, they wait for its reply.</summary>
    internal void unlockPassedPlayers()
    {
        if (playerUnlockList.Count < 1 || r.isQueued(nameof(r.unlockPlayers))) return;
        r.unlockPlayers(playerUnlockList.ToBSONObject());
        playerUnlockList = XSONObject.arr;
    }

    private void attackRandom(string id)
    {
        uploadSample();
        if (d.db.Int("battles", "battleCount") == 0)
        {
            // A newcomer's first battle is fought here, and won. The server hears of it, so that its honor counts.
            f.initNormalPVP(d.db, playerMatchList[id], "normal", id, false);
            f.toBattle();
            attackIsFought();
            r.updateBattleResult(f.localBattleFinale().ToBSONObject());
        }
        else
        {
            r.normalBattle(battleRequest("normal", id));
            d.db["battles"]["battleCount"].IncNumber(1);
            markBattle();
            incDailyTaskNumber("task3", 1);
        }
        miss?.battle("pvp");
        player["matchBattleCount"].IncNumber(1);
        updateQuests();
        playerMatchList.RemoveField(id);
        unlockUnusedPlayers();
        getRandomRewards("match");
    }

    private void attackTarget(string id)
    {
        r.normalBattle(battleRequest("target", id));
        markBattle();
        setDailyTaskNumber("task19", 1);
        if (targetPlayer.Flag("isBroRevenge"))
        {
            var coins = d.db.Int("gameSettings", "broControl", "revengeMulti");
            incBroCoin(coins);
            u.toast(lng.getText("BroDonationNotice").Replace("[1]", coins.ToString()), "green");
        }
        targetPlayer = null;
        playerMatchList.RemoveField(id);
    }

    /// <summary>What the server needs to fight the battle and to pay for it, in the order that it expects.</summary>
    private BSONObject battleRequest(string mode, string id)
    {
        var request = Row.Of(("mode", mode));
        if (mode == "normal" && isComputer(id))
        {
            request.With(("bazinga", true), ("defenderRaw", playerMatchList[id].ToBSONObject()));
        }
        request.With(("attackerID", d.uuid), ("defenderID", id));
        if (mode == "campaign") request.AddField("defenderRaw", aiOpp.ToBSONObject());
        request.With(
            ("moneyReduce", Round.ToInt(getMoneyReduce() * 100)), ("materialReduce", Round.ToInt(getMaterialReduce() * 100)),
            ("isNationWarTarget", mode == "normal" && nationWarStatus is not null && nationWarStatus.HasField(playerMatchList.Text(id, "playerInfo", "nation"))),
            ("honorStage", getHonorStageNr()));
        var revenge = mode == "target" && targetPlayer.HasField("isBroRevenge");
        request.AddField("isBroRevenge", revenge);
        if (revenge) request.AddField("broURID", targetPlayer.Text("broURID"));
        for (var star = 1; star <= 3; star++)
        {
            request.AddField("estimateScrolls" + star, getScroll(mode, star).ToBSONObject());
            request.AddField("estimateItems" + star, getItem(mode, star).ToBSONObject());
        }
        return request;
    }

    private void markBattle()
    {
        var battles = d.db["battles"];
        battles.Set(("matchBattling", true), ("matchBattlingTime", BattleTime), ("matchBattlingUntil", d.serverTime + BattleTime));
    }

    private void countCampaign()
    {
        hasCampaignRecord();
        var battles = d.db["battles"];
        noteAttackPrice("campaign", battles.Long("aiBattleCount"), battles.Long("aiNextAvaiable"));
        battles["aiBattleCount"].IncNumber(1);
        if (getAICampaignChanceLeft() > 0) return;
        battles.Set(("aiBattleCount", 0), ("aiNextAvaiable", d.serverTime + CampaignRest));
    }

    private bool current(XSONObject opponents) => opponents is not null && opponents.Long(ListEnd) >= d.serverTime;

    private static bool isComputer(string id) => id.Contains("bazinga");
}
