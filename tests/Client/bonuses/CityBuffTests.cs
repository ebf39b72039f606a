/*
 * Gives the player different sets of cities and checks the unit bonuses that updateCityBuff
 * derives from them, as well as the text that describes each city. The expected numbers agree with
 * 100 * lv / (lv + lvFactor) plus an amount that depends on the city's "st".
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class CityBuffTests
{
    private readonly GameState game = BattleWorld.Game();

    public CityBuffTests()
    {
        game.lng = new GameState.Keys();
        game.bm.u = new UIEngine { i = game };
        game.cityData = new XSONObject("""{"a":{"st":3,"buf":6},"b":{"st":1,"buf":6},"c":{"st":3,"buf":1},"d":{"st":3,"buf":13},"e":{"st":3,"buf":2}}""");
        game.cityXSON = new XSONObject("""{"a":{"lv":10},"b":{"lv":40},"c":{"lv":0},"d":{"lv":1}}""");
        game.d.db["gameSettings"].Set(
            ("worldDominationControl", new XSONObject("""{"lvFactor":40,"st1":5,"st3":25,"st1v2":10,"st3v2":30}""")),
            ("worldWarSettings", new XSONObject("""{"specialCityList":{"c":1,"d":1},"specialCityScore":20}""")));
    }

    /// <summary>
    /// Returns cavalry attack, light infantry health and light infantry attack. No city here raises
    /// the last one, so it must stay 0.
    /// </summary>
    private (long, long, long) Hold(params string[] cities)
    {
        game.d.db["citiesCache"].SetField("occupied", new XSONObject($"[{string.Join(',', cities.Select(city => $"\"{city}\""))}]"));
        game.bm.updateCityBuff();
        return (game.bm.cavalry.Long("atk"), game.bm.lightInfantry.Long("health"), game.bm.lightInfantry.Long("atk"));
    }

    /// <summary>City "e" has no live record, and city "f" isn't even in the table, so neither of them gives a bonus.</summary>
    [Fact]
    public void Of_several_cities_with_the_same_kind_of_bonus_only_the_best_counts()
    {
        Assert.Equal((50, 0, 0), Hold("a"));
        // Cities a and b both strengthen cavalry: a gives 20 + 30 = 50, b gives 50 + 10 = 60, and
        // only the 60 counts.
        Assert.Equal((60, 30, 0), Hold("f", "a", "b", "e", "d", "c"));
        // The same manager is used again, so losing all cities must reset the earlier bonuses.
        Assert.Equal((0, 0, 0), Hold());
    }

    /// <summary>
    /// The text uses st3 rather than st3v2, so city a reads 20 + 25 = 45 percent. City d has points
    /// but no unit bonus to name, which leaves the part before the bar empty.
    /// </summary>
    [Theory]
    [InlineData("a", "cavalry atk +45%")]
    [InlineData("c", "lightInfantry health +25% | <color=#A12727>+20 Points</color>")]
    [InlineData("d", " | <color=#A12727>+20 Points</color>")]
    [InlineData("e", "")]
    [InlineData("f", "")]
    public void A_city_says_which_bonus_it_gives(string id, string told) => Assert.Equal(told, game.bm.getCityBuffDesc(id));
}
