using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// What something takes by the server's own records and tables. A player's record in a game state of its own is asked by the same rules as his screens and
/// deeds ask.
/// </summary>
internal sealed class Till : DataEngine
{
    /// <param name="standing">See <see cref="Player.Standings"/>.</param>
    /// <param name="at">When the player ordered it.</param>
    private Till(Player player, BSONObject standing, long at)
    {
        var info = standing.Must("stores").Copy().With(("advancedBuff", player["playerInfo"]["advancedBuff"]), ("location", player["playerInfo"]["location"]));
        var record = Row.Of(("playerInfo", info), ("buildings", standing["buildings"]), ("units", standing["units"]), ("gameSettings", Tables.Of("gameSettings")));
        d = new Database { i = this, uuid = player.Id, serverTime = at, db = record.ToXSONObject() };
    }

    /// <summary>
    /// The prices that an honest device may have named: he may have grown since he ordered, or his device have told so late. What spared him something may have
    /// ended since.
    /// </summary>
    /// <param name="price">In the words of a sync record.</param>
    public static IEnumerable<BSONObject> Prices(Player player, long at, Func<Till, BSONObject> price) =>
        player.Standings.Select(standing => XSONObject.KeepKey(() => price(new Till(player, standing, at))));

    /// <summary>So much, or more, was taken.</summary>
    public static bool Covers(BSONObject? taken, BSONObject price) =>
        price.keys.All(name => price.Must(name) is { IsObject: true } part ? Covers(taken?[name], part) : taken.Long(name) >= price.Long(name));

    /// <summary>The way of these soldiers to a city of the world, each with so many illusions. The council's bonus, of which devices hear later, makes illusions no dearer here.</summary>
    public BSONObject March(string city, BSONObject soldiers, long illusions)
    {
        var (home, place, army) = (d.db.At("playerInfo", "location"), GeographyTables.Cities.Must(city), d.db.Must("units"));
        // Devices round some distances up.
        var distance = (int)getDistance(home.Int("latitude"), home.Int("longitude"), (int)place.Long("la"), (int)place.Long("lo"));
        d.db.SetField("citiesCache", Row.Of(("ts", Row.Of((getLocationKey(), Row.Of((city, distance)))))).ToXSONObject());
        foreach (var type in Names.Units) army.Must(type).SetField("own", soldiers.Long(type, "own"));
        return Row.Of(("tsCost", getCityDeployTS(city)), ("gem", illusions == 0 ? 0 : illusions * getWWIllusionPrice(calcArmyValue(d.db))));
    }
}
