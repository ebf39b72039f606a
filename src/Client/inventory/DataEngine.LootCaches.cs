namespace Quorvel.Client;

/// <summary>
/// The scrolls and items that players can find, in three lists. The first has those that can still strengthen the player's present soldiers, the second
/// those for soldiers of earlier phases, and the third has all of them, including the mastered ones. The lists are made in the background. Until the new
/// lists are complete, the game uses the old ones.
/// </summary>
public partial class DataEngine
{
    private const int Mastered = 100;
    private const string Current = "allCurrentCandidates", Past = "allPastCandidates", All = "allCandidates", Incomplete = "卷轴数据不完整 ";

    public virtual void buildScrollItemCache() => new Gear("method", buildScrollItemCacheThread).run();

    public virtual void buildScrollItemCacheThread()
    {
        buildScrollCache();
        buildItemCache();
        itemCacheBuilt = true;
    }

    /// <summary>Makes the lists of scrolls. Also unlocks the scrolls of the phases that the player has reached.</summary>
    public virtual void buildScrollCache()
    {
        List<string> current = [], past = [], all = [];
        eachUnitScroll("scroll", (id, _, record, ahead) =>
        {
            unlock(record, ahead);
            if (isCandidate(record, ahead)) (ahead == 0 ? current : past).Add(id);
            all.Add(id);
        });

        // Instead of a compound scroll, players find the two scrolls that it joins.
        var ids = idsByName("Scrolls", "scrollName");
        eachUnitScroll("compoundScroll", (id, row, record, ahead) =>
        {
            if (!ids.TryGetValue(row.Text("com1"), out var first) || !ids.TryGetValue(row.Text("com2"), out var second))
            {
                xDebug.LogError(Incomplete + id);
                return;
            }
            unlock(record, ahead);
            if (isCandidate(record, ahead))
            {
                var candidates = ahead == 0 ? current : past;
                if (!candidates.Contains(first)) candidates.Add(first);
                if (!candidates.Contains(second)) candidates.Add(second);
            }
            all.Add(first);
            all.Add(second);
        });
        scrollLootCache = new() { [Current] = current, [Past] = past, [All] = all };

        static void unlock(XSONObject record, int ahead)
        {
            if (ahead >= 0 && record.Int("scrollStatus") == 0) record.SetField("scrollStatus", 1);
        }
    }

    public virtual void buildItemCache()
    {
        List<string> current = [], past = [], all = [];
        var ids = idsByName("items", "itemName");
        eachUnitScroll("scroll", add);
        eachUnitScroll("compoundScroll", add);
        itemLootCache = new() { [Current] = current, [Past] = past, [All] = all };

        void add(string id, XSONObject row, XSONObject record, int ahead)
        {
            if (record.Int("scrollStatus") != 1) return;
            string[] parts = [ids.GetValueOrDefault(row.Text("part1"), ""), ids.GetValueOrDefault(row.Text("part2"), "")];
            if (isCandidate(record, ahead)) (ahead == 0 ? current : past).AddRange(parts);
            all.AddRange(parts);
        }
    }

    private static bool isCandidate(XSONObject record, int ahead) => ahead >= 0 && record.Int("power") < Mastered;

    /// <summary>
    /// Calls "look" for each scroll that strengthens soldiers. The last argument says how many phases the player's soldiers are ahead of the unit
    /// that the scroll is for. Incomplete rows are skipped. The database is locked for one scroll at a time, so that no frame waits for all of them.
    /// </summary>
    private void eachUnitScroll(string kind, Action<string, XSONObject, XSONObject, int> look)
    {
        foreach (var id in scrollIDs(kind))
            lock (Database.gate)
            {
                if (scrollTable(kind).At(id) is not { } row || row.Text("unlockUnit") is var unit && unit == "null") continue;
                if (d.db.At(kind + "s", id) is { } record && phaseReached(unit) is { } ahead) look(id, row, record, ahead);
                else xDebug.LogError(Incomplete + id);
            }
    }

    private Dictionary<string, string> idsByName(string section, string field)
    {
        lock (Database.gate)
        {
            var rows = d.db[section];
            var ids = new Dictionary<string, string>(rows.Count);
            for (var at = 0; at < rows.Count; at++) ids.TryAdd(rows[at].Text(field), rows.keys[at]);
            return ids;
        }
    }
}
