using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.ExceptionServices;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Server;
using SkiaSharp;

namespace Quorvel.Tests;

/// <summary>
/// The real game with its real screens, without a window or sound. Time passes only when the test lets it. What is hidden or covered can't be clicked, just
/// as a player couldn't click it.
/// </summary>
public sealed class TestClient : IDisposable
{
    private readonly TemporaryFolder folder = new();
    private readonly TestServer server;
    private double milliseconds;

    static TestClient() => RuntimeHelpers.RunModuleConstructor(typeof(GameScene).Module.ModuleHandle);

    /// <summary>
    /// Opens the game. Without a server, it only shows the start screen. With a server, it starts as it does for a player, and the test must belong to
    /// <see cref="ClientTrees"/>, because all games in the same process share their keys and background jobs.
    /// </summary>
    /// <param name="data">The folder for the game's files. A test that starts the game again on the same device passes the same folder.</param>
    /// <param name="byAddress">Whether the player has given the server's address. Otherwise the game believes that it has started the server itself.</param>
    public TestClient(string language = "en", int width = 960, int height = 640, TestServer server = null, string data = null, bool byAddress = false)
    {
        this.server = server;
        Platform = new PlainPlatform { Language = language, DataFolder = data ?? Path.Combine(folder.Path, "player") };
        Directory.CreateDirectory(Platform.DataFolder);
        if (online) Preferences.Open(Platform.DataFolder);
        if (byAddress) Platform.Options["server"] = $"{server.Host}:{server.Port}";
        Stage.Platform = Platform;
        FileIO.exitCtl = false;
        Stage.Random = new Random(1);
        Stage.View.Resize(width, height);
        var load = GameScene.Open(Stage);
        Until(() => load.Finished, 10);
        if (load.Failure is not null) ExceptionDispatchInfo.Throw(load.Failure);
        Advance(0.1);
        if (online && !byAddress) (Platform.Options["server"], Platform.Options["ownServer"]) = ($"{server.Host}:{server.Port}", "");
        else if (!online && Game.enableFinished) UI.manualLoad();
        Advance(0.1);
    }

    /// <summary>The game of a guest who has just entered a new city in the world that many tests share.</summary>
    public static TestClient InCity(string language = "en", int width = 960, int height = 640)
    {
        var client = new TestClient(language, width, height, TestWorld.Server);
        client.PlayAsGuest();
        return client;
    }

    /// <summary>Enters a new city as a guest, and keeps the server from sending him the regular gifts of gems.</summary>
    public void PlayAsGuest()
    {
        Until(() => Shows("startUI/trialChoice"), 60);
        Click("startUI/trialChoice");
        Until(() => UI.initFinished, 60);
        server.SetNextGift(Game.d.uuid, long.MaxValue);
    }

    /// <summary>Logs in from the start screen of a new device.</summary>
    public void LogIn(string name, string password)
    {
        Until(() => Shows("startUI/loginChoice"), 60);
        Click("startUI/loginChoice");
        Type(name);
        Click("loginUI/passwordObj");
        Type(password);
        Click("loginUI/loginBtn");
    }

    public Stage Stage { get; } = new();

    private bool online => server is not null;

    public PlainPlatform Platform { get; }

    public DataEngine Game => Stage.Top.Child("Root").Get<DataEngine>();

    public UIEngine UI => Stage.Top.Child("Root").Get<UIEngine>();

    /// <summary>Lets the game's time pass, frame by frame.</summary>
    public void Advance(double seconds) => Advance(seconds, Clock.FrameLength);

    /// <summary>
    /// Lets the game's time pass in longer steps, which is faster. No frame is left out, but the pointer and the server are checked only once in each step.
    /// </summary>
    public void Advance(double seconds, double step)
    {
        for (var left = seconds; left > 1e-9; left -= step) Pass(Math.Min(left, step));
    }

    /// <summary>
    /// Lets time pass until the condition holds, and fails if that takes longer than the given number of seconds. On a busy machine, messages that the
    /// server sends on its own may be late. So the game gets three more seconds, which last about ten seconds in real time.
    /// </summary>
    public void Until(Func<bool> condition, double limit, [CallerArgumentExpression(nameof(condition))] string wanted = "")
    {
        for (var passed = 0.0; !condition(); passed += Clock.FrameLength)
        {
            if (passed > limit + 3) throw new TimeoutException($"After {limit} s there is still no {wanted}");
            if (passed > limit) Thread.Sleep(100);
            Pass(Clock.FrameLength);
        }
    }

    /// <summary>Waits until the server knows all changes and has answered all commands.</summary>
    public void Beat()
    {
        Until(() => Game.sync.allowHeartbeat && Game.r.cmds.Count == 0, 60);
        Game.tellSoon();
        Until(() => !Game.sync.allowHeartbeat, 60);
        Until(() => Game.sync.allowHeartbeat && Game.r.cmds.Count == 0, 60);
    }

    /// <summary>
    /// Waits until the server and the game's jobs have finished their work, and then lets time pass. Without the wait, their results would be late on a
    /// busy machine. If a test has set the server's time, that time also moves on.
    /// </summary>
    private void Pass(double seconds)
    {
        if (Stage.Top.Child("Root")?.Get<DataEngine>() is { } game) SpinWait.SpinUntil(() => !IsAwaited(game), Device.Patience);
        Stage.Advance(seconds);
        if (server?.Now is null) return;
        milliseconds += seconds * 1000;
        server.Now += (long)milliseconds;
        milliseconds %= 1;
        // Normally, a timer on the server sends the map's news, but it runs in real time. So the map's news is sent from here.
        if (Stage.Top.Child("Root")?.Get<DataEngine>() is { activeUAID: not null }) server.Server.TellNews();
    }

    private bool IsAwaited(DataEngine game) => game.r is { isBusy: true } || online && (!Gear.allDone || game.a is { isBusy: true } || game.rtsX is { isBusy: true }
        || game.fileLoadRequested && !game.fileLoaded && !game.fio.checkFileLoading() || game.dbSecondPartLoadRequested && !game.dbSecondPartLoaded && !game.initAsyncFinished);

    /// <summary>Finds an object by its screen and name, such as "loginUI/loginBtn", even if it is hidden.</summary>
    public SceneObject Find(string path) => Stage.Screens.Find(path) ?? throw new ArgumentException($"There is no {path}");

    public bool Shows(string path) => Find(path).ActiveInScene;

    /// <summary>
    /// Fails if the palace's level doesn't open all parts of the game that the test needs: "arena", "broWar", "casino", "expedition", "kingship" or "ww".
    /// </summary>
    public void ExpectOpen(params string[] parts)
    {
        var palace = Game.d.db.Int("buildings", "palaceLv");
        foreach (var part in parts)
        {
            var opening = Game.d.db.Int("gameSettings", "pvpControl", part + "UnlockPalaceLv");
            Assert.True(palace >= opening, $"This test expects \"{part}\" to be open at palace level {palace}, but {part}UnlockPalaceLv is {opening}");
        }
    }

    /// <summary>What a text or an input field shows.</summary>
    public string Text(string path) => Find(path) is var item && item.Get<InputField>() is { } field ? field.Value : item.GetInChildren<Text>().Value;

    /// <summary>Moves to an object, then presses and releases the mouse on its middle.</summary>
    public void Click(string path)
    {
        var point = PointOn(path);
        lock (Stage.Gate) Stage.Pointer.Move(point + new Vector2(0, 10));
        Click(point);
    }

    /// <param name="seconds">How long the button is held down.</param>
    public void Click(Vector2 point, double seconds = 0.05)
    {
        // The player's deeds and the game's jobs change the same records, so both hold this lock.
        lock (Stage.Gate)
        {
            Stage.Pointer.Move(point);
            Stage.Pointer.Press(point);
        }
        Advance(seconds);
        lock (Stage.Gate) Stage.Pointer.Release(point);
        Advance(0.05);
    }

    /// <summary>Moves the mouse over the middle of an object.</summary>
    public void Hover(string path)
    {
        lock (Stage.Gate) Stage.Pointer.Move(PointOn(path));
        Advance(0.05);
    }

    public void Type(string text)
    {
        lock (Stage.Gate) Stage.Keyboard.Type(text);
    }

    public void Press(Key key)
    {
        lock (Stage.Gate) Stage.Keyboard.KeyDown(key);
        Advance(0.05);
        lock (Stage.Gate) Stage.Keyboard.KeyUp(key);
        Advance(0.05);
    }

    /// <summary>Saves a picture of what the player sees. Returns the path of the file, which is in the folder "screenshots".</summary>
    public string Screenshot(string name)
    {
        using var picture = Picture();
        return Save(picture, name);
    }

    /// <summary>Clicks a scroll in the open inventory, even if it isn't in view yet.</summary>
    public void ChooseScroll(string id)
    {
        var cell = UI.ctlInventoryUI.scrollElementList.Find(cell => cell.Object.ActiveInScene && cell.itemIndex == id).Object;
        cell.GetInParents<ScrollView>().ScrollTo(cell);
        Advance(0.1);
        Click(cell.ScreenPoint());
    }

    /// <summary>What the player sees.</summary>
    public SKImage Picture()
    {
        using var surface = SKSurface.Create(new SKImageInfo(Stage.View.PixelWidth, Stage.View.PixelHeight, SKColorType.Rgba8888, SKAlphaType.Premul));
        Stage.Draw(surface.Canvas);
        return surface.Snapshot();
    }

    public static string Save(SKImage picture, string name)
    {
        using var data = picture.Encode(SKEncodedImageFormat.Png, 100);
        var file = Path.Combine(ProjectFolder, "screenshots", name + ".png");
        Directory.CreateDirectory(Path.GetDirectoryName(file));
        File.WriteAllBytes(file, data.ToArray());
        return file;
    }

    /// <summary>Gives the game the tables of cities and countries. A game with a server loads them by itself.</summary>
    public void LoadWorld()
    {
        Game.cityData = GeographyTables.Cities.ToXSONObject();
        Game.countryCapitalMap = GeographyTables.Tree("countryCapitalMap").ToXSONObject();
        UI.countryArray = GeographyTables.Tree("countriesArray").ToXSONObject();
    }

    /// <summary>Ends the game abruptly, as if the program had been killed.</summary>
    public void Dispose()
    {
        if (online)
        {
            Game.a?.closeConnection();
            Game.rtsX?.closeConnection();
            SpinWait.SpinUntil(() => !IsAwaited(Game), Device.Patience);
            Nucleus.init();
            (XSONObject.memkey, FileIO.svrkey, FileIO.key) = (0, 0, null);
            // Otherwise the preferences could be written while the folder is being removed.
            Preferences.Save();
        }
        folder.Dispose();
    }

    private Vector2 PointOn(string path)
    {
        // Gifts may raise the VIP level at any time, which opens a screen. It is closed here, as if the player had read it.
        if (!path.StartsWith("vipLvUpUI")) Find("vipLvUpUI").Active = false;
        var item = Find(path);
        for (var list = item.Parent?.GetInParents<ScrollView>(); list is not null; list = list.Object.Parent?.GetInParents<ScrollView>()) list.ScrollTo(item);
        return item.OutOfReach is { } reason ? throw new InvalidOperationException($"{path} {reason}") : item.ScreenPoint();
    }

    public static string ProjectFolder { get; } = FindProject();

    private static string FindProject()
    {
        var folder = AppContext.BaseDirectory;
        while (folder is not null && !File.Exists(Path.Combine(folder, "Quorvel.slnx"))) folder = Path.GetDirectoryName(folder);
        return folder ?? Environment.CurrentDirectory;
    }
}
