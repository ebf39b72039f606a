namespace Quorvel.Client;

/// <summary>
/// What a gift to the brotherhood is worth, both to the brotherhood and to the giver. Both get exactly the amounts that
/// the screen shows before the player gives.
/// </summary>
public readonly struct GiftWorth
{
    private static readonly string[] things = ["scroll", "compoundScroll", "item"];

    /// <summary>Points that count toward the brotherhood's level, and toward the giver's own contribution.</summary>
    public long Points { get; }

    /// <summary>Coins that the giver can spend in the brotherhood's shop.</summary>
    public int Coins { get; }

    /// <summary>Points toward each mission that is under way.</summary>
    public int MissionPoints { get; }

    /// <summary>The points that a player would get if all his stores were full and he gave everything in them.</summary>
    public static long OfFullStores(DataEngine i)
    {
        var (rules, points) = (i.d.db.At("gameSettings", "broControl"), 0L);
        foreach (var resource in Names.Resources) points += i.d.db.Long("playerInfo", resource, "maxPoints") * rules.Int(FactorOf(resource));
        return points;
    }

    public GiftWorth(DataEngine i, XSONObject gift)
    {
        var rules = i.d.db.At("gameSettings", "broControl");
        var given = gift["resource"];
        for (var at = 0; at < given.Count; at++) Points += given[at].Long() * rules.Int(FactorOf(given.keys[at]));
        foreach (var kind in things) Points += count(gift[kind]) * rules.Int(FactorOf(kind));
        if (rules.Int("donationPerCoin") is > 0 and var perCoin) Coins = Round.ToInt((float)Points / perCoin);
        if (i.isAnyMissionActive) MissionPoints = i.miss.pointsOf(given);

        static long count(XSONObject things)
        {
            var all = 0L;
            for (var at = 0; at < things?.Count; at++) all += things[at].Long();
            return all;
        }
    }

    /// <summary>The name of the setting that holds the points for a scroll, an item, or one unit of a resource. The server calls this method, too.</summary>
    public static string FactorOf(string good) => good switch
    {
        "money" => "moneyMulti",
        "material" => "materialMulti",
        "timeSand" => "timeSandMulti",
        "civilizationRes" => "civResMulti",
        "scroll" or "compoundScroll" => "scrollMulti",
        "item" => "itemMulti",
        _ => "",
    };
}
