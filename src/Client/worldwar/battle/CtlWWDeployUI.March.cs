namespace Quorvel.Client;

/// <summary>The army leaves: all is asked first, then paid, and its order outlives whatever happens to the game.</summary>
public partial class CtlWWDeployUI
{
    private int chosenIllusions => XSONObject.Decode(deployMulti);

    public virtual void delopyDo()
    {
        if (i.refusalOf(ucid, i.cityData.At(ucid).Int("st")) is { } reason)
        {
            u.toast(i.lng.getText(reason), "red");
            return;
        }
        // Some may have fallen at home while illusions were on offer.
        foreach (var type in Names.Units)
            if (tmpUnits["units"][type] is var chosen && chosen.Long("own") > pointer.Long(type, "own")) chosen.SetField("own", pointer.Long(type, "own"));
        if (calcDeployValue(tmpUnits, 1) == 0)
        {
            u.toast(i.lng.getText("DeployMoreHint"), "red");
            return;
        }
        i.addChest("worldWarChest");
        i.addChest("specialChest");
        var player = i.d.db["playerInfo"];
        player.SetField("wwBattleCount", player.Long("wwBattleCount") + 1);
        i.tk.needUpdate = true;
        i.incDailyTaskNumber("task6", 1);
        deployCost();
        u.ctlWorldWarUI?.nextUpdateTime = i.d.serverTime;
        u.toast(i.lng.getText(i.isCityOwner(ucid) ? "GuardsOnTheirWay" : "DeployWaitServer"), "green");
        Object.Active = u.wwPreDeployUI.Active = false;
    }

    /// <summary>Takes the soldiers from the camps, and what their way and their illusions cost, and sends their order with a record of it.</summary>
    public virtual void deployCost()
    {
        var (sand, gem) = (Math.Max(0, i.getCityDeployTS(ucid)), priceOf(chosenIllusions));
        i.decTimeSand(sand);
        var (units, places) = (XSONObject.obj, 0L);
        foreach (var type in Names.Units)
        {
            var chosen = tmpUnits["units"][type];
            pointer[type]["own"].IncNumber(-chosen.Long("own"));
            places += chosen.Long("own") * chosen.Long("population");
            units.AddField(type, XSONObject.obj.With(("population", chosen.Int("population")), ("own", chosen.Long("own"))));
        }
        i.d.db["playerInfo"]["currentPopulation"].IncNumber(-places);
        i.sync.setUnits();
        var taken = XSONObject.obj.With(("tsCost", sand), ("units", units));
        if (gem > 0)
        {
            i.incGem(-gem);
            i.analysisEvent("gemWWIllusion", "", "", -gem);
            taken.AddField("gem", gem);
        }
        i.orderArmy(nameof(i.r.uploadCityBattleDetails), order(), taken);
    }

    private XSONObject order() => XSONObject.obj.With(
        ("ucid", ucid), ("username", i.d.username), ("id", i.getUUID()), ("uuid", i.getUUID()), ("ubid", i.getUBID()), ("type", "player"),
        ("units", tmpUnits["units"].deepClone()), ("deployMulti", chosenIllusions));
}
