namespace Quorvel.Client;

/// <summary>
/// An expedition that is under way. "run" holds the "army" that set out, the number of "opponents", and the "fights" so far, each with its
/// "stars", the percentage "destroyed" of the opponent's army, and whether its chest was "claimed". The record is kept until the player leaves the
/// expedition, even if the game is closed before that.
/// </summary>
public partial class DataEngine
{
    private const int BestChest = 51;

    private XSONObject run => expedition.At("run");

    public virtual bool isExpeditionRunning() => run is not null;

    /// <summary>How many opponents have been fought.</summary>
    public virtual int getExpeditionFights() => run is null ? 0 : run["fights"].Count;

    /// <summary>How many opponents the expedition has; 0 if no expedition is under way.</summary>
    public int getExpeditionOpponents() => run.Int("opponents");

    public int getExpeditionVictories() => getExpeditionFights() - (isExpeditionLost() ? 1 : 0);

    /// <summary>The fight with this number, counted from 0; null if it hasn't been fought.</summary>
    public virtual XSONObject getExpeditionFight(int place) => place >= 0 && place < getExpeditionFights() ? run["fights"][place] : null;

    public virtual bool isExpeditionLost() => getExpeditionFight(getExpeditionFights() - 1) is { } last && last.Int("stars") < 1;

    public virtual bool isExpeditionOver() => isExpeditionLost() || getExpeditionFights() >= expeditionOppList.Count;

    /// <summary>Whether the player would lose something by leaving: soldiers who can still fight, or closed chests.</summary>
    public bool hasExpeditionToLose() => isExpeditionRunning()
        && (!isExpeditionOver() || run["fights"].list.Any(static fight => fight.Int("stars") > 0 && !fight.Flag("claimed")));

    public virtual bool canStartExpedition() =>
        !isExpeditionRunning() && isExpeditionAvailable() && Array.Exists(Names.Units, type => expedition.Long("units", type, "own") > 0);

    public virtual void startExpedition()
    {
        if (!canStartExpedition()) return;
        var army = XSONObject.obj;
        foreach (var type in Names.Units) army.AddField(type, expedition.Long("units", type, "own"));
        expedition.Set(("run", XSONObject.obj.With(("army", army), ("opponents", expeditionOppList.Count), ("fights", XSONObject.arr))), ("nextAvailable", d.serverTime + PlayersDay));
        incDailyTaskNumber("task7", 1);
        saveExpedition();
    }

    /// <summary>Fights the next opponent. After a defeat, or once all opponents are beaten, the player loses the soldiers who are left.</summary>
    public virtual void fightExpedition()
    {
        var id = expeditionOppList.keys[getExpeditionFights()];
        f.initNormalPVP(marchingArmy(type => expedition.Long("units", type, "own")), expeditionOppList[id], "expedition", id, false);
        f.toBattle();
        var result = f.getExpeditionResult();
        var lost = result["unitsLost"];
        foreach (var type in lost.keys) expedition["units"][type]["own"].IncNumber(-lost.Long(type));
        run["fights"].Add(XSONObject.obj.With(("stars", result.Int("stars")), ("destroyed", (int)(100 * f.o.lostPercentage)), ("claimed", false)));
        if (isExpeditionOver()) resetExpeditionUnits();
        saveExpedition();
    }

    /// <summary>The price in gems for reviving the whole army that set out.</summary>
    public virtual int getExpeditionResurrectPrice() => getExpeditionResurrectPrice(calcArmyValue(marchingArmy(type => run.Long("army", type))));

    /// <summary>Revives the whole army that set out, for another fight against the opponent who beat it.</summary>
    public virtual bool resurrectExpedition()
    {
        if (!isExpeditionLost()) return false;
        var price = getExpeditionResurrectPrice();
        if (player.Long("gem") < price) return false;
        run["fights"].RemoveElement(getExpeditionFights() - 1);
        foreach (var type in Names.Units) expedition["units"][type].SetField("own", run.Long("army", type));
        incGem(-price);
        saveExpedition();
        analysisEvent("gemBuyExpeditionResurrect", "", "", -price);
        return true;
    }

    public virtual bool claimExpeditionChest(int place)
    {
        if (getExpeditionFight(place) is not { } fight || fight.Int("stars") < 1 || fight.Flag("claimed")) return false;
        fight.SetField("claimed", true);
        expeditionRewards = random.Next(0, 100) < BestChest ? getKingAdvantageItem("star5", false, false) : getScrollItems();
        claimRewardInXSONArray(expeditionRewards, false);
        saveExpedition();
        u.showRewards("expedition");
        return true;
    }

    /// <summary>Ends the expedition. The soldiers who are left and the chests that are still closed are lost.</summary>
    public virtual void leaveExpedition()
    {
        resetExpeditionUnits();
        expedition.RemoveField("run");
        expeditionOppList = null;
        checkExpeditionReset();
        saveExpedition();
    }
}
