using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Handles sync records. Each says what was spent on the server or on another device, so that it is deducted here, too, but only once. For
/// that, the game remembers the record's key: in <see cref="ramSynckeys"/> until "playerInfo" is saved, and then in "playerInfo" for at least a day.
/// </summary>
public partial class DataEngine
{
    private const long KeyLife = Day;

    /// <summary>Deducts what was spent elsewhere, and remembers the record's key.</summary>
    public virtual void handleSyncData(XSONObject syncData) => guard(() =>
    {
        var (key, reduce) = (syncData["syncKey"].str, syncData["reduceData"]);
        xDebug.LogError($"sync data {syncData.ToLogString()}");
        lock (Database.gate)
        {
            // Remember the key first, so that nothing is taken twice even if this version doesn't know a part of the record.
            ramSynckeys.SetField(key, d.serverTime);
            foreach (var (path, dec) in reductionsOf(reduce))
                if (d.db.At(path) is { } amount) amount.IncNumber(-dec);
                else xDebug.LogError("sync data 未知 " + string.Join('.', path));
            // The player may have bought more time sand than he can store. A price is subtracted directly, because incTimeSand would also
            // reduce the rest to what he can store.
            if (reduce.Long("tsCost") is > 0 and var price) player["timeSand"]["curPoints"].SetNumber(held("timeSand") - price);
            else earn("timeSand", -reduce.Long("tsCost"));
            if (reduce.HasField("units"))
            {
                updateCurrentPopulation();
                sync.setUnits();
                hurryArmies();
            }
        }
        syncLocalDB();
        if (syncData.Text("ucid") is not "" and var city) tellVainMarch(city, reduce);
    });

    /// <summary>
    /// Forgets keys that are a day old, but none that the last upload didn't contain: until the server knows a key, it may send the same change again.
    /// </summary>
    public virtual void trimSyncKeys()
    {
        if (d.db["playerInfo"]["syncKeys"] is not { } keys) return;
        var (told, trimmed) = (sync.syncData?["playerData"]?["syncKeys"], false);
        for (var at = keys.Count - 1; at >= 0; at--)
        {
            var (key, time) = (keys.keys[at], (long)keys[at].GetNumber());
            if (time > d.serverTime - KeyLife || told?.HasField(key) == false) continue;
            keys.RemoveField(key);
            trimmed = true;
            Log.Error(" timestamp 过期，删除sync 数据 ts " + time + " key " + key);
        }
        if (trimmed) syncLocalDB();
    }

    /// <summary>The amounts that a record deducts, each with the path of the number from which it is deducted.</summary>
    private static IEnumerable<(string[] Path, int Dec)> reductionsOf(XSONObject reduce)
    {
        foreach (var (name, dec) in counts("resource")) yield return (["playerInfo", name, "curPoints"], dec);
        if (reduce["honor"] is { } honor) yield return (["battles", "gloryMedals"], honor.GetNumber());
        if (reduce["broCoin"] is { } coins) yield return (["playerInfo", "broCoin"], coins.GetNumber());
        foreach (var (policy, dec) in counts("mission")) yield return (["missions", policy, "curPoints"], dec);
        if (reduce["gem"] is { } gem) yield return (["playerInfo", "gem"], gem.GetNumber());
        if (reduce["usedGem"] is { } usedGem) yield return (["playerInfo", "gem"], usedGem.GetNumber());
        if (reduce["usedStamina"] is { } stamina)
        {
            yield return (["playerInfo", "pvpData", "currentStamina"], stamina.GetNumber());
            yield return (["playerInfo", "pvpData", "usedStamina"], -stamina.GetNumber());
        }
        foreach (var (id, dec) in counts("scroll")) yield return (["scrolls", id, "lv1Count"], dec);
        foreach (var (id, dec) in counts("compoundScroll")) yield return (["compoundScrolls", id, "lv1Count"], dec);
        foreach (var (id, dec) in counts("item")) yield return (["items", id, "count"], dec);
        foreach (var type in Names.Units)
            if (reduce.At("units", type, "own") is { } own) yield return (["units", type, "own"], own.GetNumber());

        IEnumerable<(string Name, int Dec)> counts(string kind) =>
            reduce[kind] is { } entries ? entries.keys.Select(name => (name, (int)entries[name].GetNumber())) : [];
    }
}
