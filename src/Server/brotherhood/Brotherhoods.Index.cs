using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// A table of all brotherhoods, with only the facts needed for lists and searches. That way, a search reads only the records of the brotherhoods that it finds.
/// </summary>
internal sealed partial class Brotherhoods
{
    private const int Shown = 50;
    private const string Rows = "SELECT b.id, name, icon, nation, honor FROM brotherhoodRows b ";

    private void MakeTable()
    {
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

    /// <summary>The most honored brotherhoods, best first.</summary>
    public List<BrotherhoodLine> Best(int count) => AskLines(Rows + "ORDER BY honor DESC, b.id LIMIT $0", count);

    /// <summary>The list entries for the brotherhoods with these ids, in the same order. The brotherhoods' full records aren't read.</summary>
    public List<BrotherhoodLine> Lines(IEnumerable<string> ids) => AskLines(Rows + "JOIN json_each($0) asked ON asked.value = b.id ORDER BY asked.key", Row.List(ids).Print());

    public IEnumerable<Brotherhood> All() => Ask("SELECT id FROM brotherhoodRows ORDER BY honor DESC, id");

    /// <summary>The brotherhoods with at least one human member, the most honored first.</summary>
    public IEnumerable<Brotherhood> OfPlayers() => Ask("SELECT id FROM brotherhoodRows WHERE computers < members ORDER BY honor DESC, id");

    public bool HaveOtherPlayers(Brotherhood own) => OfPlayers().Any(other => other.Id != own.Id);

    /// <summary>The brotherhoods that a nation already has, the most honored first.</summary>
    public List<Brotherhood> Known(string nation) => [.. Ask("SELECT id FROM brotherhoodRows WHERE nation = $0 ORDER BY honor DESC, id LIMIT $1", nation, Shown)];

    /// <summary>The most honored brotherhoods whose names contain the given text.</summary>
    public IEnumerable<Brotherhood> Named(string part) => Ask("SELECT id FROM brotherhoodRows WHERE holds(name, $0) ORDER BY honor DESC, id LIMIT $1", part, Shown);

    /// <summary>Whether no brotherhood has this name yet. Upper and lower case make no difference, in any alphabet.</summary>
    public bool IsFree(string name) => !Ask("SELECT id FROM brotherhoodRows WHERE length(name) = length($0) AND holds(name, $0)", name).Any();

    /// <summary>
    /// The brotherhoods that have also begun to search for an enemy within the last day, the best match first. If a brotherhood's players stay away for longer, its
    /// search waits for them.
    /// </summary>
    public IEnumerable<Brotherhood> SearchingEnemies(Brotherhood own) => Enemies(own, "searches AND busyUntil > $3", Shown);

    /// <summary>
    /// An enemy that has only computer players and no war at the moment. Of the three best, it is one that this brotherhood has never fought, or else the one that
    /// it fought longest ago. Null if there is none.
    /// </summary>
    public Brotherhood? ComputerEnemy(Brotherhood own) => Enemies(own, "computers = members AND busyUntil <= $3", 3).MinBy(enemy =>
        own.Tree.Must("warReports").list.Where(report => report.Text("oppBro", "brotherhoodName") == enemy.Name).Select(static report => report.Long("timeStamp")).DefaultIfEmpty(0).Max());

    /// <summary>The best enemies have a similar number of members, and similar honor per member.</summary>
    private IEnumerable<Brotherhood> Enemies(Brotherhood own, string which, int count) => Ask($"""
        SELECT id FROM brotherhoodRows WHERE id <> $0 AND {which} ORDER BY abs(honor / members - $1) + 10 * abs(members - $2), id LIMIT {count}
        """, own.Id, own.Tree.Long("gloryMedals") / own.Members.Count, own.Members.Count, world.Now);

    /// <summary>The brotherhoods whose ids the query returns. Each record is read only when the caller gets to it.</summary>
    private IEnumerable<Brotherhood> Ask(string question, params ReadOnlySpan<object> values) => world.Store.Ask(question, static row => row.GetString(0), values).Select(Of);

    private List<BrotherhoodLine> AskLines(string question, object value) =>
        world.Store.Ask(question, static row => new BrotherhoodLine(row.GetString(0), row.GetString(1), row.GetString(2), row.GetString(3), row.GetInt64(4)), value);

    private void Note(string id)
    {
        if (world.Store.Find(Brotherhood.Kind, id) is not { } tree) world.Store.Change("DELETE FROM brotherhoodRows WHERE id = $0", id);
        else
            world.Store.Change("INSERT OR REPLACE INTO brotherhoodRows VALUES($0, $1, $2, $3, $4, $5, $6, $7, $8)",
                id, tree.Text("brotherhoodName"), tree.Text("brotherhoodIcon"), tree.Text("brotherhoodNation"), tree.Long("gloryMedals"), tree.Must("members").Count,
                tree.Keys("members").Count(member => world.Players.Find(member) is { IsComputer: true }), tree["warStatus"]?.n == BroWarStatus.Searching, tree.Long("warUntil"));
    }
}

/// <summary>A brotherhood as it appears in a list.</summary>
internal sealed record BrotherhoodLine(string Id, string Name, string Icon, string Nation, long Honor);
