using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// What something costs according to the server's own records and tables. The player's record is put into a game state, which calculates prices by the same
/// rules as his device.
/// </summary>
internal sealed class Till : DataEngine
{
    /// <param name="standing">See <see cref="Player.Standings"/>.</param>
    /// <param name="at">When the player gave the order.</param>
    private Till(Player player, BSONObject standing, long at)
    {
        var info = standing.Must("stores").Copy().With(("advancedBuff", player["playerInfo"]["advancedBuff"]), ("location", player["playerInfo"]["location"]));
        var record = Row.Of(("playerInfo", info), ("buildings", standing["buildings"]), ("units", standing["units"]), ("gameSettings", Tables.Of("gameSettings")));
        d = new Database { i = this, uuid = player.Id, serverTime = at, db = record.ToXSONObject() };
    }

    /// <summary>
    /// The prices that an honest device may have named. There are several, because the player may have grown since he gave the order, or his device may have
    /// reported his growth late.
    /// </summary>
    /// <param name="at">When the player gave the order. A bonus that lowered the price at that time may have ended since.</param>
    /// <param name="price">Calculates the price, as a list of amounts by name.</param>
    public static IEnumerable<BSONObject> Prices(Player player, long at, Func<Till, BSONObject> price) =>
        player.Standings.Select(standing => XSONObject.KeepKey(() => price(new Till(player, standing, at))));

    /// <summary>Whether the player has paid at least this price.</summary>
    public static bool Covers(BSONObject? taken, BSONObject price) =>
        price.keys.All(name => price.Must(name) is { IsObject: true } part ? Covers(taken?[name], part) : taken.Long(name) >= price.Long(name));

    /// <summary>
    /// The price of the soldiers' march to a city of the world, and of the given number of illusions. The council's bonus makes soldiers stronger and so their
    /// illusions more expensive. This bonus isn't counted here, because the device may not have known of it yet.
    /// </summary>
    /// <param name="isOrdered">
    /// Whether the march is an order. If a client without orders sends the army, the price doesn't depend on how much time sand the player can store.
    /// </param>
    public BSONObject March(string city, BSONObject soldiers, long illusions, bool isOrdered)
    {
        if (!isOrdered) d.db.Must("playerInfo").Must("timeSand").SetField("maxPoints", 0);
        var (home, place, army) = (d.db.At("playerInfo", "location"), GeographyTables.Cities.Must(city), d.db.Must("units"));
        // Devices round some distances up. Here, all are rounded down, so that no honest device pays less than this price.
        var distance = (int)getDistance(home.Int("latitude"), home.Int("longitude"), (int)place.Long("la"), (int)place.Long("lo"));
        d.db.SetField("citiesCache", Row.Of(("ts", Row.Of((getLocationKey(), Row.Of((city, distance)))))).ToXSONObject());
        foreach (var type in Names.Units) army.Must(type).SetField("own", soldiers.Long(type, "own"));
        return Row.Of(("tsCost", getCityDeployTS(city)), ("gem", illusions == 0 ? 0 : illusions * getWWIllusionPrice(calcArmyValue(d.db))));
    }
}
