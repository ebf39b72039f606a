namespace Quorvel.Tests;

/// <summary>
/// A played game in which the test can cut requests short and lose replies. The test can also kill
/// the game, and continue it on the same device or on the player's other one.
/// </summary>
public abstract class InterruptedGame : PlayedGame
{
    protected readonly Wire wire;

    /// <summary>The port at which others reach the server, without the wire.</summary>
    protected readonly int port;

    private int device;
    private string name, password;

    protected InterruptedGame()
    {
        port = server.Port;
        wire = new Wire(port);
        game.r.xioServerPort = server.Server.Addresses.Game = wire.Port;
    }

    public override void Dispose()
    {
        base.Dispose();
        wire.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>Loses all replies except the first few.</summary>
    protected void LoseReplies(int answered) => wire.Reply = reply => Interlocked.Decrement(ref answered) >= 0 ? [reply] : [];

    protected void Mend() => (wire.RequestBytes, wire.Reply) = (int.MaxValue, static reply => [reply]);

    protected void Kill(bool moves)
    {
        (name, password) = (game.d.username, game.d.password);
        client.Dispose();
        if (moves) device = 1 - device;
    }

    protected void Open() => Open(name, password, device);

    protected void RestartServer(Action meanwhile = null)
    {
        server.Server.Addresses.Game = port;
        server.Restart(meanwhile ?? (static () => { }));
        server.Server.Addresses.Game = wire.Port;
    }
}
