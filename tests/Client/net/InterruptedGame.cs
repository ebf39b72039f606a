using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>A guest in a new city, behind a wire that loses what the test wants. The game is killed, and goes on from this device or from his other one.</summary>
[Collection(ClientTrees.Name)]
public abstract class InterruptedGame : IDisposable
{
    private readonly TemporaryFolder[] devices = [new(), new()];
    private int device;
    private string name, password;

    protected InterruptedGame()
    {
        wire = new Wire(server.Port);
        server.Server.Addresses.Game = wire.Port;
        client = new TestClient(server: server, data: devices[0].Path);
        client.PlayAsGuest();
    }

    protected readonly TestServer server = new() { Now = TestTime.Now };
    protected readonly Wire wire;
    protected TestClient client { get; private set; }
    protected DataEngine game => client.Game;
    protected XSONObject db => game.d.db;

    public void Dispose()
    {
        client.Dispose();
        wire.Dispose();
        server.Dispose();
        foreach (var folder in devices) folder.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>The wire loses all replies but the first ones.</summary>
    protected void LoseReplies(int answered) => wire.Reply = reply => Interlocked.Decrement(ref answered) >= 0 ? [reply] : [];

    protected void Mend() => (wire.RequestBytes, wire.Reply) = (int.MaxValue, static reply => [reply]);

    protected void Kill(bool moves)
    {
        (name, password) = (game.d.username, game.d.password);
        client.Dispose();
        if (moves) device = 1 - device;
    }

    protected void Open()
    {
        client = new TestClient(server: server, data: devices[device].Path);
        if (!File.Exists(Path.Combine(client.Platform.DataFolder, "auth.db"))) client.LogIn(name, password);
        client.Until(() => client.UI.initFinished && client.UI.sceneLoaded, 60);
    }
}
