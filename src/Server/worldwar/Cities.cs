using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The world's cities as they stand now: who holds them, and when each opens for attacks.</summary>
internal sealed partial class Cities(World world)
{
    internal const string Kind = "city";
    private const long Day = 86_400_000, Seconds = 1000;

    private static BSONObject Settings => GameSettings.All["worldWarSettings"];

    /// <summary>The city's record, or null for an unknown id. A window that has passed is settled first.</summary>
    public BSONObject Live(string id)
    {
        if (id is null || GeographyTables.Cities[id] is null) return null;
        var city = world.Store.Find(Kind, id);
        if (city is null) Keep(id, city = New(id));
        var end = city["pu2"].n + Window(id);
        if (end <= world.Now)
        {
            Settle(id, city);
            city.SetField("pu2", city["pu2"].n + ((world.Now - end) / Day + 1) * Day);
            Keep(id, city);
        }
        return city;
    }

    public BSONObject Records(IEnumerable<string> ids)
    {
        var records = BSONObject.obj;
        foreach (var id in ids)
            if (Live(id) is { } city) records.AddField(id, city);
        return records;
    }

    public IEnumerable<string> HeldBy(Player player) => world.CityIndex.CitiesOf(player.Id);

    /// <summary>Windows are spread over the day, so that some near every player are open at any time.</summary>
    private BSONObject New(string id)
    {
        // In a new world, the computer players of each nation hold its cities.
        var holders = world.Players.Computers(GeographyTables.Cities[id]["co"].str).Take(MostHolders(id)).Select(world.Players.Find).ToList();
        return Row.Of(
            ("pu2", world.Now - world.Now % Day + Spread(id) * Day / 1000), ("lv", 1), ("occupyTime3", holders.Count > 0 ? world.Now : 0),
            ("ownerList3", Row.List(holders.Select(player => player.Id))), ("ownerInfo3", holders.Count > 0 ? Face(holders[0]) : BSONObject.obj),
            ("battleScore", BSONObject.obj), ("battling", BSONObject.arr), ("battleHistory", BSONObject.arr));
    }

    /// <summary>What the city counts for its holders.</summary>
    internal static long Score(string id) => IsSpecial(id) ? Settings["specialCityScore"].n : Stars(id);

    private static int Stars(string id) => (int)GeographyTables.Cities[id]["st"].n;

    private static bool IsSpecial(string id) => Settings["specialCityList"].HasField(id);

    private static long Window(string id) => Seconds * (IsSpecial(id) ? Settings["specialCityAttackWindow"] : Settings[$"cityStar{Stars(id)}AttackWindow"]).n;

    private static int Spread(string id) => id.Aggregate(0, (sum, letter) => (sum * 31 + letter) % 1000);

    private void Keep(string id, BSONObject city) => world.Store.Keep(Kind, id, city);

    private BSONObject Face(Player player)
    {
        var face = Row.Of(("nation", player.Nation), ("username", player.Name), ("palaceLv", player.PalaceLevel));
        return world.Brotherhoods.Badge(player.Brotherhood) is { } badge ? face.With(("brotherhood", badge)) : face;
    }
}
