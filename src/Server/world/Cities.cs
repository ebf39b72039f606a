/*
 * Keeps a record for each city, with a daily window for attacks, and ranks brotherhoods and
 * players by the cities they hold. No timer closes a window: Live does so when a city is next
 * read, which refunds the waiting armies and moves the opening on. Deploy and Records go through
 * Live, so even a plain read can write to the store and send messages. HeldBy and the rankings
 * read the stored records directly and change nothing.
 */
using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The world's cities as they stand now: who holds them, and when each opens for attacks.</summary>
internal sealed class Cities(World world)
{
    private const string Kind = "city";
    private const long Day = 86_400_000, Seconds = 1000;

    private static BSONObject Settings => GameSettings.All["worldWarSettings"];

    /// <summary>The city's record, or null for an unknown id. Windows that have passed are closed first.</summary>
    public BSONObject Live(string id)
    {
        if (GeographyTables.Cities[id] is null) return null;
        // A new record is only built here, not stored. Until a window closes or an army joins,
        // each call builds it again from the clock and the id.
        var city = world.Store.Find(Kind, id) ?? Row.Of(
            // Spread over the day, so that some near every player are open at any time.
            ("pu2", world.Now - world.Now % Day + Spread(id) * Day / 1000), ("lv", 1), ("occupyTime3", 0),
            ("ownerList3", BSONObject.arr), ("ownerInfo3", BSONObject.obj),
            ("battleScore", BSONObject.obj), ("battling", BSONObject.arr), ("battleHistory", BSONObject.arr));
        var end = city["pu2"].n + Window(id);
        if (end <= world.Now)
        {
            SendHome(city);
            // Whole days keep the opening at the same time of day. If the window ended two and a
            // half days ago, 2 + 1 days are added, so the new end lies half a day ahead; an end
            // exactly now moves by one day.
            city.SetField("pu2", city["pu2"].n + ((world.Now - end) / Day + 1) * Day);
            Keep(id, city);
        }
        return city;
    }

    /// <summary>An army joins the attack and waits there until the window closes.</summary>
    public void Deploy(Player player, string id, BSONObject units)
    {
        var city = Live(id) ?? throw new Refusal("verificationFailed");
        // Live has already moved past windows on, so the end is still ahead and only the start
        // needs a check.
        if (city["pu2"].n > world.Now) throw new Refusal("verificationFailed");
        city["battling"].Add(Row.Of(("id", player.Id), ("data", Face(player)), ("units", units)));
        Keep(id, city);
    }

    public BSONObject Records(IEnumerable<string> ids)
    {
        var records = BSONObject.obj;
        foreach (var id in ids)
            if (Live(id) is { } city) records.AddField(id, city);
        return records;
    }

    public IEnumerable<string> HeldBy(Player player) =>
        world.Store.Ids(Kind).Where(id => world.Store.Find(Kind, id)["ownerList3"].list.Any(owner => owner.str == player.Id));

    /// <summary>All brotherhoods: first those that hold cities, by what these count, then the others by honor.</summary>
    public IEnumerable<Brotherhood> Leading()
    {
        var scores = Scores();
        // A brotherhood without cities scores 0 here, so honor orders those and also breaks ties
        // between holders.
        return world.Brotherhoods.All().OrderByDescending(brotherhood => scores.GetValueOrDefault(brotherhood.Id).Score)
            .ThenByDescending(brotherhood => brotherhood.Tree["gloryMedals"].n);
    }

    /// <summary>The brotherhoods that hold cities, with these.</summary>
    public BSONObject BrotherhoodRank()
    {
        var list = BSONObject.arr;
        foreach (var (id, (score, cities)) in Scores().OrderByDescending(entry => entry.Value.Score))
            if (world.Brotherhoods.Find(id) is { } brotherhood)
                list.Add(Row.Of(
                    ("brotherhoodNation", brotherhood.Tree["brotherhoodNation"].str), ("brotherhoodName", brotherhood.Name),
                    ("brotherhoodIcon", brotherhood.Tree["brotherhoodIcon"].str), ("score", score), ("occupied", Row.List(cities))));
        return list;
    }

    /// <summary>The players who hold most cities.</summary>
    public BSONObject PlayerRank()
    {
        var list = BSONObject.arr;
        // A city with several owners counts in full for each of them.
        var owners = world.Store.Ids(Kind).SelectMany(id => world.Store.Find(Kind, id)["ownerList3"].list.Select(owner => (Owner: owner.str, Score: Score(id))));
        // The best 100 are taken before the lookup, so ids without a player make the list shorter.
        foreach (var held in owners.GroupBy(entry => entry.Owner).OrderByDescending(group => group.Sum(entry => entry.Score)).Take(100))
            if (world.Players.Find(held.Key) is { } player) list.Add(Face(player).With(("score", held.Sum(entry => entry.Score))));
        return list;
    }

    /// <summary>
    /// A city counts only for the brotherhood of its first owner, and for nobody if he is unknown
    /// or has none.
    /// </summary>
    private Dictionary<string, (long Score, List<string> Cities)> Scores()
    {
        var scores = new Dictionary<string, (long Score, List<string> Cities)>();
        foreach (var id in world.Store.Ids(Kind))
        {
            if (world.Store.Find(Kind, id)["ownerList3"] is not { Count: > 0 } owners || world.Players.Find(owners[0].str) is not { Brotherhood: { Length: > 0 } holder }) continue;
            var (score, cities) = scores.GetValueOrDefault(holder, (0, []));
            cities.Add(id);
            // The tuple is a copy, so the new sum must be written back; the list is shared.
            scores[holder] = (score + Score(id), cities);
        }
        return scores;
    }

    private static long Score(string id) => IsSpecial(id) ? Settings["specialCityScore"].n : GeographyTables.Cities[id]["st"].n;

    private static bool IsSpecial(string id) => Settings["specialCityList"].HasField(id);

    /// <summary>
    /// The settings are in seconds, the result in milliseconds. A city that isn't special and has
    /// "st" 3 uses "cityStar3AttackWindow".
    /// </summary>
    private static long Window(string id) =>
        Seconds * (IsSpecial(id) ? Settings["specialCityAttackWindow"].n : Settings[$"cityStar{GeographyTables.Cities[id]["st"].n}AttackWindow"].n);

    /// <summary>
    /// Gives 0 to 999, and the same for an id after each restart, which string.GetHashCode doesn't
    /// promise. For "12": 49, then (49 * 31 + 50) % 1000 = 569, so the city opens 56.9% into the
    /// day.
    /// </summary>
    private static int Spread(string id) => id.Aggregate(0, (sum, letter) => (sum * 31 + letter) % 1000);

    /// <summary>Nobody has fought: whoever waited gets his soldiers' price back.</summary>
    private void SendHome(BSONObject city)
    {
        foreach (var army in city["battling"].list)
            if (world.Players.Find(army["id"]?.str) is { } player)
                player.Send(Row.Of(("hide", 1), ("rewards", Row.Of(("money", Army.Value(Army.Whole(army["units"])))))));
        // Emptied so that the next closing doesn't pay these armies again. Live stores the change.
        city.SetField("battling", BSONObject.arr);
    }

    private void Keep(string id, BSONObject city) => world.Store.Keep(Kind, id, city);

    private BSONObject Face(Player player)
    {
        var face = Row.Of(("nation", player.Nation), ("username", player.Name), ("palaceLv", player.PalaceLevel));
        return world.Brotherhoods.Badge(player.Brotherhood) is { } badge ? face.With(("brotherhood", badge)) : face;
    }
}
