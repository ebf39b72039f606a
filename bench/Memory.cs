using System.Diagnostics;
using Quorvel.Client;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>
/// What the game takes of the machine's memory: in the city, once every screen was open, and a while later. The server, the sound and a
/// window's picture belong to it. Promise: below 250 MB, and each screen open within a game's frame.
/// </summary>
static class Memory
{
    private const double Frame = 1000 * Clock.FrameLength;

    /// <param name="args">A folder that a scripted player has left, and the minutes that he looks at his city at the end.</param>
    public static int Run(string[] args)
    {
        if (args.Length == 0 || !Directory.Exists(args[0]))
        {
            Console.Error.WriteLine("Name the folder of a player: dotnet run -c Release --project bench -- first-hour 60 --keep FOLDER makes one.");
            return 1;
        }
        NativeMemory.Share();
        var game = new RunningGame(args[0]);
        game.Stage.Sound.Heard = true;
        using var speaker = new Timer(static mixer => Listen((Mixer)mixer), game.Stage.Sound.Mixer, 20, 20);
        game.FindServer();
        game.Stage.Sprites.Improved = () => game.Stage.Post(game.Stage.Invalidate);
        using var surface = SKSurface.Create(new SKImageInfo(1280, 854));
        game.Until(() => game.Game is { u.sceneLoaded: true, itemCacheBuilt: true }, Draw);
        Look(5);
        Collector.GiveBack();
        Tell("in the city");

        var ui = game.Game.u;
        OpenAll();
        Tell("all screens were open");
        // As the window does when the player leaves it alone.
        Collector.GiveBack();
        Tell("a moment later");
        for (var minute = 1; minute <= (args.Length > 1 ? int.Parse(args[1]) : 1); minute++)
        {
            Look(60);
            Collector.GiveBack();
            Tell($"{minute} min later");
        }
        // The first time most of it compiles the program, which is done beforehand for players.
        var slow = OpenAll();
        Console.WriteLine($"More than a frame to open: {(slow.Count == 0 ? "none" : string.Join(", ", slow))}");
        Environment.Exit(0);
        return 0;

        List<string> OpenAll()
        {
            var slow = new List<string>();
            foreach (var (name, screen) in game.Stage.Screens.All.Where(static screen => screen.Value.Parent.Name == "popups"))
            {
                var watch = Stopwatch.StartNew();
                lock (game.Stage.Gate) ui.setPopupUI(screen, "");
                game.Stage.Advance(Clock.FrameLength);
                Draw();
                if (watch.Elapsed.TotalMilliseconds > Frame) slow.Add($"{name} {watch.ElapsedMilliseconds} ms");
                Look(0.3);
                lock (game.Stage.Gate) ui.unsetPopupUI();
                Look(0.1);
            }
            return slow;
        }

        void Draw()
        {
            if (game.Stage.NeedsDrawing) game.Stage.DrawChanges(surface.Canvas);
        }

        void Look(double seconds)
        {
            var since = Stopwatch.StartNew();
            game.Until(() => since.Elapsed.TotalSeconds > seconds, () =>
            {
                Draw();
                Collector.BeforeWait(14);
                Thread.Sleep(14);
            });
        }

        void Tell(string when)
        {
            var heap = GC.GetGCMemoryInfo(GCKind.Any);
            Console.WriteLine($"{Megabytes(Process.GetCurrentProcess().WorkingSet64)} {when}: the program's objects {Megabytes(GC.GetTotalMemory(false))} of {Megabytes(heap.TotalCommittedBytes)} taken for them, pictures {Megabytes(game.Stage.Sprites.MemoryUsed)}");
        }
    }

    private static string Megabytes(long bytes) => $"{bytes >> 20,4} MB";

    private static void Listen(Mixer mixer)
    {
        var heard = new float[Mixer.Rate / 50 * 2];
        mixer.Mix(heard);
    }
}
