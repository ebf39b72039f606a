namespace Quorvel.Client;

/// <summary>A player who loots a lot in a day gets less from each further battle.</summary>
public partial class DataEngine
{
    private static readonly string[] lootLimits =
    [
        "moneyLimit", "materialLimit", "moneySupress", "materialSupress", "moneySupressRatio", "materialSupressRatio",
        "moneyMax", "materialMax", "moneyMaxRatio", "materialMaxRatio",
    ];

    /// <summary>The share of looted money that the player keeps. The first call on a new day begins that day's count.</summary>
    public virtual float getMoneyReduce() => beginDayOfLoot() ? 1 : reduced(player["dailyResourceControl"], "money");

    /// <summary>Starts a new day's count and returns true if the previous day is over. Otherwise, returns false.</summary>
    internal bool beginDayOfLoot()
    {
        var day = player["dailyResourceControl"];
        if (d.serverTime < day.Long("nextRefresh")) return false;

        if (allowDebug) xDebug.Log("到达资源掠夺重置时间");
        analysisEvent("dailyResourceControlMoney", "", "Loot", day.Long("moneyLoot"));
        analysisEvent("dailyResourceControlMaterial", "", "Loot", day.Long("materialLoot"));
        analysisEvent("dailyResourceControlMoney", "", "Max", day.Long("moneyMax"));
        analysisEvent("dailyResourceControlMaterial", "", "Max", day.Long("materialMax"));
        var next = XSONObject.obj.With(("nextRefresh", d.serverTime + PlayersDay));
        foreach (var resource in new[] { "money", "material", "civRes", "timeSand" }) next.AddField(resource + "Production", 0);
        foreach (var resource in new[] { "money", "material", "civRes", "timeSand" }) next.AddField(resource + "Loot", 0);
        limitLoot(next);
        player.SetField("dailyResourceControl", next);
        syncLocalDB();
        return true;
    }

    /// <summary>Sets the day's limits, which depend on the palace's level. Called again as soon as the palace has been upgraded.</summary>
    internal void limitLoot(XSONObject day)
    {
        if (day is null || d.db.At("gameSettings", "resControlv2", palaceKey) is not { } limits) return;
        foreach (var name in lootLimits) day.SetField(name, limits.Long(name));
    }

    public virtual float getMaterialReduce() => reduced(player["dailyResourceControl"], "material");

    public virtual void addLootMoneyStat(long inc) => player["dailyResourceControl"]["moneyLoot"].IncNumber(inc);
    public virtual void addLootMaterialStat(long inc) => player["dailyResourceControl"]["materialLoot"].IncNumber(inc);

    /// <summary>
    /// The share of further loot that a player keeps after he has looted <paramref name="gained"/> in a day. He keeps everything up to
    /// <paramref name="limit"/>. Then the share falls evenly, to <paramref name="first"/> at <paramref name="suppress"/> and to <paramref name="last"/> at
    /// <paramref name="max"/>. The server uses this, too.
    /// </summary>
    public static float shareLeft(long gained, long limit, long suppress, long max, float first, float last) =>
        gained < limit ? 1
        : gained < suppress ? 1 - (1 - first) * (gained - limit) / (suppress - limit)
        : gained < max ? first - (first - last) * (gained - suppress) / (max - suppress)
        : last;

    private float reduced(XSONObject day, string resource)
    {
        var looted = day.Long(resource + "Loot");
        var (limit, suppress, max) = (day.Long(resource + "Limit"), day.Long(resource + "Supress"), day.Long(resource + "Max"));
        var factor = shareLeft(looted, limit, suppress, max, day.Int(resource + "SupressRatio") / 100f, day.Int(resource + "MaxRatio") / 100f);
        if (allowDebug)
        {
            var band = looted < limit ? $" 少于最低限制阀值 {limit}"
                : (looted < suppress ? $" 少于supress阀值 {suppress}" : looted < max ? $" 少于max阀值 {max}" : $" 大于max阀值 {max}") + $" reduce 值 {factor}";
            xDebug.Log($" 当前掠夺{(resource == "money" ? "金币" : "材料")}总量 {looted}{band}");
        }
        var percent = Round.ToInt(factor * 100);
        if (percent <= 90) analysisEvent(resource + "Reduce", "", "", percent);
        return factor;
    }
}
