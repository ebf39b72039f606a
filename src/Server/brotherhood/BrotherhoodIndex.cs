namespace Quorvel.Server;

/// <summary>Names, nations and honor of all brotherhoods, in a table beside the store's trees: lists look here, and read only the records that they show.</summary>
internal sealed class BrotherhoodIndex
{
    private const int Shown = 50;

    private readonly World world;

    public BrotherhoodIndex(World world)
    {
        this.world = world;
        world.Store.Run("""
            CREATE TABLE IF NOT EXISTS brotherhoods(id TEXT PRIMARY KEY, name TEXT COLLATE NOCASE, nation TEXT, honor INTEGER) WITHOUT ROWID;
            CREATE INDEX IF NOT EXISTS brotherhoodsByHonor ON brotherhoods(honor DESC, id)
            """);
        world.Store.Written += keys =>
        {
            foreach (var (kind, id) in keys)
                if (kind == Brotherhood.Kind) Note(id);
        };
    }

    public List<string> Best() => Ask("SELECT id FROM brotherhoods ORDER BY honor DESC, id");

    public List<string> In(string nation) => Ask("SELECT id FROM brotherhoods WHERE nation = $0 ORDER BY honor DESC, id LIMIT $1", nation, Shown);

    public List<string> Named(string part) => Ask("SELECT id FROM brotherhoods WHERE instr(lower(name), lower($0)) > 0 ORDER BY honor DESC, id LIMIT $1", part, Shown);

    public bool Has(string name) => Ask("SELECT id FROM brotherhoods WHERE name = $0", name).Count > 0;

    private List<string> Ask(string question, params ReadOnlySpan<object> values)
    {
        // A world from before the table gets it now.
        if (world.Store.Find("setting", "brotherhoods") is null)
        {
            world.Store.Keep("setting", "brotherhoods", Client.BSONObject.obj);
            foreach (var id in world.Store.Ids(Brotherhood.Kind)) Note(id);
        }
        return world.Store.Ask(question, static row => row.GetString(0), values);
    }

    private void Note(string id)
    {
        if (world.Store.Find(Brotherhood.Kind, id) is not { } tree) world.Store.Ask("DELETE FROM brotherhoods WHERE id = $0", static _ => 0, id);
        else
            world.Store.Ask("INSERT OR REPLACE INTO brotherhoods VALUES($0, $1, $2, $3)", static _ => 0,
                id, tree["brotherhoodName"].str, tree["brotherhoodNation"].str, tree["gloryMedals"].n);
    }
}
