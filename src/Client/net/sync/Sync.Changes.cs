namespace Quorvel.Client;

/// <summary>
/// Uploads database parts automatically: each heartbeat contains the parts that were written to since their last
/// upload. New code needn't call the operations below. A call uploads its part even if nothing in it has changed.
/// </summary>
public partial class Sync
{
    private const string SpyReports = "SpyReports", PlayerItems = "PlayerItems", WithPlayerItems = "withPlayerItems";

    /// <summary>For each refresh key that uploads only some fields of "playerInfo", the names of those fields.</summary>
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
    /// Fields of "playerInfo" that heartbeats upload when they have changed. Most of them are fields that have an initial value.
    /// A field that is neither here nor in <see cref="setPlayerInfo"/> stays on the device that wrote it.
    /// </summary>
    private static readonly string[] lastingFields =
        [.. new PlayerDefaults(0).Player.keys.Concat(sections.Values.SelectMany(names => names)).Distinct().Except(DatabasePart.ServersFields)];

    private static readonly Dictionary<string, DatabasePart> parts = DatabasePart.Uploaded.ToDictionary(part => part.Upload.Key);

    /// <summary>
    /// How many times each part had been written to when it was last uploaded. A part that is
    /// missing here is always sent, because the server may not have it.
    /// </summary>
    private Dictionary<DatabasePart, long> uploaded = [];

    /// <summary>What <see cref="putChangedFields"/> returned for the last upload.</summary>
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

    /// <summary>
    /// Uploads the spies' reports, which only this device has received: the server keeps them for the player's other devices.
    /// </summary>
    public virtual void setSpyReports() => addRefreshKey(SpyReports);

    // The index makes no difference: the whole part is uploaded.
    public virtual void setScroll(string index) => addRefreshKey("Scrolls");
    public virtual void setCompoundScroll(string index) => addRefreshKey("CompoundScrolls");
    public virtual void setItem(string index) => addRefreshKey("Items");

    public virtual void setTask(string index)
    {
        addRefreshKey("Tasks");
        XSONObject.setWritable("tasks", true);
    }

    /// <summary>Called once per step. Saves at once whatever has been written to the player's data, and has it uploaded a moment later.</summary>
    internal void saveWritten()
    {
        if (DatabasePart.AllWrites is var now && now == written || isReplaced) return;
        written = now;
        i.saveAndUpload();
    }

    /// <summary>Makes the next heartbeat upload everything again, because the server may have missed or refused the last upload.</summary>
    private void tellAll()
    {
        lock (Database.gate) (uploaded, uploadedFields) = ([], []);
    }

    /// <summary>Whether the next heartbeat uploads the part.</summary>
    private bool isDue(DatabasePart part) =>
        refreshKeys.Contains(part.Upload.Key) || !uploaded.TryGetValue(part, out var writes) || writes != part.Writes;

    private static Dictionary<DatabasePart, long> countWrites() => DatabasePart.Uploaded.ToDictionary(part => part, part => part.Writes);

    /// <summary>Makes opponents see the army's full size again.</summary>
    private void endReduction()
    {
        playerData.SetField("resetMilitaryReduce", 0);
        player.SetField("militaryReduce", 0);
    }

    /// <summary>
    /// Adds to the record what has changed since the last upload: lasting fields of "playerInfo", the list of favorite cities, and the
    /// spies' reports. Returns the current texts of all of these, changed or not.
    /// </summary>
    private Dictionary<string, string> putChangedFields(BSONObject record)
    {
        var fields = new Dictionary<string, string>();
        foreach (var name in lastingFields)
            // "items" is also the name of a part, so this field is uploaded under a different name.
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

        // Most fields haven't changed. They keep their known text, so no new string is made.
        bool put(string name, ReadOnlySpan<char> text)
        {
            var known = uploadedFields.GetValueOrDefault(name, "");
            var isNews = !text.SequenceEqual(known);
            fields[name] = isNews ? text.ToString() : known;
            return isNews && !record.HasField(name);
        }
    }
}
