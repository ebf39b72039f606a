namespace Quorvel.Client;

/// <summary>
/// A player who has already received many scepters or materials in a day gets fewer with each further reward: the amounts are multiplied by the
/// factors from 0 to 1 that the methods here return. A new day begins with the first reward after the old day is over.
/// </summary>
public partial class DataEngine
{
    private XSONObject kingData => player["king"];

    /// <summary>The factor for materials, which never becomes 0.</summary>
    public virtual float getKingAdvantageReduceRatio(string type)
    {
        if (isDayOver(kingData[type], "nextLootReset")) kingData[type].SetField("dailyLoot", 0);
        var factor = reduced(kingData[type].Long("dailyLoot"), d.db.Long("gameSettings", type + "Config", "dailyLootControl", palaceKey), 0.1f, 0.1f);
        xDebug.LogError($"本次获得 王国物品， reduceRatio {factor} 类型 {type}");
        return factor;
    }

    public virtual float getKingAdvantageAttachItemReduceRatio(string type)
    {
        var counter = "daily" + special(type) + "Loot";
        if (isDayOver(kingData[type], "next" + special(type) + "LootReset")) kingData[type].SetField(counter, 0);
        var limits = d.db["gameSettings"][type + "Config"][special(type) + "DailyLootControl"];
        var limit = limits.Long(palaceKey) + limits.Long(vipKey);
        if (limit == 0) return 0;
        var factor = reduced(kingData[type].Long(counter), limit, 0.05f, 0);
        xDebug.LogError($"本次获得 王国特殊物品{special(type)} reduceRatio {factor} 类型 {type}");
        return factor;
    }

    /// <summary>The factor for scepters. It is 0 when the player has received as many of this quality as he can ever get.</summary>
    public virtual float getKingAdvantageSceptreReduceRatio(string targetQuality)
    {
        if (isDayOver(kingData, "nextSceptreReset"))
            foreach (var quality in Names.Qualities) kingData.SetField("dailySceptre" + quality + "Loot", 0);
        var (loot, total) = (kingData.Long("dailySceptre" + targetQuality + "Loot"), kingData.Long("totalSceptre" + targetQuality + "Loot"));
        var (limits, most) = (d.db["gameSettings"]["sceptreDailyControl"], d.db.Long("gameSettings", "sceptreTotalMax", targetQuality));
        var limit = limits.Long(palaceKey, targetQuality) + limits.Long(vipKey, targetQuality);
        xDebug.Log($" 获取 王国权杖， 品质 {targetQuality} 当前历史 {total} 允许的历史最高 {most} dailyLoot {loot} reduceLimit {limit}");
        if (limit == 0 || total >= most) return 0;
        var factor = reduced(loot, limit, 0.1f, 0);
        xDebug.LogError($"本次获得 王国权杖 品质 {targetQuality} reduceRatio {factor}");
        return factor;
    }

    /// <summary>
    /// The factor is 1 up to the limit, and falls beyond it. If it falls below <paramref name="floor"/>, <paramref name="left"/> is returned instead.
    /// </summary>
    private static float reduced(long loot, long limit, float floor, float left)
    {
        if (loot <= limit) return 1;
        var factor = 1 - (loot - limit) / (float)limit;
        return factor < floor ? left : factor;
    }
}
