namespace Quorvel.Server;

/// <summary>
/// What lists and searches ask about all brotherhoods, in a table beside the store's trees: they look here, and read only the records that they take.
/// </summary>
internal sealed class BrotherhoodIndex
{
    private const int Shown = 50;

    private readonly World world;

    public BrotherhoodIndex(World world)
    {
        this.world = world;
        world.Store.Run("""
            CREATE TABLE IF NOT EXISTS brotherhoodList(
                id TEXT PRIMARY KEY, name TEXT COLLATE NOCASE, nation TEXT, honor INTEGER, members INTEGER, computers INTEGER, searches INTEGER, busyUntil INTEGER) WITHOUT ROWID;
            CREATE INDEX IF NOT EXISTS brotherhoodsByRank ON brotherhoodList(honor DESC, id);
            CREATE INDEX IF NOT EXISTS brotherhoodsByNation ON brotherhoodList(nation, honor DESC, id);
            CREATE INDEX IF NOT EXISTS brotherhoodsOfPlayers ON brotherhoodList(honor DESC, id) WHERE computers < members
            """);
        world.Store.Written += keys =>
        {
            foreach (var (kind, id) in keys)
                if (kind == Brotherhood.Kind) Note(id);
        };
    }

    public List<string> Best() => Ask("SELECT id FROM brotherhoodList ORDER BY honor DESC, id");

    public List<string> OfPlayers() => Ask("SELECT id FROM brotherhoodList WHERE computers < members ORDER BY honor DESC, id");

    public List<string> In(string nation) => Ask("SELECT id FROM brotherhoodList WHERE nation = $0 ORDER BY honor DESC, id LIMIT $1", nation, Shown);

    public List<string> Named(string part) => Ask("SELECT id FROM brotherhoodList WHERE instr(lower(name), lower($0)) > 0 ORDER BY honor DESC, id LIMIT $1", part, Shown);

    public bool Has(string name) => Ask("SELECT id FROM brotherhoodList WHERE name = $0", name).Count > 0;

    /// <summary>Enemies for a war, the best match first: members like the own ones in honor and number. Who searches, or who has no player to ask.</summary>
    public List<string> Enemies(Brotherhood own, bool searching) => Ask($"""
        SELECT id FROM brotherhoodList WHERE id <> $0 AND {(searching ? "searches" : "computers = members AND busyUntil <= $3")}
        ORDER BY abs(honor / members - $1) + 10 * abs(members - $2), id LIMIT 1
        """, own.Id, own.Tree["gloryMedals"].n / own.Members.Count, own.Members.Count, world.Now);

    private List<string> Ask(string question, params ReadOnlySpan<object> values)
    {
        // A world from before the table gets it now.
        if (world.Store.Find("setting", "brotherhoodList") is null)
        {
            world.Store.Keep("setting", "brotherhoodList", Client.BSONObject.obj);
            foreach (var id in world.Store.Ids(Brotherhood.Kind)) Note(id);
        }
        return world.Store.Ask(question, static row => row.GetString(0), values);
    }

    private void Note(string id)
    {
        if (world.Store.Find(Brotherhood.Kind, id) is not { } tree) world.Store.Ask("DELETE FROM brotherhoodList WHERE id = $0", static _ => 0, id);
        else
            world.Store.Ask("INSERT OR REPLACE INTO brotherhoodList VALUES($0, $1, $2, $3, $4, $5, $6, $7)", static _ => 0,
                id, tree["brotherhoodName"].str, tree["brotherhoodNation"].str, tree["gloryMedals"].n, tree["members"].Count,
                tree["members"].keys.Count(member => world.Players.Find(member) is { IsComputer: true }), tree["warStatus"]?.n == Client.BroWarStatus.Searching, tree["warUntil"]?.n ?? 0);
    }
}
