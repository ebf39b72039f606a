namespace Quorvel.Client;

/// <summary>
/// Keeps the server's copy of the player database up to date. Each heartbeat uploads what has changed, and its
/// reply carries the server's own changes. What changes while a heartbeat is being built is uploaded with that
/// heartbeat or the next one.
/// </summary>
public partial class Sync
{
    public DataEngine i;

    /// <summary>The player's record and the brotherhood's record for the next heartbeat.</summary>
    public XSONObject playerData;
    public XSONObject brotherhoodData;

    /// <summary>
    /// The parts that the next heartbeat uploads even if they haven't changed, in the order in which they were first requested.
    /// </summary>
    public List<string> refreshKeys;

    /// <summary>The database that this object was made for.</summary>
    private XSONObject own;

    private XSONObject db => i.d.db;
    private XSONObject player => i.d.db["playerInfo"];

    public virtual void initSync(DataEngine de)
    {
        lock (Database.gate)
        {
            refreshKeys = [];
            i = de;
            own = db;
            initPlayerBrotherhoodData();
            (written, uploaded) = (DatabasePart.AllWrites, countWrites());
            errorTimes = 0;
            (followers, following) = ([], []);
        }
    }

    /// <summary>
    /// Whether another log-in is replacing this database. If so, nothing more may be uploaded from it, and replies must not change the new one.
    /// </summary>
    private bool isReplaced => !ReferenceEquals(db, own) || i.d.isOutdated;

    public virtual void addRefreshKey(string key)
    {
        if (!i.allowManualSync) return;
        lock (Database.gate)
        {
            if (parts.TryGetValue(key, out var part)) playerData.SetField(part.Upload.Flag, true);
            else if (key == PlayerItems) playerData.SetField(WithPlayerItems, true);
            if (!refreshKeys.Contains(key)) refreshKeys.Add(key);
        }
    }

    /// <summary>Copies the present content of all requested parts into the record that the next heartbeat uploads.</summary>
    public virtual void syncRefreshKey()
    {
        lock (Database.gate)
        {
            foreach (var key in refreshKeys)
                if (parts.TryGetValue(key, out var part)) playerData.SetField(part.Name, contentOf(part));
                else if (sections.TryGetValue(key, out var names)) put(player, Array.FindAll(names, player.HasField));
                else if (key == PlayerItems) playerData.SetField("playerItems", player["items"]?.deepClone());
                else if (key == SpyReports) playerData.SetField("spyReports", tellSpyReports());
                else Engine.Log.Error("未知 sync key  " + key);

            put(player, "maxPopulation", "currentPopulation");
            if (player["rts"] is { } rts)
            {
                playerData.Set(
                    ("rtsMaxPopulation", rts["maxPopulation"].GetNumber()), ("rtsCurrentPopulation", rts["currentPopulation"].GetNumber()));
            }
            putIfThere("syncKeys");
            // The keys tell the server which of its payments and rewards this record already contains, so that none takes effect twice.
            // The latest keys are only in memory so far.
            if (playerData["syncKeys"] is { } keys)
                foreach (var key in i.ramSynckeys.keys) keys.SetField(key, i.ramSynckeys[key].n);
            refreshKeys = [];
        }
    }

    private XSONObject contentOf(DatabasePart part)
    {
        if (part.Upload.Fields is not { } fields) return db[part.Name].deepClone();
        var content = XSONObject.obj;
        foreach (var name in fields) content.SetField(name, db[part.Name][name].deepClone());
        return content;
    }

    public virtual void initPlayerBrotherhoodData()
    {
        initPlayerData();
        initBrotherhoodData();
    }

    /// <summary>Copies fields into the record that the next heartbeat uploads.</summary>
    private void put(XSONObject from, params ReadOnlySpan<string> names)
    {
        foreach (var name in names) playerData.CopyField(from, name);
    }

    private void putIfThere(params ReadOnlySpan<string> names)
    {
        foreach (var name in names)
            if (player.HasField(name)) put(player, name);
    }
}
