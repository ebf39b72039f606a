namespace Quorvel.Client;

/// <summary>
/// The scrolls and items that may be found, in three lists: for the soldiers that the player has now, for those of earlier phases,
/// and all. They are made beside the game, and each list is whole before it is used.
/// </summary>
public partial class DataEngine
{
    private const int MostScrolls = 100, Mastered = 100;
    private const string Current = "allCurrentCandidates", Past = "allPastCandidates", All = "allCandidates";

    public virtual void buildScrollItemCache() => new Gear("method", buildScrollItemCacheThread).run();

    public virtual void buildScrollItemCacheThread()
    {
        lock (Database.gate)
        {
            buildScrollCache();
            buildItemCache();
        }
        itemCacheBuilt = true;
    }

    /// <summary>Scrolls of phases that the player has reached become his to use.</summary>
    public virtual void buildScrollCache()
    {
        List<string> current = [], past = [], all = [];
        foreach (var (id, row, record) in unitScrolls("Scrolls", "scrolls", "scroll"))
        {
            var ahead = phaseAhead(row);
            if (ahead >= 0 && record.Int("scrollStatus") == 0) record.SetField("scrollStatus", 1);
            if (record.Int("power") < Mastered && ahead >= 0) (ahead == 0 ? current : past).Add(id);
            all.Add(id);
        }

        var names = idsByName("Scrolls", "scrollName");
        // A compound scroll is found in its two parts. Those that make many are found more often.
        foreach (var (_, row, record) in unitScrolls("CompoundScrolls", "compoundScrolls", "compoundScroll"))
        {
            var ahead = phaseAhead(row);
            string[] parts = [names.GetValueOrDefault(row.Text("com1"), ""), names.GetValueOrDefault(row.Text("com2"), "")];
            if (ahead >= 0 && record.Int("scrollStatus") == 0) record.SetField("scrollStatus", 1);
            if (record.Int("power") < Mastered && ahead >= 0)
            {
                var candidates = ahead == 0 ? current : past;
                foreach (var part in parts)
                    if (!candidates.Contains(part)) candidates.Add(part);
            }
            all.AddRange(parts);
        }
        scrollLootCache = new() { [Current] = current, [Past] = past, [All] = all };
    }

    public virtual void buildItemCache()
    {
        List<string> current = [], past = [], all = [];
        var names = idsByName("items", "itemName");
        foreach (var (_, row, record) in unitScrolls("Scrolls", "scrolls", "scroll").Concat(unitScrolls("CompoundScrolls", "compoundScrolls", "compoundScroll")))
        {
            if (record.Int("scrollStatus") != 1) continue;
            var ahead = phaseAhead(row);
            string[] parts = [names.GetValueOrDefault(row.Text("part1"), ""), names.GetValueOrDefault(row.Text("part2"), "")];
            if (record.Int("power") < Mastered && ahead >= 0) (ahead == 0 ? current : past).AddRange(parts);
            all.AddRange(parts);
        }
        itemLootCache = new() { [Current] = current, [Past] = past, [All] = all };
    }

    /// <summary>The scrolls that belong to soldiers. An incomplete row is passed over.</summary>
    private IEnumerable<(string Id, XSONObject Row, XSONObject Record)> unitScrolls(string table, string section, string prefix)
    {
        for (var number = 0; number <= MostScrolls; number++)
        {
            var id = prefix + number;
            if (d.db.At(table, id) is not { } row || row.Text("unlockUnit") == "null") continue;
            if (d.db.At(section, id) is { } record && d.db.At("Units", row.Text("unlockUnit")) is not null) yield return (id, row, record);
            else xDebug.LogError("卷轴数据不完整 " + id);
        }
    }

    private Dictionary<string, string> idsByName(string section, string field)
    {
        var rows = d.db[section];
        var ids = new Dictionary<string, string>(rows.Count);
        for (var at = 0; at < rows.Count; at++) ids.TryAdd(rows[at].Text(field), rows.keys[at]);
        return ids;
    }

    /// <summary>By how many phases the player's soldiers are ahead of the scroll's; negative when they haven't reached it.</summary>
    private int phaseAhead(XSONObject scroll) => phaseReached(scroll.Text("unlockUnit"));
}
