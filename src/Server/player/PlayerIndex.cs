using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// Where each player stands, in a table beside the store's trees: written and taken back with them, and at hand after a start without reading them.
/// </summary>
internal sealed class PlayerIndex
{
    /// <summary>Whoever lies within the first distance is found without a look at the others.</summary>
    private static readonly long[] distances = [0, 50, 200, 800, 3200, long.MaxValue / 4];

    private static readonly HashSet<string> told = [Player.Kind, "playerInfo", "battles", "buildings"];

    private readonly World world;

    public PlayerIndex(World world)
    {
        this.world = world;
        // Nobody may attack a player before "openFrom"; null is never.
        world.Store.Run("""
            CREATE TABLE IF NOT EXISTS players(id TEXT PRIMARY KEY, honor INTEGER, palace INTEGER, nation TEXT, computer INTEGER, openFrom INTEGER) WITHOUT ROWID;
            CREATE INDEX IF NOT EXISTS playersByHonor ON players(honor DESC, id);
            CREATE INDEX IF NOT EXISTS playersToAttack ON players(honor, palace, openFrom) WHERE openFrom IS NOT NULL;
            CREATE INDEX IF NOT EXISTS computerPlayers ON players(honor DESC, id, nation) WHERE computer
            """);
        world.Store.Written += keys =>
        {
            foreach (var id in keys.Where(key => told.Contains(key.Kind)).Select(key => key.Id).Distinct()) Note(id);
        };
    }

    /// <summary>Who may be attacked now, nearest first; a palace level counts as 100 honor.</summary>
    public IEnumerable<string> Near(long honor, int palace)
    {
        for (var ring = 1; ring < distances.Length; ring++)
            foreach (var id in Ask("""
                SELECT id, abs(honor - $0) + 100 * abs(palace - $1) AS distance FROM players
                WHERE openFrom <= $2 AND honor BETWEEN $0 - $4 AND $0 + $4 AND distance >= $3 AND distance < $4 ORDER BY distance, id
                """, honor, palace, world.Now, distances[ring - 1], distances[ring]))
                yield return id;
    }

    public List<string> Best(int count) => Ask("SELECT id FROM players ORDER BY honor DESC, id LIMIT $0", count);

    public int PlaceOf(string id, long honor)
    {
        Prepare();
        return 1 + world.Store.Ask(
            "SELECT (SELECT count(*) FROM players WHERE honor > $0) + (SELECT count(*) FROM players WHERE honor = $0 AND id < $1)",
            static row => row.GetInt32(0), honor, id)[0];
    }

    public List<string> Computers() => Ask("SELECT id FROM players WHERE computer ORDER BY honor DESC, id");

    public List<string> Computers(string nation) =>
        Ask("SELECT id FROM players WHERE computer AND nation = $0 ORDER BY honor DESC, id", nation);

    public List<string> ComputersAfter(string id, int count) => Ask("SELECT id FROM players WHERE computer AND id > $0 ORDER BY id LIMIT $1", id, count);

    private List<string> Ask(string question, params ReadOnlySpan<object> values)
    {
        Prepare();
        return world.Store.Ask(question, static row => row.GetString(0), values);
    }

    /// <summary>Gives a new world its people, and a world from before the index its table.</summary>
    private void Prepare()
    {
        if (world.Store.Find("setting", "crowd") is null)
        {
            Crowd.Settle(world);
            world.Store.Keep("setting", "crowd", BSONObject.obj);
        }
        if (world.Store.Find("setting", "players") is not null) return;
        world.Store.Keep("setting", "players", BSONObject.obj);
        foreach (var id in world.Store.Ids(Player.Kind)) Note(id);
    }

    /// <summary>An account that is still being made is noted when it's whole.</summary>
    private void Note(string id)
    {
        if (Player.Find(world, id) is not { } player || player["battles"] is not { } battles || player["playerInfo"] is null) return;
        object openFrom = player.IsComputer || player["buildings"]?["barrackLv"]?.n > 0 ? battles["protectUntil"].n : DBNull.Value;
        world.Store.Ask("""
            INSERT INTO players VALUES($0, $1, $2, $3, $4, $5) ON CONFLICT DO UPDATE SET honor = $1, palace = $2, nation = $3, openFrom = $5
            WHERE honor <> $1 OR palace <> $2 OR nation <> $3 OR openFrom IS NOT $5
            """, static _ => 0, id, player.Honor, player.PalaceLevel, player.Nation, player.IsComputer, openFrom);
    }
}
