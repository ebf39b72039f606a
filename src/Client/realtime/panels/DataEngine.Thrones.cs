namespace Quorvel.Client;

/// <summary>
/// The world has a throne with five positions, and so does each nation. The five best players of a three-day war on the battle map hold the positions until
/// the next such war ends.
/// </summary>
public partial class DataEngine
{
    /// <summary>The holders of each throne's positions. A throne's key is "World" or a nation. The server sends the holders with the list of arenas.</summary>
    public XSONObject thrones = XSONObject.obj;

    /// <summary>The positions that the player holds.</summary>
    internal IEnumerable<(string Throne, string Position)> heldPositions() =>
        from throne in thrones.keys
        from position in thrones[throne].keys
        where thrones.Text(throne, position, "username") == u.getPlayerName()
        select (throne, position);

    /// <summary>How much a position adds to a value, in percent. In the settings, numbers above 100 stand for losses: 110 means -10.</summary>
    internal int positionBonus(string position, string field) =>
        d.db.Int("gameSettings", "RTSPositions", position, field) is var bonus && bonus <= 100 ? bonus : 100 - bonus;
}
