namespace Quorvel.Client;

/// <summary>
/// Keeps the server's copy of the player database in step. Whoever changes a part tells so here; the next heartbeat brings what was
/// told to the server, and the server's own changes back. All of this lies under the database's gate: what is told while a heartbeat
/// is built goes with that one or with the next.
/// </summary>
public partial class Sync
{
    public DataEngine i;

    /// <summary>What the next heartbeat says about the player, and about the brotherhood.</summary>
    public XSONObject playerData;
    public XSONObject brotherhoodData;

    /// <summary>The parts that the next heartbeat copies, in the order in which they were first told.</summary>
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
            errorTimes = 0;
        }
    }

    /// <summary>Another log-in is taking this database's place: nothing more is sent from it, and nothing put into the new one.</summary>
    private bool isReplaced => !ReferenceEquals(db, own) || i.d.isOutdated;

    public virtual void addRefreshKey(string key)
    {
        lock (Database.gate)
            if (!refreshKeys.Contains(key)) refreshKeys.Add(key);
    }

    /// <summary>Puts the parts that were told into the player's record, as they are now.</summary>
    public virtual void syncRefreshKey()
    {
        lock (Database.gate)
        {
            foreach (var key in refreshKeys)
                if (wholeParts.TryGetValue(key, out var part)) put(db, part.Name);
                else if (sections.TryGetValue(key, out var names)) put(player, Array.FindAll(names, player.HasField));
                else if (key == "PlayerItems") playerData.SetField("playerItems", player["items"]?.deepClone());
                else if (key == SpyReports) playerData.SetField("spyReports", spyReports());
                else Engine.Log.Error("未知 sync key  " + key);

            put(player, "maxPopulation", "currentPopulation");
            if (player["rts"] is { } rts)
            {
                playerData.Set(
                    ("rtsMaxPopulation", rts["maxPopulation"].GetNumber()), ("rtsCurrentPopulation", rts["currentPopulation"].GetNumber()));
            }
            putIfThere("syncKeys");
            // Those that aren't stored yet, too: what they stand for is in the record.
            if (playerData["syncKeys"] is { } keys)
                foreach (var key in i.ramSynckeys.keys) keys.SetField(key, i.ramSynckeys[key].n);
            refreshKeys = [];
        }
    }

    public virtual void initPlayerBrotherhoodData()
    {
        initPlayerData();
        initBrotherhoodData();
    }

    /// <summary>Copies fields into the player's record.</summary>
    private void put(XSONObject from, params ReadOnlySpan<string> names)
    {
        foreach (var name in names) playerData.SetField(name, from[name].deepClone());
    }

    private void putIfThere(params ReadOnlySpan<string> names)
    {
        foreach (var name in names)
            if (player.HasField(name)) put(player, name);
    }
}
