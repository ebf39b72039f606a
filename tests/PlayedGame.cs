using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// The base of tests in which a guest plays in a new city. Each test has its own server, and can set the server's clock. The guest can leave and come
/// back, on the same device or on others.
/// </summary>
[Collection(ClientTrees.Name)]
public abstract class PlayedGame : IDisposable
{
    private readonly List<TemporaryFolder> devices = [];

    protected PlayedGame()
    {
        client = new TestClient(server: server, data: Device(0));
        client.PlayAsGuest();
        Enter();
    }

    protected readonly TestServer server = new(now: TestTime.Noon);
    protected TestClient client { get; private set; }
    protected DataEngine game => client.Game;
    protected XSONObject db => game.d.db;
    protected XSONObject player => db["playerInfo"];

    public virtual void Dispose()
    {
        client.Dispose();
        server.Dispose();
        devices.ForEach(device => device.Dispose());
        GC.SuppressFinalize(this);
    }

    /// <summary>Quits the game with the quit button, and starts it again after the given number of milliseconds.</summary>
    protected void Return(long after = 0, int device = 0)
    {
        CloseScreen();
        client.Click("mainUI/quitButton");
        client.Click("quitUI/okButton");
        client.Until(() => client.Platform.QuitAsked, 30);
        client.Stage.Finish(Tests.Device.Patience);
        Start(after, device);
    }

    /// <summary>Kills the game, and starts it again after the given number of milliseconds.</summary>
    protected void KillAndStart(long after = 0, int device = 0) => Start(after, device);

    /// <summary>Kills the game, and opens it on the given device. The given account is used only if that device doesn't know one yet.</summary>
    protected void PlayAs(string name, string password, int device)
    {
        client.Dispose();
        Open(name, password, device);
    }

    /// <summary>Starts the game on the given device, and logs in if that device doesn't know an account yet.</summary>
    protected void Open(string name, string password, int device)
    {
        client = new TestClient(server: server, data: Device(device));
        if (!File.Exists(Path.Combine(Device(device), "auth.db"))) client.LogIn(name, password);
        Enter();
    }

    /// <summary>Uploads everything and logs in again, so that the server's record replaces the device's.</summary>
    protected void LogInAgain()
    {
        client.Advance(70);
        game.needReLogin = true;
        client.Until(() => !client.UI.initFinished, 30);
        Enter();
    }

    protected void CloseScreen()
    {
        if (client.UI.activePopupUI is { Active: true }) client.UI.unsetPopupUI();
    }

    /// <summary>Adds a building of each type. They appear when the game is started again.</summary>
    protected void BuildAll()
    {
        var buildings = db["buildings"];
        buildings.SetField("buildingCount", SampleCity.Buildings.Length);
        foreach (var (at, (type, lv, x, y)) in SampleCity.Buildings.Index())
        {
            buildings.Set((Building.counter(type, "Nr"), 1), (Building.counter(type, "Lv"), lv));
            buildings.SetField($"{at + 1}", new XSONObject($$"""
                {"type":"{{type}}","lv":{{lv}},"x":{{x}},"y":{{y}},"z":0,"upgrading":false,"upgradeUntil":0,"printing":false,"harvestTime":0,"harvestMoney":0,
                 "training":false,"marching":false,"marchUntil":0,"marchValue":0,"marchSpy":0,"summoning":false,"summonUntil":0,"totalLoot":0,"auto":100,"currentAmount":4,"maxUnitQuene":20}
                """));
        }
        player["prestige"].SetNumber(60_000);
    }

    /// <summary>Raises the player's palace and barracks to the given levels, gives him an army, and waits until the server knows all that.</summary>
    protected void Grow(int palace, int barrack, int soldiers)
    {
        db["buildings"].Set(("palaceLv", palace), ("barrackLv", barrack));
        db["buildings"]["1"].SetField("lv", palace);
        db["battles"].SetField("battleCount", 1);
        Arm(barrack, soldiers);
        game.sync.setBuilding();
        server.Ripen(game.d.uuid);
        Upload();
    }

    protected void Arm(int barrack, int soldiers)
    {
        db.Arm(barrack, soldiers);
        game.updateUnitPrice();
        game.updateUnitTrainTime();
        game.sync.setUnits();
    }

    /// <summary>Waits until the server has heard of all changes.</summary>
    protected void Upload() => client.Beat();

    /// <summary>Gives the player an army, and enters a quick war on the battle map with him.</summary>
    protected void EnterMatch()
    {
        Grow(palace: 3, barrack: 2, soldiers: 200);
        OpenList();
        game.joinArena(client.UI.ctlRTSEntranceUI.arenaList.list.First(arena => arena.Text("arenaType") == "Match").Text("uaid"), "Match");
        client.Until(() => client.UI.RTSUI.Active && !client.UI.waiting, 30);
    }

    /// <summary>Opens the list of wars on battle maps.</summary>
    protected void OpenList()
    {
        client.ExpectOpen("arena");
        client.Until(() => game.rtsX.isConnected, 30);
        client.Advance(0.5);
        client.Click("mainUI/battleButtonInner");
        client.Until(() => game.initRTSDataReceieved, 30);
        client.Advance(0.5);
        client.Click("battleEntranceUI/battleMapTile");
        client.Advance(0.5);
        Assert.True(client.Shows("rtsEntranceUI"));
    }

    protected long Stock(string resource) => player.Long(resource, "curPoints");

    protected void Build(string type)
    {
        client.Click("mainUI/shopButton");
        client.Click($"shopBuildingUI/{type}/btnBuild");
        client.Click("temp/TempYes");
        client.Until(() => db.Int("buildings", Building.counter(type, "Lv")) == 1, 30);
    }

    private string Device(int number)
    {
        while (devices.Count <= number) devices.Add(new TemporaryFolder());
        return devices[number].Path;
    }

    private void Start(long after, int device)
    {
        var (name, password) = (game.d.username, game.d.password);
        server.Now += after;
        PlayAs(name, password, device);
    }

    private void Enter() => client.Until(() => client.UI.initFinished && client.UI.sceneLoaded && game.itemCacheBuilt, 60);
}
