using Quorvel.Client;

namespace Quorvel.Tests;

public class CityListTests
{
    private readonly GameState game = new("""
        {"playerInfo":{"location":{"latitude":1000,"longitude":-2000},"nation":"FR","uuid":"me"},
         "citiesCache":{"nearby":{"0,0":["gone"]},"occupied":[],"major":[],"ts":{"0,0":{"gone":1}},"fav":{"gone":1},"favList":["gone"]}}
        """) { cityData = XSONObject.obj };

    private XSONObject lists => game.d.db["citiesCache"];

    private void Add(string id, int north, int kind = 10, string country = "DE") =>
        game.cityData.SetField(id, XSONObject.obj.With(("la", 1000 + north), ("lo", -2000), ("st2", kind), ("co", country), ("st", 1)));

    private void Start()
    {
        game.enableFrameUpdate = game.u.sceneLoaded = true;
        var built = game.Run(game.buildCityCache());
        while (!built.Finished) game.Stage.Advance(0.03);
    }

    private static string Ids(XSONObject list) => string.Join(' ', list.list.Select(id => id.str));

    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 0)]
    [InlineData(2, 1)]
    [InlineData(100, 99)]
    [InlineData(150, 99)]
    public void Up_to_99_near_cities_are_listed_but_never_the_farthest_one(int count, int listed)
    {
        for (var city = count; city > 0; city--) Add("c" + city, city);
        game.setNearbyCitiesID();
        Assert.Equal(string.Join(' ', Enumerable.Range(1, listed).Select(city => "c" + city)), Ids(lists["nearby"]["1000,-2000"]));
        Assert.Equal((1, count), (lists["nearby"].Count, lists["ts"]["1000,-2000"].Count));
    }

    [Fact]
    public void Near_cities_are_within_fifteen_degrees_and_cities_that_nobody_fights_for_are_in_no_list()
    {
        Add("edge", 1500);
        Add("beyond", 1501);
        Add("south", -1499, kind: 11);
        Add("village", 1, kind: 9);
        Add("home", 0, country: "FR");
        game.updateCityCacheOnLocationChange();

        Assert.Equal("home south", Ids(lists["nearby"]["1000,-2000"]));
        Assert.Equal("edge beyond", Ids(lists["major"]));
        Assert.Equal("edge beyond south home", string.Join(' ', game.tsLocationPointer.keys));
        var south = game.getDistance(1000, -2000, -499, -2000);
        Assert.Equal(((int)south, Round.ToInt(game.getDistance(1000, -2000, 2500, -2000))), (game.getCityDeploayDistance("south"), game.getCityDeploayDistance("edge")));
        Assert.Equal(-1, game.getCityDeploayDistance("village"));
    }

    /// <summary>
    /// Island nations have few cities around them, so for them, cities farther away must count as near. The list still leaves out the farthest one.
    /// After a restart, the device lists the near cities again and keeps the favorites.
    /// </summary>
    [Fact]
    public void The_distance_within_which_cities_count_as_near_can_be_set_for_each_nation()
    {
        Add("near", 1);
        Add("beyond", 1600);
        Add("far", 2001);
        game.updateCityCacheOnLocationChange();
        Assert.Equal("", Ids(lists["nearby"]["1000,-2000"]));

        game.d.db.SetField("gameSettings", new XSONObject("""{"worldWarSettings":{"nearDegrees":{"FR":25}}}"""));
        Start();
        Assert.Equal(("near beyond", "gone"), (Ids(lists["nearby"]["1000,-2000"]), Ids(lists["favList"])));
    }

    /// <summary>The lists are made on another thread. Meanwhile, the game logs in again, and the database that comes with the log-in has no lists yet.</summary>
    [Fact]
    public void A_log_in_while_near_cities_are_listed_causes_no_error()
    {
        Add("near", 1);
        Add("far", 2);
        game.updateMajorCitiesTS();
        Exception failure = null;
        var listing = new Thread(() => failure = Record.Exception(game.setNearbyCitiesID));
        lock (Database.gate)
        {
            listing.Start();
            Assert.True(SpinWait.SpinUntil(() => listing.ThreadState.HasFlag(ThreadState.WaitSleepJoin), Device.Patience));
            lists.SetField("ts", XSONObject.obj);
        }
        listing.Join();
        Assert.Null(failure);
    }

    /// <summary>Even lists with the current version number are made again. The number is 0 on a device that hasn't stored any lists.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(20170301)]
    public void When_the_table_of_cities_changes_all_lists_are_made_again_and_the_favorites_stay(int version)
    {
        Add("a", 5);
        Add("b", 9);
        game.updateCityCacheOnLocationChange();
        game.tsCacheVersion = game.nearbyCacheVersion = game.majorCacheVersion = version;
        Add("new", 1);
        Start();

        Assert.Equal(("new a", "new a b", 3, "gone"), (Ids(lists["nearby"]["1000,-2000"]), Ids(lists["major"]), game.tsLocationPointer.Count, Ids(lists["favList"])));
        Assert.True(game.isCityFavoriate("gone"));
    }

    /// <summary>Favorites that the device stored with an old version of its lists may be missing from today's table of cities.</summary>
    [Fact]
    public void Favorites_from_an_old_version_of_the_lists_are_removed()
    {
        Add("a", 5);
        game.nearbyCacheVersion = 1;
        game.updateCityCacheOnLocationChange();
        Assert.Equal(("", false), (Ids(lists["favList"]), game.isCityFavoriate("gone")));
    }

    [Fact]
    public void The_list_of_great_cities_is_sorted_by_opening_time()
    {
        // The city "unknown" has no record. It is left out, and so are all cities that come after it in the table.
        foreach (var (id, nation) in new[] { ("a", "DE"), ("b", "DE"), ("own", "FR"), ("c", "DE"), ("unknown", "DE"), ("d", "DE") }) Add(id, 1, country: nation);
        game.cityXSON = new XSONObject("""{"a":{"pu2":5000000000000},"b":{"pu2":4999999999999},"own":{"pu2":1},"c":{"pu2":7},"d":{"pu2":1}}""");
        game.sortMajorCitiesByPU();
        Assert.Equal("c b a", Ids(lists["major"]));

        // The list is sorted again only after two minutes.
        game.cityXSON["a"].SetField("pu2", 1);
        game.sortMajorCitiesByPU();
        Assert.Equal("c b a", Ids(lists["major"]));
    }

    [Fact]
    public void Ten_cities_can_be_favorites_and_a_removed_one_leaves_nothing_behind()
    {
        // The list already contains "gone". With "b" added twice, it has ten entries.
        foreach (var city in "abcdefghb") Assert.True(game.addCityToFavoriate(city.ToString()));
        Assert.False(game.addCityToFavoriate("x"));
        Assert.True(game.deleteCityFromFavoriate("b"));
        Assert.False(game.deleteCityFromFavoriate("b"));
        Assert.Equal(("gone a c d e f g h", false, true), (Ids(lists["favList"]), game.isCityFavoriate("b"), game.isCityFavoriate("h")));
    }

    [Fact]
    public void A_place_belongs_to_the_country_of_the_nearest_city()
    {
        Add("a", 500, kind: 1, country: "NO");
        Add("b", 0, country: "DE");
        Assert.Equal(("NO", "DE"), (game.calcPlayerNation(-2000, 1400), game.calcPlayerNation(-2000, 1100)));
    }
}
