using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// A table of who holds the world's cities. It is written and rolled back together with the cities' records, and can be searched without reading any of them.
/// </summary>
public sealed class CityIndex
{
    private readonly World world;

    /// <summary>The result of <see cref="CitiesOfPeople"/>, until a city changes.</summary>
    private HashSet<string>? citiesOfPeople;

    internal CityIndex(World world)
    {
        this.world = world;
        // The first holder has "place" 0. The city counts only for his brotherhood, so "brotherhood" is null in the rows of the other holders.
        world.Store.Run("""
            CREATE TABLE IF NOT EXISTS cityRows(city TEXT, place INTEGER, player TEXT, nation TEXT, brotherhood TEXT, lv INTEGER, score INTEGER, PRIMARY KEY(city, place)) WITHOUT ROWID;
            CREATE INDEX IF NOT EXISTS citiesOfHolders ON cityRows(player, place, city, score);
            CREATE INDEX IF NOT EXISTS citiesOfBrotherhoods ON cityRows(brotherhood, city, score) WHERE brotherhood IS NOT NULL;
            CREATE INDEX IF NOT EXISTS citiesOfNations ON cityRows(nation, player) WHERE place = 0
            """);
        world.Store.Written += keys =>
        {
            foreach (var (kind, id) in keys)
                if (kind == Cities.Kind)
                {
                    citiesOfPeople = null;
                    Note(id);
                }
                else if (kind == "interact") NoteBrotherhood(id);
        };
    }

    /// <summary>The ids of the cities that the player holds, alone or with others.</summary>
    public List<string> CitiesOf(string player) => Ask("SELECT city FROM cityRows WHERE player = $0 ORDER BY city", player);

    /// <summary>The ids of the cities that count for the brotherhood: those whose first holder is a member.</summary>
    public List<string> CitiesOfBrotherhood(string id) => Ask("SELECT city FROM cityRows WHERE brotherhood = $0 ORDER BY city", id);

    /// <summary>The nation that the city counts for, or null for a free city.</summary>
    public string? NationOf(string city) => Ask("SELECT nation FROM cityRows WHERE city = $0 AND place = 0", city).FirstOrDefault();

    /// <summary>The ids of the cities that people hold, alone or with computer players.</summary>
    internal IReadOnlySet<string> CitiesOfPeople()
    {
        if (citiesOfPeople is not null) return citiesOfPeople;
        var cities = world.Store.Ask("SELECT DISTINCT city FROM cityRows WHERE player NOT IN (SELECT id FROM playerRows WHERE computer)", static row => row.GetString(0)).ToHashSet();
        // Changes that the store hasn't saved yet may still be rolled back, so a result that includes them isn't kept.
        if (!world.Store.HasChanges) citiesOfPeople = cities;
        return cities;
    }

    /// <summary>How many nations have lost their capital.</summary>
    public int ForeignCapitals() =>
        world.Store.Ask("SELECT city, nation FROM cityRows WHERE place = 0", static row => (City: row.GetString(0), Nation: row.GetString(1)))
            .Count(static held => CityPlace.All.GetValueOrDefault(held.City) is { IsCapital: true } capital && capital.Nation != held.Nation);

    /// <summary>The players whose cities have the highest total score, best first.</summary>
    internal List<Scored> BestPlayers(int count) => world.Store.Ask(
        "SELECT player, sum(score) AS score FROM cityRows GROUP BY player ORDER BY score DESC, player LIMIT $0", static row => new Scored(row.GetString(0), row.GetInt64(1)), count);

    /// <summary>The brotherhoods whose cities have the highest total score, best first, each with the ids of its cities.</summary>
    internal List<Scored> BestBrotherhoods(int count) => world.Store.Ask("""
        SELECT brotherhood, sum(score) AS score, group_concat(city) FROM cityRows WHERE brotherhood IS NOT NULL
        GROUP BY brotherhood ORDER BY score DESC, brotherhood LIMIT $0
        """, static row => new Scored(row.GetString(0), row.GetInt64(1)) { Cities = row.GetString(2).Split(',') }, count);

    /// <summary>Whether one of the nations holds the other's capital.</summary>
    public bool AreAtWar(string nation, string other) =>
        nation != other && (Holds(nation, GeographyTables.CapitalId(other)) || Holds(other, GeographyTables.CapitalId(nation)));

    private bool Holds(string nation, string? city) => city is not null && NationOf(city) == nation;

    internal List<(string City, int Level)> Levels(string player) =>
        world.Store.Ask("SELECT city, lv FROM cityRows WHERE player = $0", static row => (row.GetString(0), row.GetInt32(1)), player);

    private List<string> Ask(string question, string value) => world.Store.Ask(question, static row => row.GetString(0), value);

    private void Note(string id)
    {
        world.Store.Change("DELETE FROM cityRows WHERE city = $0", id);
        if (world.Store.Find(Cities.Kind, id) is not { } city) return;
        var (holders, first) = (city.Must("ownerList3"), city.Must("ownerInfo3"));
        var nation = Cities.NationOf(first);
        for (var place = 0; place < holders.Count; place++)
            world.Store.Change("INSERT INTO cityRows VALUES($0, $1, $2, $3, $4, $5, $6)",
                id, place, holders[place].Text(), nation, place == 0 ? BrotherhoodOf(holders[0].Text()) : DBNull.Value, Math.Max(1, city.Long("lv")), Cities.Score(id));
    }

    private void NoteBrotherhood(string player) => world.Store.Change(
        "UPDATE cityRows SET brotherhood = $1 WHERE player = $0 AND place = 0 AND brotherhood IS NOT $1", player, BrotherhoodOf(player));

    private object BrotherhoodOf(string player) => world.Store.Find("interact", player).Text("ubid") is { Length: > 0 } id ? id : DBNull.Value;
}
