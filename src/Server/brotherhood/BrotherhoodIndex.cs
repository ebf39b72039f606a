using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// A table of all brotherhoods, with only the facts needed for lists and searches. That way, a search reads only the records of the brotherhoods that it finds.
/// </summary>
internal sealed class BrotherhoodIndex
{
    private const int Shown = 50;
    private const string Lines = "SELECT b.id, name, icon, nation, honor FROM brotherhoodRows b ";

    private readonly World world;

    public BrotherhoodIndex(World world)
    {
        this.world = world;
        world.Store.Run("""
            CREATE TABLE IF NOT EXISTS brotherhoodRows(
                id TEXT PRIMARY KEY, name TEXT COLLATE NOCASE, icon TEXT, nation TEXT, honor INTEGER, members INTEGER, computers INTEGER, searches INTEGER, busyUntil INTEGER) WITHOUT ROWID;
            CREATE INDEX IF NOT EXISTS brotherhoodsByRank ON brotherhoodRows(honor DESC, id);
            CREATE INDEX IF NOT EXISTS brotherhoodsByNation ON brotherhoodRows(nation, honor DESC, id);
            CREATE INDEX IF NOT EXISTS brotherhoodsOfPlayers ON brotherhoodRows(honor DESC, id) WHERE computers < members
            """);
        world.Store.Written += keys =>
        {
            foreach (var (kind, id) in keys)
                if (kind == Brotherhood.Kind) Note(id);
        };
    }

    public List<BrotherhoodLine> Best(int count) => AskLines(Lines + "ORDER BY honor DESC, b.id LIMIT $0", count);

    public List<BrotherhoodLine> Of(IEnumerable<string> ids) => AskLines(Lines + "JOIN json_each($0) asked ON asked.value = b.id ORDER BY asked.key", Client.Row.List(ids).Print());

    public List<string> All() => Ask("SELECT id FROM brotherhoodRows ORDER BY honor DESC, id");

    public List<string> OfPlayers() => Ask("SELECT id FROM brotherhoodRows WHERE computers < members ORDER BY honor DESC, id");

    public List<string> In(string nation) => Ask("SELECT id FROM brotherhoodRows WHERE nation = $0 ORDER BY honor DESC, id LIMIT $1", nation, Shown);

    public List<string> Named(string part) => Ask("SELECT id FROM brotherhoodRows WHERE holds(name, $0) ORDER BY honor DESC, id LIMIT $1", part, Shown);

    /// <summary>Whether a brotherhood has this name. Upper and lower case make no difference, in any alphabet.</summary>
    public bool Has(string name) => Ask("SELECT id FROM brotherhoodRows WHERE length(name) = length($0) AND holds(name, $0)", name).Count > 0;

    /// <summary>
    /// The brotherhoods that have also begun to search for an enemy within the last day, the best match first. If a brotherhood's players stay away for longer, its
    /// search waits for them.
    /// </summary>
    public List<string> SearchingEnemies(Brotherhood own) => Enemies(own, "searches AND busyUntil > $3", Shown);

    /// <summary>The three best enemies for a war among the brotherhoods that have only computer players and no war at the moment.</summary>
    public List<string> ComputerEnemies(Brotherhood own) => Enemies(own, "computers = members AND busyUntil <= $3", 3);

    /// <summary>The best enemies have a similar number of members, and similar honor per member.</summary>
    private List<string> Enemies(Brotherhood own, string which, int count) => Ask($"""
        SELECT id FROM brotherhoodRows WHERE id <> $0 AND {which} ORDER BY abs(honor / members - $1) + 10 * abs(members - $2), id LIMIT {count}
        """, own.Id, own.Tree.Long("gloryMedals") / own.Members.Count, own.Members.Count, world.Now);

    private List<string> Ask(string question, params ReadOnlySpan<object> values) => world.Store.Ask(question, static row => row.GetString(0), values);

    private List<BrotherhoodLine> AskLines(string question, object value) =>
        world.Store.Ask(question, static row => new BrotherhoodLine(row.GetString(0), row.GetString(1), row.GetString(2), row.GetString(3), row.GetInt64(4)), value);

    private void Note(string id)
    {
        if (world.Store.Find(Brotherhood.Kind, id) is not { } tree) world.Store.Change("DELETE FROM brotherhoodRows WHERE id = $0", id);
        else
            world.Store.Change("INSERT OR REPLACE INTO brotherhoodRows VALUES($0, $1, $2, $3, $4, $5, $6, $7, $8)",
                id, tree.Text("brotherhoodName"), tree.Text("brotherhoodIcon"), tree.Text("brotherhoodNation"), tree.Long("gloryMedals"), tree.Must("members").Count,
                tree.Keys("members").Count(member => world.Players.Find(member) is { IsComputer: true }), tree["warStatus"]?.n == Client.BroWarStatus.Searching, tree.Long("warUntil"));
    }
}

/// <summary>A brotherhood as it appears in a list.</summary>
internal sealed record BrotherhoodLine(string Id, string Name, string Icon, string Nation, long Honor);
