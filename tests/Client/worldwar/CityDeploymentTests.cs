/*
 * Checks the rules for a march without any window or server: its cost in time sand, when a city is
 * open, who may send soldiers, and the player's rank and cities. A GameState is built from a small
 * database, and each test changes the settings that it needs before it asks. xUnit makes a new
 * instance for every case, so no change carries over.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class CityDeploymentTests
{
    /// <summary>
    /// The key "1,2" under "ts" is the player's latitude and longitude; entries under another key
    /// would not be found.
    /// </summary>
    private readonly GameState game = new("""
        {"playerInfo":{"location":{"latitude":1,"longitude":2},"uuid":"me","timeSand":{"curPoints":80}},"interact":{"ubid":"bro"},"buff":{},
         "gameSettings":{"wwTSRatio":30,"worldWarSettings":{"specialCityList":{"capital":1},"specialCityAttackWindow":4000000,"cityStar3AttackWindow":60}},
         "citiesCache":{"ts":{"1,2":{"a":250,"b":5,"c":25,"d":35,"far":3000000}}}}
        """);

    [Theory]
    [InlineData("a", 30, 75)]
    [InlineData("b", 10, 0)]
    [InlineData("c", 10, 2)]
    [InlineData("d", 10, 4)]
    [InlineData("far", 100_000, 3_000_000_000)]
    [InlineData("unknown", 30, -1)]
    public void A_longer_march_costs_more_time_sand(string city, int ratio, long cost)
    {
        game.d.db["gameSettings"].SetField("wwTSRatio", ratio);
        // The player has 80 points. A cost of -1, for an unknown city, also passes this check.
        Assert.Equal((cost, cost, cost <= 80), (game.getCityDeployRawTS(city), game.getCityDeployTS(city), game.checkCityDeployTS(city)));
        Assert.Equal(game.u.getNumberText(cost) + " -0%", game.u.getCityDeployTS(city));
    }

    [Theory]
    [InlineData(100_000, 75)]
    [InlineData(400_000, 75)]
    [InlineData(800_000, 150)]
    public void The_same_march_costs_more_for_a_player_who_can_store_a_lot_of_time_sand(long store, long cost)
    {
        // The price grows with the store above 400,000: 800,000 doubles 75 to 150. A smaller store
        // brings no discount.
        game.d.db["gameSettings"].SetField("priceStores", XSONObject.obj.With(("timeSand", 400_000)));
        game.d.db["playerInfo"]["timeSand"].SetField("maxPoints", store);
        Assert.Equal((cost, cost), (game.getCityDeployRawTS("a"), game.getCityDeployTS("a")));
    }

    [Fact]
    public void Only_members_of_a_brotherhood_can_send_soldiers_and_only_while_the_city_is_open()
    {
        const long opens = 1_700_000_000_000;
        game.cityXSON = XSONObject.obj.With(("a", XSONObject.obj.With(("pu2", opens))), ("capital", XSONObject.obj.With(("pu2", opens))));
        // The window of 60 seconds includes both its first and its last millisecond.
        foreach (var (time, open) in new[] { (opens - 1, false), (opens, true), (opens + 60_000, true), (opens + 60_001, false) })
        {
            game.d.serverTime = time;
            Assert.Equal(open, game.isCityDeployable("a", 3));
        }
        // 4,000,000 seconds are 4,000,000,000 milliseconds, more than 32 bits can hold.
        game.d.serverTime = opens + 4_000_000_000;
        Assert.True(game.checkCityDeployTime("capital", 3));
        game.d.serverTime = opens;
        game.d.db["interact"].SetField("ubid", "");
        Assert.False(game.isCityDeployable("a", 3));
        Assert.False(game.checkCityDeployTime("unknown", 3));
    }

    [Fact]
    public void The_player_is_ranked_among_the_attackers_and_holds_the_cities_that_list_him_as_an_owner()
    {
        game.cityXSON = new XSONObject("""
            {"a":{"ownerList3":["other","me"],"battleScore":{"x":{"score":30},"me":{"score":5000000000},"y":{"score":5000000001}}},"b":{"ownerList3":[],"battleScore":{"x":{"score":1}}}}
            """);
        // The two top scores differ by one point and exceed 32 bits, so they must be compared in
        // full.
        Assert.Equal("Ranked #2", game.u.getCityDeployRank(null, game.cityXSON["a"]));
        Assert.Equal("Unranked", game.u.getCityDeployRank(null, game.cityXSON["b"]));
        Assert.Equal("Unranked", game.u.getCityDeployRank(null, null));
        Assert.Equal((true, false, false), (game.isCityOwner("a"), game.isCityOwner("b"), game.isCityOwner("unknown")));
    }
}
