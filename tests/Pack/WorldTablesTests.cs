/*
 * Checks that tab-separated lists of nations, cities and towns become the tables the game uses,
 * and that faults in them are reported with their place. The helper Read passes the three lists to
 * one WorldTables, always with the same towns. The first test then compares the JSON of the
 * finished tables, while the other spoils the city list and looks at the errors.
 */
using Quorvel.Client;
using Quorvel.Pack;
using Xunit;

namespace Quorvel.Tests;

public sealed class WorldTablesTests
{
    private const string Cities = "id\tnation\tname\tlatitude\tlongitude\tthousands\teffect\nfr-paris\tFR\tParis\t4885\t235\t2139\t4\nfr-lyon\tFR\tLyon\t4575\t485\t473\t7";
    private const string Towns = "id\tnation\tname\tlatitude\tlongitude\tthousands\teffect\nfr-nantes\tFR\tNantes\t4722\t-155\t1277\t2";
    private const string Nations = "nation\tname\tcapital\nFR\tFrance\tfr-paris";

    [Fact]
    public void A_city_has_stars_for_its_size_and_one_more_if_it_is_a_capital_but_every_town_has_exactly_one_star()
    {
        var tables = Read(Cities, Nations).Tables().ToDictionary(table => table.Name, table => new BSONObject(table.Json));

        // Paris has 4 stars, one of them for being the capital. Nantes has more people than Lyon,
        // 1277 thousand against 473, but only 1 star, because it comes from the list of towns.
        // Towns are also left out of countryCityMap.
        Assert.Equal("{\"la\":4885,\"lo\":235,\"st\":4,\"st2\":10,\"co\":\"FR\",\"na\":\"Paris\",\"buf\":4}", tables["citiesHash"]["fr-paris"].ToString());
        Assert.Equal("2", tables["citiesHash"]["fr-lyon"]["st"].ToString());
        Assert.Equal("{\"la\":4722,\"lo\":-155,\"st\":1,\"st2\":11,\"co\":\"FR\",\"na\":\"Nantes\",\"buf\":2}", tables["citiesHash"]["fr-nantes"].ToString());
        Assert.Equal("{\"FR\":[\"fr-paris\",\"fr-lyon\"]}", tables["countryCityMap"].ToString());
    }

    /// <summary>
    /// The last case renames the city but not the capital that refers to it, so the fault is
    /// reported in the nations.
    /// </summary>
    [Theory]
    [InlineData("fr-lyon\t", "fr-paris\t", "cities.tsv(3)", "is there twice")]
    [InlineData("fr-lyon\tFR", "fr-lyon\tDE", "cities.tsv(3)", "DE isn't a nation")]
    [InlineData("4575", "45.75", "cities.tsv(3)", "hundredths")]
    [InlineData("\t7", "\t13", "cities.tsv(3)", "1 to 12")]
    [InlineData("\t7", "", "cities.tsv(3)", "expected 7 cells")]
    [InlineData("fr-paris\t", "fr-pari\t", "nations.tsv", "the capital of FR")]
    public void Each_fault_is_reported_with_its_line(string from, string to, string place, string problem)
    {
        Assert.Contains(from, Cities);
        Assert.Contains(Read(Cities.Replace(from, to), Nations).Errors, error => error.StartsWith(place) && error.Contains(problem));
    }

    private static WorldTables Read(string cities, string nations)
    {
        var world = new WorldTables();
        world.Read("nations.tsv", nations.Split('\n'), "cities.tsv", cities.Split('\n'), "towns.tsv", Towns.Split('\n'));
        return world;
    }
}
