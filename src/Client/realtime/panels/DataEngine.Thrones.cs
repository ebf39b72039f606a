namespace Quorvel.Client;

/// <summary>The five best of a long round hold its thrones until the next one ends.</summary>
public partial class DataEngine
{
    /// <summary>Their holders, by "World" or a nation, then by position. The server sends them with the list of arenas.</summary>
    public XSONObject thrones = XSONObject.obj;

    /// <summary>What the player holds.</summary>
    internal IEnumerable<(string Throne, string Position)> heldPositions() =>
        from throne in thrones.keys
        from position in thrones[throne].keys
        where thrones.Text(throne, position, "username") == u.getPlayerName()
        select (throne, position);

    /// <summary>In percent. Numbers above 100 stand for losses.</summary>
    internal int positionBonus(string position, string field) =>
        d.db.Int("gameSettings", "RTSPositions", position, field) is var bonus && bonus <= 100 ? bonus : 100 - bonus;
}
