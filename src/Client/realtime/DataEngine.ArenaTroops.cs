namespace Quorvel.Client;

/// <summary>Moves troops in the arena's data after the server has accepted the player's order, unless an update has already moved them.</summary>
public partial class DataEngine
{
    private static readonly string[] troopKinds = ["units", "special", "general"];

    public virtual void rtsDeployCallback(BSONObject reply)
    {
        if (!succeeded(reply))
        {
            xDebug.Log("rtsDeployCallback 失败");
            // The soldiers' place may have been attacked before they could leave it, or the war may have ended.
            u.toast(lng.getText("MarchRefused"), "red");
        }
        else if (reply["callbackMarchData"] is { } march)
        {
            if (!isKnown(march["uaid"].str, reply["version"])) addRTSMarchData(march.ToXSONObject());
            // The list says how many of the player's soldiers are on the map.
            if (march["sourceCity"].str == "camp") askForArenas();
            u.ctlNoticeUI?.finishErrand(march["sourceCity"].str == "camp" ? CtlNoticeUI.FirstLanding : CtlNoticeUI.FirstMarch);
        }
    }

    /// <summary>Moves the troops of an accepted order. Those from the camp arrive at once; all others begin a march.</summary>
    public void addRTSMarchData(XSONObject march) => guard(() =>
    {
        // The player may have left the arena in the meantime.
        if (rtsArenaData[march["uaid"].str] is not { } arena) return;
        var (source, target, cities) = (march["sourceCity"].str, march["targetCity"].str, arena["player"]["cities"]);
        if (source == "camp")
        {
            addDeployDataToCity(cities[target]["deployData"], march);
            u.rtsMap.refreshUI(target);
        }
        else
        {
            subDeployDataFromCity(cities[source]["deployData"], march);
            addMarchDataToCity(cities[target]["marchData"], march);
        }
    });

    public void addDeployDataToCity(XSONObject troops, XSONObject march)
    {
        foreach (var name in march.keys)
        {
            if (Array.IndexOf(troopKinds, name) < 0)
            {
                troops.SetField(name, march[name].deepClone());
                continue;
            }
            if (march[name].Count <= 0) continue;
            if (!troops.HasField(name)) troops.AddField(name, XSONObject.obj);
            foreach (var id in march[name].keys)
                if (troops[name][id] is { } there) there.SetField("own", there.Int("own") + march[name].Int(id, "own"));
                else troops[name].AddField(id, march[name][id].deepClone());
        }
    }

    public void subDeployDataFromCity(XSONObject troops, XSONObject march)
    {
        foreach (var kind in troopKinds)
        {
            if (troops[kind] is not { } group || march[kind] is not { } leaving) continue;
            foreach (var id in leaving.keys)
            {
                if (!group.HasField(id)) continue;
                var remaining = group.Int(id, "own") - leaving.Int(id, "own");
                if (remaining < 1) group.RemoveField(id);
                else group[id].SetField("own", remaining);
            }
        }
    }

    public void addMarchDataToCity(XSONObject marches, XSONObject march)
    {
        if (marches.HasField(march["umid"].str)) return;
        marches.AddField(march["umid"].str, march);
        u.rtsMap.refreshUI(march["targetCity"].str);
    }

    public void removeMarchDataToCity(XSONObject marches, XSONObject march)
    {
        if (!marches.HasField(march["umid"].str)) return;
        marches.RemoveField(march["umid"].str);
        u.rtsMap.refreshUI(march["targetCity"].str);
    }

    /// <summary>Whether the arena's data is at least as new as the reply.</summary>
    private bool isKnown(string uaid, BSONObject version) => version is { IsNumber: true } && rtsArenaData[uaid].Long("ctl", "version") >= version.n;
}
