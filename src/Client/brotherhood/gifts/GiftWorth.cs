namespace Quorvel.Client;

/// <summary>What a gift to the brotherhood brings: it, and who gives it. The screen tells it before, and the deed books it.</summary>
public readonly struct GiftWorth
{
    private static readonly string[] resources = ["money", "material", "timeSand", "civilizationRes"];

    /// <summary>For the brotherhood's level, and the member's rank among those who give.</summary>
    public long Points { get; }

    /// <summary>For the brotherhood's shop.</summary>
    public int Coins { get; }

    /// <summary>For each mission that runs.</summary>
    public int MissionPoints { get; }

    public static int CoinsFor(long points, long perCoin) => perCoin > 0 ? Round.ToInt((float)points / perCoin) : 0;

    /// <summary>The points of all that the player's stores can hold.</summary>
    public static long OfFullStores(DataEngine i)
    {
        var (rules, points) = (i.d.db.At("gameSettings", "broControl"), 0L);
        foreach (var resource in resources) points += i.d.db.Long("playerInfo", resource, "maxPoints") * rules.Int(factorOf(resource));
        return points;
    }

    public GiftWorth(DataEngine i, XSONObject gift)
    {
        var rules = i.d.db.At("gameSettings", "broControl");
        var given = gift["resource"];
        for (var at = 0; at < given.Count; at++) Points += given[at].Long() * rules.Int(factorOf(given.keys[at]));
        Points += (count(gift["scroll"]) + count(gift["compoundScroll"])) * rules.Int("scrollMulti") + count(gift["item"]) * rules.Int("itemMulti");
        Coins = CoinsFor(Points, rules.Int("donationPerCoin"));
        if (i.isAnyMissionActive) MissionPoints = i.miss.pointsOf(given);

        static long count(XSONObject things)
        {
            var all = 0L;
            for (var at = 0; at < things?.Count; at++) all += things[at].Long();
            return all;
        }
    }

    private static string factorOf(string resource) => resource switch
    {
        "money" => "moneyMulti",
        "material" => "materialMulti",
        "timeSand" => "timeSandMulti",
        "civilizationRes" => "civResMulti",
        _ => "",
    };
}
