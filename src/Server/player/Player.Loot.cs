using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// What the player has looted today, as counted by the server. The more he has looted, the smaller the share of new loot that he may keep. His device
/// keeps a count of its own and says when a new day begins, but the server accepts no day that is shorter than <see cref="DataEngine.PlayersDay"/>. If
/// the player loots something after his day's end, the server begins a new day itself.
/// </summary>
public sealed partial class Player
{
    private const string Loot = "loot";

    private BSONObject DayOfLoot
    {
        get
        {
            var (day, told) = (SectionOrNull(Loot), this["playerInfo"].Long("dailyResourceControl", "nextRefresh"));
            if (day is null) return Begun(told);
            var until = day.Long("until");
            return told == until || world.Now < until - Minute ? day : Begun(Math.Max(told, until + DataEngine.PlayersDay));
        }
    }

    private static BSONObject Begun(long until) => Row.Of(("until", until), ("money", 0), ("material", 0));

    /// <summary>The share of newly looted "money" or "material" that the player may keep, from 0 to 1. Rounded to 0.01, as on his device.</summary>
    internal float LootLeft(string resource)
    {
        var (day, limits) = (DayOfLoot, GameSettings.All.Must("resControlv2").Must("th" + PalaceLevel));
        return world.Now >= day.Long("until") ? 1 : Round.ToInt(100 * DataEngine.shareLeft(day.Long(resource), Limit("Limit"), Limit("Supress"), Limit("Max"),
            Limit("SupressRatio") / 100f, Limit("MaxRatio") / 100f)) / 100f;

        long Limit(string name) => limits.Long(resource + name);
    }

    internal void CountLoot(BSONObject report)
    {
        var day = DayOfLoot is var latest && world.Now < latest.Long("until") ? latest : Begun(world.Now + DataEngine.PlayersDay);
        Replace(Loot, Row.Of(("until", day.Long("until")),
            ("money", day.Long("money") + report.Long("oppLootMoneyWithReward")), ("material", day.Long("material") + report.Long("oppLootMaterialWithReward"))));
    }
}
