namespace Quorvel.Client;

/// <summary>
/// What was written since its last upload goes out with the next heartbeat by itself: nobody needs to call
/// anything here. A call sends the part in any case.
/// </summary>
public partial class Sync
{
    private const string SpyReports = "SpyReports", PlayerItems = "PlayerItems", WithPlayerItems = "withPlayerItems";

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

    /// <summary>
    /// The lasting fields of "playerInfo", which have an initial value. A note that is removed again, such as an attack's price until the battle is
    /// known, stays on the device that made it.
    /// </summary>
    private static readonly string[] lastingFields =
        [.. new PlayerDefaults(0).Player.keys.Concat(sections.Values.SelectMany(names => names)).Concat(DataEngine.OldOrders).Distinct().Except(DatabasePart.ServersFields)];

    private static readonly Dictionary<string, DatabasePart> parts = DatabasePart.Uploaded.ToDictionary(part => part.Upload.Key);

    /// <summary>How often each part had been written to when it was last uploaded. A part that is missing here is sent in any case: the server may not have it.</summary>
    private Dictionary<DatabasePart, long> uploaded = [];

    /// <summary>The lasting fields of "playerInfo" as the last upload had them.</summary>
    private Dictionary<string, string> uploadedFields = [];

    /// <summary>The count of all writes at the time of the last save.</summary>
    private long written;

    public virtual void setBuilding() => addRefreshKey("Buildings");
    public virtual void setIntel() => addRefreshKey("Intel");
    public virtual void setStrategy() => addRefreshKey("Strategy");
    public virtual void setBuff() => addRefreshKey("Buff");
    public virtual void setMission() => addRefreshKey("Mission");
    public virtual void setBet() => addRefreshKey("Bet");
    public virtual void setCivilizations() => addRefreshKey("Civilizations");
    public virtual void setInteract() => addRefreshKey("Interact");

    public virtual void setUnits()
    {
        lock (Database.gate)
        {
            addRefreshKey("Units");
            endReduction();
        }
    }

    public virtual void setDailyRewards() => addRefreshKey("DailyRewards");
    public virtual void setPVPData() => addRefreshKey("PVPData");
    public virtual void setExpedition() => addRefreshKey("Expedition");
    public virtual void setKingData() => addRefreshKey("KingData");
    public virtual void setArenaData() => addRefreshKey("ArenaData");
    public virtual void setDailyTaskData() => addRefreshKey("DailyTaskData");
    public virtual void setKingshipBuff() => addRefreshKey("KingshipBuff");
    public virtual void setPlayerItems() => addRefreshKey(PlayerItems);

    /// <summary>Spies have reported. Only this device knows of it: the server keeps the report for the others.</summary>
    public virtual void setSpyReports() => addRefreshKey(SpyReports);

    // A single entry is uploaded with its whole part.
    public virtual void setScroll(string index) => addRefreshKey("Scrolls");
    public virtual void setCompoundScroll(string index) => addRefreshKey("CompoundScrolls");
    public virtual void setItem(string index) => addRefreshKey("Items");

    public virtual void setTask(string index)
    {
        addRefreshKey("Tasks");
        XSONObject.setWritable("tasks", true);
    }

    /// <summary>Once a step: what was written into the player's parts is saved at once, and uploaded a moment later.</summary>
    internal void saveWritten()
    {
        if (DatabasePart.AllWrites is var now && now == written || isReplaced) return;
        written = now;
        i.saveAndUpload();
    }

    /// <summary>Has everything sent again: the server may have missed or refused it.</summary>
    private void tellAll()
    {
        lock (Database.gate) (uploaded, uploadedFields) = ([], []);
    }

    /// <summary>Whether the next heartbeat brings the part.</summary>
    private bool isDue(DatabasePart part) =>
        refreshKeys.Contains(part.Upload.Key) || !uploaded.TryGetValue(part, out var writes) || writes != part.Writes;

    private static Dictionary<DatabasePart, long> countWrites() => DatabasePart.Uploaded.ToDictionary(part => part, part => part.Writes);

    /// <summary>Lets the server see the army as it is again, whatever it has taken off for opponents.</summary>
    private void endReduction()
    {
        playerData.SetField("resetMilitaryReduce", 0);
        player.SetField("militaryReduce", 0);
    }

    /// <summary>Adds the lasting fields of "playerInfo" that differ from the last upload, and returns all of them as they are now.</summary>
    private Dictionary<string, string> putChangedFields(BSONObject record)
    {
        var fields = new Dictionary<string, string>();
        foreach (var name in lastingFields)
            // "items" is the name of a part, too.
            if (player[name] is { } field) putTree(name == "items" ? "playerItems" : name, field);
        if (db.At("citiesCache", "favList") is { } favourites) putTree("favList", favourites);
        if (put("spyReports", string.Join(' ', spyReports().Select(report => report.Text("urid"))))) record.SetField("spyReports", tellSpyReports().ToBSONObject());
        return fields;

        void putTree(string name, XSONObject field)
        {
            using var text = field.PrintPlain();
            if (!put(name, text.Text)) return;
            record.SetField(name, field.ToBSONObject());
            if (name == "playerItems") record.SetField(WithPlayerItems, true);
        }

        // Most are unchanged: then the known text is kept, and no new one is made.
        bool put(string name, ReadOnlySpan<char> text)
        {
            var known = uploadedFields.GetValueOrDefault(name, "");
            var isNews = !text.SequenceEqual(known);
            fields[name] = isNews ? text.ToString() : known;
            return isNews && !record.HasField(name);
        }
    }
}
