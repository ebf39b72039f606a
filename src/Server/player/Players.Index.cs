using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// A table with a row for each player, which holds what is needed for searches and rankings. It is written and rolled back together with the players'
/// records. So it's always up to date, and the server needn't read all records when it starts.
/// </summary>
public sealed partial class Players
{
    private const string Rows = "SELECT p.id, p.name, p.nation, p.honor, p.palace, p.brotherhood, b.name, b.icon FROM playerRows p LEFT JOIN brotherhoodRows b ON b.id = p.brotherhood ";

    /// <summary>
    /// The distances at which <see cref="Near"/> searches, measured in points of honor: first up to 10, then from 10 to 50, and so on. The search stops as
    /// soon as the caller has enough players.
    /// </summary>
    private static readonly long[] distances = [0, 10, 50, 200, 800, 3200, long.MaxValue / 4];

    private static readonly HashSet<string> told = [Player.Kind, "playerInfo", "battles", "buildings", "interact", "units"];

    private void MakeTable()
    {
        // A player may be attacked from "openFrom" on, and not at all while it is null. "army" is what his soldiers at home are worth.
        world.Store.Run("""
            CREATE TABLE IF NOT EXISTS playerRows(
                id TEXT PRIMARY KEY, name TEXT, nation TEXT, brotherhood TEXT, honor INTEGER, palace INTEGER, computer INTEGER, openFrom INTEGER, army INTEGER) WITHOUT ROWID;
            CREATE INDEX IF NOT EXISTS playersByPlace ON playerRows(honor DESC, computer, id);
            CREATE INDEX IF NOT EXISTS playersToAttack ON playerRows(honor, palace, openFrom) WHERE openFrom IS NOT NULL;
            CREATE INDEX IF NOT EXISTS armiesToAttack ON playerRows(army, openFrom, honor, computer) WHERE openFrom IS NOT NULL;
            CREATE INDEX IF NOT EXISTS peopleToAttack ON playerRows(honor, openFrom) WHERE openFrom IS NOT NULL AND NOT computer;
            CREATE INDEX IF NOT EXISTS computersByHonor ON playerRows(honor DESC, id, nation, computer) WHERE computer
            """);
        world.Store.Written += keys =>
        {
            foreach (var id in keys.Where(key => told.Contains(key.Kind)).Select(key => key.Id).Distinct()) Note(id);
        };
    }

    /// <summary>
    /// The players who may be attacked now, beginning with those closest to the given honor and to the player's palace level. One palace level counts as much as
    /// 100 honor. Each record is read only when the caller gets to it.
    /// </summary>
    public IEnumerable<Player> Near(Player player, long honor)
    {
        for (var ring = 1; ring < distances.Length; ring++)
            foreach (var id in Ask("""
                SELECT id, abs(honor - $0) + 100 * abs(palace - $1) AS distance FROM playerRows
                WHERE openFrom <= $2 AND honor BETWEEN $0 - $4 AND $0 + $4 AND distance >= $3 AND distance < $4 ORDER BY distance, id
                """, honor, player.PalaceLevel, world.Now, distances[ring - 1], distances[ring]))
                if (id != player.Id) yield return Of(id);
    }

    /// <summary>
    /// Players who may be attacked now and whose armies are worth between "weakest" and "strongest". Returns up to "count" from the upper half of this range
    /// and as many from the lower half, in both cases those closest to the middle of the range.
    /// </summary>
    internal List<Armed> Armed(long weakest, long strongest, int count)
    {
        Prepare();
        return world.Store.Ask("""
            SELECT * FROM (SELECT id, honor, computer FROM playerRows WHERE openFrom <= $3 AND army BETWEEN ($0 + $1) / 2 AND $1 ORDER BY army LIMIT $2)
            UNION ALL SELECT * FROM (SELECT id, honor, computer FROM playerRows WHERE openFrom <= $3 AND army >= $0 AND army < ($0 + $1) / 2 ORDER BY army DESC LIMIT $2)
            """, static row => new Armed(row.GetString(0), row.GetInt64(1), row.GetBoolean(2)), weakest, strongest, count, world.Now);
    }

    /// <summary>
    /// Finds people who may be attacked now, but no computer players. Looks only at the "count" people whose honor is closest to the given one, and returns
    /// those whose soldiers at home are worth less than "army".
    /// </summary>
    internal List<Armed> People(long honor, int count, long army) => world.Store.Ask("""
        SELECT id, honor FROM (
        SELECT * FROM (SELECT id, honor, army, honor - $0 AS distance FROM playerRows WHERE NOT computer AND openFrom <= $2 AND honor >= $0 ORDER BY honor LIMIT $1)
        UNION ALL SELECT * FROM (SELECT id, honor, army, $0 - honor FROM playerRows WHERE NOT computer AND openFrom <= $2 AND honor < $0 ORDER BY honor DESC LIMIT $1)
        ORDER BY distance LIMIT $1) WHERE army < $3
        """, static row => new Armed(row.GetString(0), row.GetInt64(1), IsComputer: false), honor, count, world.Now, army);

    /// <summary>The most honored players. Among those with the same honor, people come before computer players.</summary>
    public List<PlayerLine> Best(int count) => AskLines(Rows + "ORDER BY p.honor DESC, p.computer, p.id LIMIT $0", count);

    /// <summary>The most honored player who isn't a computer player, or null.</summary>
    internal PlayerLine? Leader => AskLines(Rows + "WHERE p.computer = $0 ORDER BY p.honor DESC, p.id LIMIT 1", false).FirstOrDefault();

    /// <summary>The entries of these players as lists show them, in the given order. This doesn't read the players' records.</summary>
    public List<PlayerLine> Lines(IEnumerable<string> ids) => AskLines(Rows + "JOIN json_each($0) asked ON asked.value = p.id ORDER BY asked.key", Row.List(ids).Print());

    public PlayerLine? Line(string id) => Lines([id]).FirstOrDefault();

    /// <summary>A person's rank by honor among all players. The best player has rank 1.</summary>
    public int PlaceOf(Player player)
    {
        Prepare();
        return 1 + world.Store.Ask(
            "SELECT (SELECT count(*) FROM playerRows WHERE honor > $0) + (SELECT count(*) FROM playerRows WHERE honor = $0 AND NOT computer AND id < $1)",
            static row => row.GetInt32(0), player.Honor, player.Id)[0];
    }

    /// <summary>The ids of all computer players, or only of those of the given nation, the most honored first.</summary>
    public List<string> Computers(string? nation = null) => nation is null
        ? Ask("SELECT id FROM playerRows WHERE computer ORDER BY honor DESC, id") : Ask("SELECT id FROM playerRows WHERE computer AND nation = $0 ORDER BY honor DESC, id", nation);

    internal int ComputerCount => world.Store.Ask("SELECT count(*) FROM playerRows WHERE computer", static row => row.GetInt32(0))[0];

    /// <summary>The entries of all computer players as lists show them, the most honored first.</summary>
    internal List<PlayerLine> ComputerLines() => AskLines(Rows + "WHERE p.computer ORDER BY p.honor DESC, p.id");

    /// <summary>The nations that have at least one player who isn't a computer player.</summary>
    internal List<string> NationsOfPeople() => Ask("SELECT DISTINCT nation FROM playerRows WHERE NOT computer");

    /// <summary>The next ids of computer players after the given one, in alphabetical order.</summary>
    internal List<string> ComputersAfter(string id, int count) => Ask("SELECT id FROM playerRows WHERE computer AND id > $0 ORDER BY id LIMIT $1", id, count);

    private List<PlayerLine> AskLines(string question, params ReadOnlySpan<object> values)
    {
        Prepare();
        return world.Store.Ask(
            question, static row => new PlayerLine(row.GetString(0), row.GetString(1), row.GetString(2), row.GetInt64(3), row.GetInt32(4), row.GetString(5), row.IsDBNull(6) ? null : (row.GetString(6), row.GetString(7))),
            values);
    }

    private List<string> Ask(string question, params ReadOnlySpan<object> values)
    {
        Prepare();
        return world.Store.Ask(question, static row => row.GetString(0), values);
    }

    /// <summary>Fills a new world with computer players.</summary>
    private void Prepare() => world.Once("crowd", () => Crowd.Settle(world));

    /// <summary>Updates the player's row. An account that is still being made gets one as soon as it's complete.</summary>
    private void Note(string id)
    {
        if (Player.Find(world, id) is not { } player)
        {
            world.Store.Change("DELETE FROM playerRows WHERE id = $0", id);
            return;
        }
        if (player.SectionOrNull("battles") is not { } battles || player.SectionOrNull("playerInfo") is null) return;
        // Nobody may attack a new city without barracks. An older city that has soldiers may be attacked, even if the player's device reports no barracks.
        var army = player.ArmyWorth;
        object openFrom = player.IsComputer || player.SectionOrNull("buildings")?["barrackLv"]?.n > 0 || !player.IsNewCity && army > 0 ? battles.Long("protectUntil") : DBNull.Value;
        world.Store.Change("""
            INSERT INTO playerRows VALUES($0, $1, $2, $3, $4, $5, $6, $7, $8)
            ON CONFLICT DO UPDATE SET name = $1, nation = $2, brotherhood = $3, honor = $4, palace = $5, openFrom = $7, army = $8
            WHERE name <> $1 OR nation <> $2 OR brotherhood <> $3 OR honor <> $4 OR palace <> $5 OR openFrom IS NOT $7 OR army <> $8
            """,
            id, player.Name, player.Nation, player.SectionOrNull("interact").Text("ubid"), player.Honor, player.PalaceLevel, player.IsComputer, openFrom, army);
    }
}

/// <summary>What a search for opponents needs to know about a player who may be attacked.</summary>
internal readonly record struct Armed(string Id, long Honor, bool IsComputer);

/// <summary>What a list of players shows about each of them.</summary>
/// <param name="Brotherhood">The id of the player's brotherhood, or "".</param>
/// <param name="Banner">The brotherhood's name and emblem. Null if the player is in no brotherhood.</param>
public sealed record PlayerLine(string Id, string Name, string Nation, long Honor, int Palace, string Brotherhood, (string Name, string Icon)? Banner);
