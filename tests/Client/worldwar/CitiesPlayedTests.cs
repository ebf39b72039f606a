/*
 * Plays a game against a server and checks the client's lists of cities: nearby, major, occupied
 * and favorite. Hold changes a city's holder in the server's own record, and Refresh then makes
 * the client ask for the news. The same checks follow on a second device and after a new log-in.
 */
using Quorvel.Client;
using Quorvel.Server;

namespace Quorvel.Tests;

/// <summary>What the server says about the world's cities reaches the player on each of his devices.</summary>
public sealed class CitiesPlayedTests : PlayedGame
{
    /// <summary>
    /// Looked up at each use, because a log-in can bring a new database; a stored reference could
    /// point to the old lists.
    /// </summary>
    private XSONObject lists => db["citiesCache"];

    [Fact]
    public void A_players_favorite_cities_and_the_one_that_he_holds_are_shown_on_every_device()
    {
        ReceiveCities();
        Assert.Equal(GeographyTables.Cities.Count, game.cityXSON.Count);
        var city = lists["nearby"][game.getLocationKey()][0].str;
        Hold(city, game.d.uuid);
        Refresh();
        Assert.Equal(city, Assert.Single(lists["occupied"].list).str);
        Assert.True(game.isCityOwner(city) && game.getOccupiedCityLootLeft(city) > 0);
        Assert.Contains(Names.Units, unit => game.bm.unitBuff(unit).Long("atk") + game.bm.unitBuff(unit).Long("health") > 0);

        Assert.True(game.addCityToFavoriate("af-kabul"));
        client.Advance(5);
        Start(1);
        Assert.True(game.isCityFavoriate("af-kabul"));
        Assert.Equal(city, Assert.Single(lists["occupied"].list).str);

        // After a new log-in, the player's database has no lists of cities yet.
        LogInAgain();
        ReceiveCities();
        Assert.True(game.isCityFavoriate("af-kabul") && game.tsLocationPointer.Count > 0 && lists["major"].Count > 0);
        Refresh();
        Assert.Equal(city, Assert.Single(lists["occupied"].list).str);
        Hold(city, "somebody");
        Refresh();
        Assert.Equal((0, 0), (lists["occupied"].Count, game.getOccupiedCityLootLeft(city)));
    }

    private void Start(int device)
    {
        KillAndStart(device: device);
        ReceiveCities();
    }

    /// <summary>
    /// Cities in memory are not enough: the major list must be filled, the command queue empty and
    /// the handling of city data finished.
    /// </summary>
    private void ReceiveCities() => client.Until(() => game.cityXSON.Count > 0 && lists["major"].Count > 0 && game.r.cmds.Count == 0 && !game.citiesDataHandling, 60);

    private void Refresh()
    {
        // The request runs over several frames, so its end, an idle connection and finished data
        // handling are all awaited.
        var asked = game.Run(game.checkUnvalidCitiesData(Row.Of(("updateRank", true))));
        client.Until(() => asked.Finished && game.r.isIdle && !game.citiesDataHandling, 60);
        client.Advance(0.5);
    }

    /// <summary>
    /// The client knows nothing of this change until the next Refresh.
    /// </summary>
    private void Hold(string city, string holder) => server.Change("city", city, record => record.Set(("ownerList3", Row.List(holder)), ("occupyTime3", server.World.Now)));
}
