namespace Quorvel.Server;

/// <summary>
/// The order of the players in the arena's ranking, stored as a number for each player. A player who moves gets a number between those of his new
/// neighbors, so nobody else's row has to be written.
/// </summary>
internal sealed class ArenaOrder
{
    private const long Apart = 1L << 40;

    /// <summary>How many players on each side get new numbers when there is no free number between two neighbors.</summary>
    private const int Neighbours = 100;

    private readonly Store store;
    private readonly Func<IEnumerable<string>> first;
    private List<(long Number, string Id)>? lines;
    private long changedIn = -1;

    /// <param name="first">Returns the ids of the players who fill the list if it is still empty, starting with the best one.</param>
    public ArenaOrder(Store store, Func<IEnumerable<string>> first)
    {
        (this.store, this.first) = (store, first);
        store.Run("CREATE TABLE IF NOT EXISTS arenaRows(id TEXT PRIMARY KEY, number INTEGER) WITHOUT ROWID; CREATE INDEX IF NOT EXISTS arenaByNumber ON arenaRows(number)");
        store.TakenBack += () =>
        {
            if (changedIn == store.Turn) lines = null;
        };
    }

    public int Count => Lines.Count;

    /// <summary>The id of the player in the given place; the best player is in place 1.</summary>
    public string this[int place] => Lines[place - 1].Id;

    private List<(long Number, string Id)> Lines
    {
        get
        {
            if (lines is not null) return lines;
            lines = store.Ask("SELECT number, id FROM arenaRows ORDER BY number", static row => (row.GetInt64(0), row.GetString(1)));
            if (lines.Count == 0)
                foreach (var id in first()) Put(id, Count + 1);
            return lines;
        }
    }

    /// <summary>The ids of the players at the top of the list, without reading the rest of it.</summary>
    public List<string> Best(int count) =>
        store.Ask("SELECT id FROM arenaRows ORDER BY number LIMIT $0", static row => row.GetString(0), count) is { Count: > 0 } best ? best : [.. Lines.Take(count).Select(static line => line.Id)];

    /// <summary>The player's place; 0 if he isn't on the list.</summary>
    public int PlaceOf(string id)
    {
        // Reading Lines fills the table if it is still empty, so this must come before the search in the table.
        var all = Lines;
        return NumberOf(id) is { } number ? 1 + all.BinarySearch((number, id)) : 0;
    }

    /// <summary>Puts the player in the given place, whether or not he is on the list already.</summary>
    public void Put(string id, int place)
    {
        if (PlaceOf(id) is > 0 and var own) Lines.RemoveAt(own - 1);
        if (Behind(place) - Before(place) < 2) MakeRoom(place);
        Write(place - 1, id, Before(place) + (Behind(place) - Before(place)) / 2, isNew: true);
    }

    public void Remove(string id)
    {
        if (NumberOf(id) is null) return;
        Lines.RemoveAt(PlaceOf(id) - 1);
        changedIn = store.Turn;
        store.Change("DELETE FROM arenaRows WHERE id = $0", id);
    }

    private long Before(int place) => place > 1 ? Lines[place - 2].Number : Count > 0 ? Lines[0].Number - 2 * Apart : -Apart;

    private long Behind(int place) => place <= Count ? Lines[place - 1].Number : Before(place) + 2 * Apart;

    private void MakeRoom(int place)
    {
        for (var near = Neighbours; ; near *= 2)
        {
            var (from, to) = (Math.Max(1, place - near), Math.Min(Count, place + near));
            var (start, step) = (Before(from), (Behind(to + 1) - Before(from)) / (to - from + 2));
            if (step < Neighbours) continue;
            for (var at = from; at <= to; at++) Write(at - 1, Lines[at - 1].Id, start + (at - from + 1) * step, isNew: false);
            return;
        }
    }

    private void Write(int at, string id, long number, bool isNew)
    {
        if (isNew) Lines.Insert(at, (number, id));
        else Lines[at] = (number, id);
        changedIn = store.Turn;
        store.Change("INSERT OR REPLACE INTO arenaRows VALUES($0, $1)", id, number);
    }

    private long? NumberOf(string id) => store.Ask("SELECT number FROM arenaRows WHERE id = $0", static row => row.GetInt64(0), id) is [var number] ? number : null;
}
