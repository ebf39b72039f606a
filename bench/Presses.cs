using System.Numerics;
using System.Text.RegularExpressions;
using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>
/// A player who knows no rules presses whatever can be pressed, in a city with all buildings or, with the argument "map", on the battle map. In
/// between, he types, drags, logs out, and changes the device or the language, and the game is killed or sleeps for hours. There must be no exception
/// and no endless wait, and nothing on the open screen may be cut off, covered or out of reach. Two clicks at once must never pay twice. Soon after
/// each deed, the device and the server must have the same data. On the command line, the first number says how many deeds the player does, and the
/// second one is the random seed. If the seed is odd, he leads a brotherhood.
/// </summary>
sealed partial class Presses : PlayedGame
{
    /// <summary>Seconds after which a wait counts as endless.</summary>
    private const double LongestWait = 40;

    /// <summary>Seconds until a screen that has opened stops moving.</summary>
    private const double Opening = 1.6;

    private const int Hour = 3_600_000, Barrack = 10, Soldiers = 300;

    /// <summary>Buttons that are never pressed: they end the game, log the player out, or change his password, which the other device wouldn't know.</summary>
    private static readonly string[] forbidden = ["quitButton", "quitChoice", "quitUI", "logoutBtn", "switchAccountBtn", "btnBind", "guestName", "chooseNameBtn"];

    private static readonly Key[] keys = [Key.Escape, Key.Tab, Key.Enter, Key.Space, Key.Left, Key.Right, Key.Up, Key.Down, Key.Home, Key.End, Key.Backspace, Key.A];

    private readonly Random random;
    private readonly bool onMap;
    private readonly Dictionary<string, int> pressed = [];
    private readonly Queue<string> last = [];
    private readonly HashSet<string> faults = [], seen = [];
    private (TestClient Client, ScreenCheck Check) looks;

    private Presses(int seed, bool onMap)
    {
        (random, this.onMap) = (new Random(seed), onMap);
        BuildAll();
        Grow(palace: 8, Barrack, Soldiers);
        KillAndStart();
        if (seed % 2 == 0) return;
        Fill();
        game.createBrotherhood("Oak", "bro1", game.getPlayerNation(), "");
        client.Until(() => game.isPresident() && game.r.cmds.Count == 0, LongestWait);
    }

    public static int Run(string[] args)
    {
        var numbers = args.Where(static arg => arg != "map").Select(int.Parse).ToArray();
        var (times, seed) = (numbers.ElementAtOrDefault(0) is > 0 and var given ? given : 3000, numbers.ElementAtOrDefault(1));
        using var log = new LogLines();
        using var player = new Presses(seed, args.Contains("map"));
        for (var time = 1; time <= times; time++) player.Go(time, log);
        Console.WriteLine($"Never on top: {string.Join(", ", player.client.Stage.Screens.All.Keys.Except(player.seen))}");
        Console.WriteLine($"{times} deeds, {player.pressed.Count} things pressed, {player.faults.Count} faults");
        return player.faults.Count == 0 ? 0 : 1;
    }

    private void Go(int time, LogLines log)
    {
        if (time % 50 == 1) Fill();
        if (time % 50 == 1) game.lng.changeLngName(Names.Languages[time / 50 % Names.Languages.Length]);
        if (onMap && !client.UI.RTSUI.Active) EnterMap();
        last.Enqueue(Act());
        if (last.Count > 12) last.Dequeue();
        try
        {
            client.Until(() => !client.UI.waiting, LongestWait);
        }
        catch (TimeoutException)
        {
            Tell("A wait without an end");
            client.UI.waiting = false;
        }
        Look();
        foreach (var line in log.Errors.Where(static line => line.Contains("Exception:")).Concat(log.Infos.Where(static line => line.StartsWith("Refused to")))) Tell(line);
        if (time % 10 == 0 && !client.UI.RTSUI.Active) Compare();
    }

    /// <summary>Looks for faults on the topmost window or, if none is open, on the main screen or the battle map.</summary>
    private void Look()
    {
        client.Advance(Opening);
        if (client.UI.waiting) return;
        if (looks.Client != client) looks = (client, new ScreenCheck(client.Stage));
        var screen = client.Stage.Keyboard.TopDialog?.Object;
        while (screen is not null && client.Stage.Screens.All.GetValueOrDefault(screen.Name) != screen) screen = screen.Parent;
        looks.Check.Language = game.lng.lngName;
        screen ??= client.UI.RTSUI.Active ? client.UI.RTSUI : client.UI.mainUI;
        seen.Add(screen.Name);
        looks.Check.Look(screen);
        foreach (var fault in looks.Check.Faults)
            // The guide's words may cover what they explain.
            if (!fault.Message.Contains("/noticeUI/") && faults.Add($"{fault.File}:{fault.Line}")) Report($"{fault}\n   {client.Screenshot($"fault{faults.Count}")}");
    }

    private string Act()
    {
        var place = new Vector2(random.Next(960), random.Next(640));
        switch (random.Next(300))
        {
            case 0:
                KillAndStart(random.Next(3) * Hour, device: random.Next(2));
                return "killed";
            case 1:
                game.needRestart = true;
                client.Until(() => client.Stage.Screens.Find("startUI/accountRow0") is { ActiveInScene: true }, LongestWait);
                client.Click("startUI/accountRow0");
                client.Until(() => client.UI is { initFinished: true, sceneLoaded: true } && game.itemCacheBuilt, LongestWait);
                return "logged out and in";
            case 2:
                server.Now += random.Next(1, 9) * Hour;
                client.Advance(3);
                return "slept";
            case 3:
                // Acts as if the server's world had been restored from a backup.
                server.Change("account", game.d.uuid, static account => account.SetField("course", 1));
                game.tellSoon();
                client.Until(() => !client.UI.initFinished, LongestWait);
                client.Until(() => client.UI is { initFinished: true, sceneLoaded: true } && game.itemCacheBuilt, LongestWait);
                return "put back";
            case < 12:
                client.Advance(random.Next(1, 15));
                return "waited";
            case < 40 when !client.Shows("quitUI") && !IsForbidden(client.Stage.Keyboard.Focused?.Object):
                var key = keys[random.Next(keys.Length)];
                client.Press(key);
                return $"{key}";
            case < 60 when !IsForbidden(client.Stage.At(place)):
                client.Stage.Pointer.Press(place);
                client.Stage.Pointer.Move(place * 0.5f);
                client.Advance(0.1);
                client.Stage.Pointer.Release(place * 0.5f);
                return $"dragged from {place}";
        }
        // The less often something has been pressed, the more likely it is to be chosen.
        if (Within(client.Stage.Top).MinBy(item => pressed.GetValueOrDefault(item.Path) + 3 * random.NextDouble()) is not { } chosen)
        {
            client.Press(Key.Escape);
            return "found nothing";
        }
        // If even the chosen button has been pressed at least twice before, the window has little new to offer and is usually closed.
        if (pressed.GetValueOrDefault(chosen.Path) > 1 && random.Next(3) > 0 && client.UI is { activePopupUI: { Active: true } } or { rtsMap.activePopupUI: { Active: true } })
        {
            client.Press(Key.Escape);
            return "left";
        }
        pressed[chosen.Path] = pressed.GetValueOrDefault(chosen.Path) + 1;
        var (path, isField) = (chosen.Path, chosen.Get<InputField>() is not null);
        var way = random.Next(10);
        if (way == 0) ClickTwice(chosen);
        else
            for (var clicks = way == 1 ? 2 : 1; clicks > 0; clicks--) client.Click(chosen.ScreenPoint());
        if (isField) client.Type(random.Next(2) == 0 ? "12" : "abc");
        client.Advance(random.Next(3) * 0.3);
        return way == 0 ? path + " twice at once" : path;
    }

    /// <summary>Clicks twice before the next frame. The second click must not pay for the same thing again.</summary>
    private void ClickTwice(SceneObject item)
    {
        var (point, name) = (item.ScreenPoint(), item.Path);
        client.Stage.Pointer.Move(point);
        var (before, first, second) = (Stocks(), Click(), Click());
        foreach (var (path, stock) in second)
            if (before.TryGetValue(path, out var had) && first.TryGetValue(path, out var left) && had > left && left > stock) Tell($"{name} takes {path} twice: {had}, {left}, {stock}");
        client.Advance(0.1);

        Dictionary<string, double> Click()
        {
            client.Stage.Pointer.Press(point);
            client.Stage.Pointer.Release(point);
            return Stocks();
        }
    }

    /// <summary>All numbers that the player's device uploads, by their paths.</summary>
    private Dictionary<string, double> Stocks()
    {
        var stocks = new Dictionary<string, double>();
        foreach (var part in DatabasePart.Uploaded.Select(static part => part.Name).Append("playerInfo")) Add(part, db[part].ToBSONObject());
        return stocks;

        void Add(string path, BSONObject record)
        {
            if (record.keys is { Count: > 0 } names)
                foreach (var name in names) Add($"{path}.{name}", record[name]);
            else if (record.IsNumber) stocks[path] = record.n;
        }
    }

    private static bool IsForbidden(SceneObject item) => item is not null && (forbidden.Contains(item.Name) || IsForbidden(item.Parent));

    /// <summary>Everything that a player could press now.</summary>
    private IEnumerable<SceneObject> Within(SceneObject parent) => parent.Children.Where(static item => item.Active && !forbidden.Contains(item.Name))
        .SelectMany(item => CanBePressed(item) ? Within(item).Prepend(item) : Within(item));

    private bool CanBePressed(SceneObject item) =>
        (item.Get<Control>() is not null || item.Get<Building>() is not null || item.Get<ScrollView>() is null && item.Behaviours.Any(static part => part is IPointerClick or IPointerDown))
        && !(onMap && item.Name is "quitArena" or "goHome") && item.OutOfReach is null;

    private void EnterMap()
    {
        CloseScreen();
        client.Until(() => game.rtsX.isConnected, LongestWait);
        client.Advance(0.5);
        client.Click("mainUI/battleButtonInner");
        client.Until(() => game.initRTSDataReceieved, LongestWait);
        client.Advance(0.5);
        client.Click("battleEntranceUI/battleMapTile");
        client.Until(() => client.UI.ctlRTSEntranceUI.arenaList is { Count: > 0 }, LongestWait);
        game.joinArena(client.UI.ctlRTSEntranceUI.arenaList.list.First(static arena => arena.Text("arenaType") == "Match").Text("uaid"), "Match");
        client.Until(() => client.UI.RTSUI.Active && !client.UI.waiting, LongestWait);
    }

    /// <summary>Fills each of the player's stores to two thirds, and gives him gems and, if he has no army, soldiers.</summary>
    private void Fill()
    {
        foreach (var store in Names.Resources) player[store]["curPoints"].SetNumber(player.Long(store, "maxPoints") * 2 / 3);
        player.SetField("gem", 20_000);
        if (!game.hasArmy())
        {
            Arm(Barrack, Soldiers);
            game.updateCurrentPopulation();
        }
        game.syncLocalDB();
    }

    /// <summary>
    /// Compares the device with the server. A difference isn't always a fault: a battle may have ended while the last heartbeat was on its way. So only what still
    /// differs a moment later is reported.
    /// </summary>
    private void Compare()
    {
        if (Differences().Count > 0) Differences().ForEach(Tell);
    }

    /// <summary>The reply to a heartbeat may change the city, and only the next heartbeat uploads that.</summary>
    private List<string> Differences()
    {
        for (var beats = 0; beats < 3; beats++) client.Beat();
        return server.World.Do(() => Copies.Compare(db, server.World.Players.Find(game.d.uuid)).ToList());
    }

    /// <summary>Reports each fault once, even if it occurs again with different numbers.</summary>
    private void Tell(string fault)
    {
        if (faults.Add(Digits().Replace(fault[..Math.Min(500, fault.Length)], "#"))) Report(fault);
    }

    private void Report(string fault) => Console.WriteLine($"{fault}\n   after {string.Join(", ", last)}\n");

    [GeneratedRegex("[0-9a-f-]*[0-9][0-9a-f-]*")]
    private static partial Regex Digits();
}
