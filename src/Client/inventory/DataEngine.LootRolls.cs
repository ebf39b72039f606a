namespace Quorvel.Client;

/// <summary>Picks at random which scrolls and items a battle or a reward gives.</summary>
public partial class DataEngine
{
    /// <summary>The highest level that barracks can reach.</summary>
    public const int LastBarrack = 22;

    public virtual XSONObject getScroll(string mode, int star)
    {
        var found = XSONObject.arr;
        for (var draws = lootDraws(mode, star); draws > 0; draws--)
            if (draw(candidates(scrollLootCache, true)) is { } id) found.Add(id);
        return found;
    }

    /// <summary>A player who has mastered all scrolls for his soldiers finds items only if his barracks have reached their highest level.</summary>
    public virtual XSONObject getItem(string mode, int star)
    {
        var found = XSONObject.arr;
        for (var draws = lootDraws(mode, star); draws > 0; draws--)
            if (candidates(itemLootCache, d.db.Int("buildings", "barrackLv") >= LastBarrack) is not { } list)
                xDebug.Log("候选数量不足 allCandidates.Count " + itemLootCache.GetValueOrDefault(All)?.Count);
            else if (draw(list) is { Length: > 0 } id) found.Add(id);
        return found;
    }

    public virtual void addScroll(XSONObject scrolls)
    {
        foreach (var scroll in scrolls.list)
        {
            if (owned("scrolls", scroll.str) is not { } record) continue;
            record.SetField("scrollStatus", 1);
            record["lv1Count"].IncNumber(1);
            sync.setScroll(scroll.str);
            analysisEvent("AddScroll" + scroll.str, "Add", "", 1);
            u.ctlNoticeSystem?.newInventoryAdded = true;
        }
    }

    public virtual void addItem(XSONObject items)
    {
        foreach (var item in items.list)
        {
            if (owned("items", item.str) is not { } record) continue;
            record["count"].IncNumber(1);
            record["getCount"].IncNumber(1);
            sync.setItem(item.str);
            analysisEvent("AddItem" + item.str, "Add", "", 1);
            u.ctlNoticeSystem?.newInventoryAdded = true;
        }
    }

    /// <summary>The player's record of a scroll or an item. Null if this version of the game doesn't know it; it is then left out of the loot.</summary>
    private XSONObject owned(string section, string id)
    {
        var record = d.db.At(section, id);
        if (record is null) xDebug.LogError("未知的战利品 " + id);
        return record;
    }

    /// <summary>How many more scrolls and items a victory brings because of the player's booster: 0 while it isn't active.</summary>
    internal int getDoubledFinds() => d.serverTime <= player.Long("advancedBuff", "DoubleLoot") ? 3 : 0;

    private int lootDraws(string mode, int star)
    {
        var luck = (float)random.NextDouble();
        var bonus = getBattleKind(mode).moreFinds;
        return star switch
        {
            1 => bonus + 1,
            2 => bonus + (luck < 0.33f ? 1 : 2),
            3 => bonus + 3,
            _ => 0,
        };
    }

    private static List<string> candidates(Dictionary<string, List<string>> cache, bool withAll)
    {
        foreach (var name in withAll ? new[] { Current, Past, All } : [Current, Past])
            if (cache.TryGetValue(name, out var list) && list.Count > 0) return list;
        return null;
    }

    private string draw(List<string> candidates) => candidates?[random.Next(0, candidates.Count)];
}
