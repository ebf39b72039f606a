namespace Quorvel.Server;

/// <summary>
/// Stores what opponents see of each player before a battle, as text that is ready to be sent. Most players aren't in the game when they are attacked, so their
/// texts stay valid for a long time. A text is made when somebody first asks for it, and dropped when a record that went into it changes.
/// </summary>
internal sealed class OpponentTexts
{
    private static readonly HashSet<string> told = [Player.Kind, "playerInfo", "battles", "buildings", "interact", "units", "strategies", "buff"];

    private readonly World world;

    public OpponentTexts(World world)
    {
        this.world = world;
        world.Store.Run("CREATE TABLE IF NOT EXISTS opponentRows(id TEXT PRIMARY KEY, until INTEGER, text TEXT)");
        world.Store.Written += keys =>
        {
            foreach (var id in keys.Where(static key => told.Contains(key.Kind)).Select(static key => key.Id).Distinct())
                world.Store.Change("DELETE FROM opponentRows WHERE id = $0", id);
        };
    }

    public string Of(string id)
    {
        if (world.Store.Ask("SELECT text FROM opponentRows WHERE id = $0 AND until > $1", static row => row.GetString(0), id, world.Now) is [var known]) return known;
        var text = Opponent.Make(world, world.Players.Of(id), out var until).Print();
        world.Store.Change("INSERT OR REPLACE INTO opponentRows VALUES($0, $1, $2)", id, until, text);
        return text;
    }
}
