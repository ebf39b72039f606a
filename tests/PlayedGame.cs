using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>A guest in a new city, on a server of the test's own whose time can be moved, who leaves and comes back.</summary>
[Collection(ClientTrees.Name)]
public abstract class PlayedGame : IDisposable
{
    private readonly TemporaryFolder folder = new();
    private readonly List<TemporaryFolder> others = [];

    protected PlayedGame()
    {
        client = new TestClient(server: server, data: folder.Path);
        client.PlayAsGuest();
        Enter();
    }

    protected readonly TestServer server = new() { Now = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() };
    protected TestClient client { get; private set; }
    protected DataEngine game => client.Game;
    protected XSONObject db => game.d.db;
    protected XSONObject player => db["playerInfo"];

    public void Dispose()
    {
        client.Dispose();
        server.Dispose();
        folder.Dispose();
        others.ForEach(other => other.Dispose());
        GC.SuppressFinalize(this);
    }

    /// <summary>A city of some progress with an army, as the server knows it.</summary>
    protected void Grow(int palace, int barrack, int soldiers)
    {
        db["buildings"].Set(("palaceLv", palace), ("barrackLv", barrack));
        db["buildings"]["1"].SetField("lv", palace);
        db["battles"].SetField("battleCount", 1);
        db.Arm(barrack, soldiers);
        game.updateUnitPrice();
        game.updateUnitTrainTime();
        game.sync.setBuilding();
        game.sync.setUnits();
        Upload();
    }

    /// <summary>Until the server has heard of all changes.</summary>
    protected void Upload()
    {
        var now = game.d.serverTime;
        game.tellSoon();
        client.Until(() => server.World.Do(() => server.World.Players.Find(game.d.uuid)["playerInfo"]["lastServerTime"].n) >= now, 60);
        client.Until(() => game.r.cmds.Count == 0 && game.sync.allowHeartbeat, 60);
    }

    /// <summary>The program ends as if it was killed, and starts again.</summary>
    protected void Restart()
    {
        client.Until(() => game.r.cmds.Count == 0, 60);
        client.Dispose();
        client = new TestClient(server: server, data: folder.Path);
        Enter();
    }

    /// <summary>The player quits, and logs in on a device that doesn't know him.</summary>
    protected void ChangeDevice()
    {
        var (name, password) = (game.d.username, game.d.password);
        client.UI.unsetPopupUI();
        client.Until(() => game.r.cmds.Count == 0 && game.sync.allowHeartbeat, 60);
        client.Click("mainUI/quitButton");
        client.Click("quitUI/okButton");
        client.Until(() => client.Platform.QuitAsked, 30);
        client.Stage.Finish(TimeSpan.FromSeconds(30));
        client.Dispose();
        others.Add(new TemporaryFolder());
        client = new TestClient(server: server, data: others[^1].Path);
        client.LogIn(name, password);
        Enter();
    }

    private void Enter() => client.Until(() => client.UI.initFinished && client.UI.sceneLoaded && game.itemCacheBuilt, 60);
}
