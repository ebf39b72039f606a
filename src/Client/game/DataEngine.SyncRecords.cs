using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// What was spent on one side and must go on the other too, exactly once. Each record has a key: it lies in <see cref="ramSynckeys"/>
/// until "playerInfo" is saved, and then in there for a day.
/// </summary>
public partial class DataEngine
{
    private const long KeyLife = 86_400_000;

    /// <summary>Takes off what was spent elsewhere, and remembers the record's key.</summary>
    public virtual void handleSyncData(XSONObject syncData)
    {
        try
        {
            var (key, reduce) = (syncData["syncKey"].str, syncData["reduceData"]);
            if (xDebug.allowLog) xDebug.LogError("sync data " + syncData.ToLogString());
            lock (Database.gate)
            {
                // A record that doesn't fit must not be taken off in part: it comes again.
                var reductions = reductionsOf(reduce).ToArray();
                foreach (var (amount, dec) in reductions) amount.IncNumber(-dec);
                if (reduce["usedStamina"] is { } stamina) d.db["playerInfo"]["pvpData"]["usedStamina"].IncNumber((int)stamina.GetNumber());
                if (reduce["tsCost"] is { } time) incTimeSand(-(int)time.GetNumber());
                ramSynckeys.SetField(key, d.serverTime);
                if (reduce.HasField("units"))
                {
                    updateCurrentPopulation();
                    sync.setUnits();
                }
            }
            syncLocalDB();
        }
        catch (Exception exception)
        {
            ExceptionHandler(exception);
        }
    }

    /// <summary>Forgets keys that are a day old.</summary>
    public virtual void trimSyncKeys()
    {
        if (d.db["playerInfo"]["syncKeys"] is not { } keys) return;
        var trimmed = false;
        for (var at = keys.Count - 1; at >= 0; at--)
        {
            var (key, time) = (keys.keys[at], (long)keys[at].GetNumber());
            if (time > d.serverTime - KeyLife) continue;
            keys.RemoveField(key);
            trimmed = true;
            Log.Error(" timestamp 过期，删除sync 数据 ts " + time + " key " + key);
        }
        if (trimmed) syncLocalDB();
    }

    private IEnumerable<(XSONObject Amount, int Dec)> reductionsOf(XSONObject reduce)
    {
        var player = d.db["playerInfo"];
        foreach (var (name, dec) in counts("resource")) yield return (there(player[name]["curPoints"]), dec);
        if (reduce["honor"] is { } honor) yield return (there(d.db["battles"]["gloryMedals"]), honor.GetNumber());
        if (reduce["gem"] is { } gem) yield return (there(player["gem"]), gem.GetNumber());
        if (reduce["usedGem"] is { } usedGem) yield return (there(player["gem"]), usedGem.GetNumber());
        if (reduce["usedStamina"] is { } stamina) yield return (there(player["pvpData"]["currentStamina"]), stamina.GetNumber());
        foreach (var (id, dec) in counts("scroll")) yield return (there(d.db["scrolls"][id]["lv1Count"]), dec);
        foreach (var (id, dec) in counts("compoundScroll")) yield return (there(d.db["compoundScrolls"][id]["lv1Count"]), dec);
        foreach (var (id, dec) in counts("item")) yield return (there(d.db["items"][id]["count"]), dec);
        if (reduce["units"] is not { } units) yield break;
        foreach (var type in units.keys) yield return (there(d.db["units"][type]["own"]), units[type]["own"].GetNumber());

        IEnumerable<(string Name, int Dec)> counts(string kind) =>
            reduce[kind] is { } entries ? entries.keys.Select(name => (name, (int)entries[name].GetNumber())) : [];

        XSONObject there(XSONObject amount) => amount ?? throw new InvalidDataException("A sync record names what the player doesn't have");
    }
}
