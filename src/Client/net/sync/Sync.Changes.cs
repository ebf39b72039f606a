namespace Quorvel.Client;

/// <summary>Who has changed something of the player's tells it here.</summary>
public partial class Sync
{
    /// <summary>Parts that go whole, each with the flag that announces it.</summary>
    private static readonly Dictionary<string, (string Name, string Flag)> wholeParts = new()
    {
        ["Buildings"] = ("buildings", "withBuilding"),
        ["Scrolls"] = ("scrolls", "withScroll"),
        ["CompoundScrolls"] = ("compoundScrolls", "withCompoundScroll"),
        ["Items"] = ("items", "withItem"),
        ["Units"] = ("units", "withUnits"),
        ["Intel"] = ("intel", "withIntel"),
        ["Strategy"] = ("strategies", "withStrategy"),
        ["Buff"] = ("buff", "withBuff"),
        ["Mission"] = ("missions", "withMission"),
        ["Bet"] = ("bet", "withBet"),
        ["Civilizations"] = ("civilizations", "withCivilizations"),
        ["Tasks"] = ("tasks", "withTasks"),
    };

    /// <summary>Sections of "playerInfo".</summary>
    private static readonly Dictionary<string, string[]> sections = new()
    {
        ["DailyRewards"] = ["dailyRewards"],
        ["PVPData"] = ["pvpData"],
        ["Expedition"] = ["expedition"],
        ["KingData"] = ["king", "reviewRewarded"],
        ["ArenaData"] = ["arena"],
        ["DailyTaskData"] = ["dailyTask"],
        ["KingshipBuff"] = ["policyBuff", "equipmentBuff"],
    };

    // Changed entries of the parts that go entry by entry, each as it was when it was last told.
    public XSONObject interact;
    public XSONObject scrolls;
    public XSONObject compoundScrolls;
    public XSONObject items;
    public XSONObject tasks;

    public virtual void setBuilding() => tellPart("Buildings");
    public virtual void setIntel() => tellPart("Intel");
    public virtual void setStrategy() => tellPart("Strategy");
    public virtual void setBuff() => tellPart("Buff");
    public virtual void setMission() => tellPart("Mission");
    public virtual void setBet() => tellPart("Bet");
    public virtual void setCivilizations() => tellPart("Civilizations");

    public virtual void setUnits()
    {
        lock (Database.gate)
        {
            tellPart("Units");
            put(player, "maxPopulation", "currentPopulation");
            playerData.SetField("resetMilitaryReduce", 0);
            player.SetField("militaryReduce", 0);
        }
    }

    public virtual void setDailyRewards() => tellSection("DailyRewards");
    public virtual void setPVPData() => tellSection("PVPData");
    public virtual void setExpedition() => tellSection("Expedition");
    public virtual void setKingData() => tellSection("KingData");
    public virtual void setArenaData() => tellSection("ArenaData");
    public virtual void setDailyTaskData() => tellSection("DailyTaskData");
    public virtual void setKingshipBuff() => addRefreshKey("KingshipBuff");

    public virtual void setPlayerItems()
    {
        lock (Database.gate)
        {
            addRefreshKey("PlayerItems");
            playerData.SetField("withPlayerItems", true);
        }
    }

    public virtual void setInteract()
    {
        lock (Database.gate)
        {
            playerData.SetField("withInteract", true);
            foreach (var name in (ReadOnlySpan<string>)["kingCoin", "sendTrops", "usedCoin"]) interact.SetField(name, db["interact"][name].GetNumber());
            playerData.SetField("interact", interact);
        }
    }

    // An entry is named as in its part.
    public virtual void setScroll(string index) => tellEntry(() => scrolls, "Scrolls", index);
    public virtual void setCompoundScroll(string index) => tellEntry(() => compoundScrolls, "CompoundScrolls", index);
    public virtual void setItem(string index) => tellEntry(() => items, "Items", index);

    public virtual void setTask(string index)
    {
        tellEntry(() => tasks, "Tasks", index);
        XSONObject.setWritable("tasks", true);
    }

    /// <summary>Tells everything: what the server may have missed, or refused, goes again.</summary>
    private void tellAll()
    {
        lock (Database.gate)
        {
            foreach (var key in wholeParts.Keys) tellPart(key);
            foreach (var key in sections.Keys) tellSection(key);
            setPlayerItems();
            setInteract();
            setSpyReports();
        }
    }

    private void tellPart(string key)
    {
        lock (Database.gate)
        {
            playerData.SetField(wholeParts[key].Flag, true);
            addRefreshKey(key);
        }
    }

    private void tellSection(string key)
    {
        lock (Database.gate)
            if (player.HasField(sections[key][0])) addRefreshKey(key);
    }

    private void tellEntry(Func<XSONObject> changed, string key, string index)
    {
        lock (Database.gate)
        {
            var (part, flag) = wholeParts[key];
            changed().SetField(index, db[part][index].deepClone());
            playerData.SetField(flag, true);
            playerData.SetField(part, changed());
        }
    }
}
